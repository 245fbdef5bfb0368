// Plays by itself for a long while, to find what only time finds: something that crashes, hangs, grows, or drifts away
// from what the server believes. `VK_ROAM=30` starts it, for so many minutes, with the account in `VK_ACCOUNT`. At a
// gateway with all sorts of trouble:
//
//     tools/long_tour build/release 30
//
// It ends with 0 when the player did all that there is to do, the character stands where the server has it, its bag,
// money, savings and club are what the server has, and the game holds no more memory in the last third
// than in the second.
#pragma once

#include "engine/base/flow.h"

#include <string>

namespace velkor {

using namespace engine;

class App;

// With an account "name:password". Then the program ends.
Task<> roam(App& app, std::string account, double minutes);

}  // namespace velkor
