// Clothes and weapons from the game's tables, for people who stand about in the showroom.
#pragma once

#include "models/character_look.h"

namespace showroom {

using namespace velkor;

enum class Clothes : uint8_t { NONE, SCHOOL, TRAVEL, FESTIVAL };

void wear(Look& look, Clothes clothes);
// The last weapon in the table that is made for the class.
Id weapon_for(uint32_t cls);

}  // namespace showroom
