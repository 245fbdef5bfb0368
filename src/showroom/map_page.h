// A map at all graphics tiers, and from the places worth seeing.
#pragma once

#include "showroom/scene_page.h"

#include "engine/scene/model.h"

namespace showroom {

class MapPage : public ScenePage {
public:
    // The id of the map's folder.
    explicit MapPage(std::string_view id);

    bool complete() const override { return _loading.state() != LoadState::IN_PROGRESS && _shown; }

private:
    void set_map_tier(int tier);
    Task<> show_map();

    const Value& _record;
    Loading<Model> _loading;
    MapState _map;
    int _tier = 0;
    bool _shown = false;
};

}  // namespace showroom
