// Posts where ways part: each board points to a hunting ground and carries what lives there.
//
//     add_guidepost(village, plan(440, 30), {{Emblem::PUFF, plan(560, -80)}, {Emblem::MUSHROOM, plan(580, 350)}});
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

enum class Emblem : uint8_t { PUFF, MUSHROOM, HELMET, FEATHER, LOTUS, TAIL, LANTERN, STUMP };

struct Board {
    Emblem emblem;
    Vec2 to;
};
void add_guidepost(Scenery& map, Vec2 at, const std::vector<Board>& boards);

}  // namespace maps
