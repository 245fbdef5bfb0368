// Ways to other places that things and villagers offer.
#pragma once

#include "gateway/world/world.h"

#include <optional>

namespace gateway {

// To the place that the hero chose for waking up, or where the game begins. False for one who has no player.
bool go_home(World& world, Hero& hero);
// Chooses the spot on which he stands.
void make_home(Hero& hero);
// Where one stands who is about to go through; none when the map has no such gate.
std::optional<Vec3> before_gate(Area& area, int64_t gate);

}  // namespace gateway
