// Ways to other places that things and villagers offer.
#pragma once

#include "gateway/world/world.h"

namespace gateway {

// To the place that the hero chose for waking up, or where the game begins. False for one who has no player.
bool go_home(World& world, Hero& hero);
// Chooses the spot on which he stands.
void make_home(Hero& hero);

}  // namespace gateway
