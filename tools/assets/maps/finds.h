// What one comes upon in the wild: things that somebody left, built or planted there, and what nobody can explain.
// Each has a character's size or less, and stands all over a map.
#pragma once

#include "assets/maps/scenery.h"

namespace maps {

struct Find {
    std::string name;
    Thing thing;
    float room;  // nobody walks through so much of it
};

std::vector<Find> meadow_finds(Dice& dice);
// For the forest, where things glow.
std::vector<Find> forest_finds(Dice& dice);
// For the power plant: what those who worked there left, and who waits for them.
std::vector<Find> plant_finds(Dice& dice);
// Stands alone there, 32 wide.
Thing tin_giant(Dice& dice);

// Puts them down, each far from others of its kind, wherever `free` allows it: a place, and how much room it needs.
void strew_finds(Scenery& map, Dice& dice, const std::vector<Find>& finds, float reach, float apart,
                 const std::function<bool(Vec2 at, float room)>& free);

}  // namespace maps
