// Models that stay in memory once they were asked for. Loading happens in the background, pictures included, so that
// what is made from them never appears white at first.
//
//     switch (shelf.ask("data/pc/parts/m_hair00.glb")) {
//         case ModelShelf::LOADING: return;                              // ask again in the next frame
//         case ModelShelf::MISSING: ...                                  // until a pack brings it
//         case ModelShelf::READY: world.add(shelf.get(path)->instantiate());
//     }
#pragma once

#include "engine/scene/model.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace velkor {

using namespace engine;

class ModelShelf {
public:
    enum State { LOADING, READY, MISSING };

    State ask(std::string_view path);
    // Null unless it is ready.
    ModelPtr get(std::string_view path);

private:
    struct Place {
        Loading<Model> loading;
        ModelPtr model;
        std::vector<TexturePtr> awaited;
        int missing_since = -1;  // how many packs were mounted then
    };

    // True once the model itself is there.
    static bool load(Place& place, std::string_view path);

    std::unordered_map<std::string, Place> _places;
};

}  // namespace velkor
