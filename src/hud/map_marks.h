// What the maps mark besides those who are there. Whoever knows something to find adds it twice a second:
//
//     const MapMarks STONES{[](GameHost& game) { return game.part<BaseWar>().marks(); }};
//
// Areas lie below everybody, points above.
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "hud/minimap.h"

#include <vector>

namespace velkor {

class MapMarks : public Listed<MapMarks> {
public:
    // Only asked while the player stands in a world.
    using Find = std::vector<MapMark> (*)(GameHost&);
    explicit MapMarks(Find f) : find(f) {}

    const Find find;
};

}  // namespace velkor
