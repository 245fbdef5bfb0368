// What becomes of the models of characters and of all others who move: flat colours without lights, clips that the game
// can play on any skeleton, and loops where a motion goes on.
#pragma once

#include "engine/scene/model_parts.h"

namespace packaging {

using namespace engine;

// Persons in parts (data/pc). A file without a mesh holds clips, and nothing else remains of it.
void import_character(ModelParts& parts);
// Everyone and everything that comes in one file: monsters, villagers, pets, vehicles, things on the ground.
void import_actor(ModelParts& parts);

}  // namespace packaging
