// What the skills of some monsters leave behind: foxes set a hero on fire, lanterns daze him, stumps stun or push him.
// It happens rarely and lasts for a moment, and whoever is healed is free at once.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

// By a monster of that kind. Others leave nothing.
void leave_ill(Hero& hero, const Creature& by, const Value& kind);
void cure(Hero& hero);

}  // namespace gateway
