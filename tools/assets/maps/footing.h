// Where one can walk: the land without what stands in the way, and what people built to walk on.
//
//     Footing footing(land);
//     footing.block(well, 7);                                              // round
//     footing.block(house_corners);
//     footing.floor(deck_corners, [](Vec2 at) { return 2.5f; });            // a bridge
//     footing.stay_within([&](Vec2 at) { return 1050 - length(at); });      // negative where nobody can go
//     ModelParts mesh = footing.make(start);
//
// Nobody walks on slopes above 40 degrees. What can't be reached from the start is left out.
#pragma once

#include "assets/maps/land.h"
#include "engine/scene/model_parts.h"

#include <functional>
#include <optional>

namespace maps {

class Footing {
public:
    explicit Footing(const Land& land) : _land(land) {}

    void block(std::vector<Vec2> outline);
    void block(Vec2 middle, float radius);
    void floor(std::vector<Vec2> outline, std::function<float(Vec2)> height);
    void floor(Vec2 middle, float radius, float height);
    // Smooth, and about as large as the way to the border.
    void stay_within(std::function<float(Vec2)> room) { _rooms.push_back(std::move(room)); }

    float height(Vec2 at) const;
    bool blocked(Vec2 at) const;

    // In the space of the scene, one mesh.
    engine::ModelParts make(Vec2 start) const;

private:
    struct Area {
        std::vector<Vec2> outline;
        Vec2 low, high;
        std::function<float(Vec2)> height;

        bool contains(Vec2 at, float margin) const;
    };
    static Area area(std::vector<Vec2> outline, std::function<float(Vec2)> height = {});
    const Area* floor_at(Vec2 at) const;
    // Positive where the land itself allows to stand.
    float room(Vec2 at) const;

    void draw(Net& net, const std::vector<Vec2>& outline) const;
    void draw_borders(Net& net) const;
    std::vector<std::array<int, 3>> reached(const Net& net, Vec2 start) const;

    const Land& _land;
    std::vector<Area> _blocked, _floors;
    std::vector<std::function<float(Vec2)>> _rooms;
};

}  // namespace maps
