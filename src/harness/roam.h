// Plays by itself for a long while, to find what only time finds: something that hangs, grows, or drifts away from what
// the server believes. It walks about, fights, picks up, dies, and signs in again whenever it was thrown out. At a
// gateway with all sorts of trouble:
//
//     VK_ROAM=30 build/release/gateway build/roaming delay=0.2 jitter=0.3 repeat=0.05 drop=0.001 --
//     build/release/client
//
// The number is the length in minutes. It ends with 0 when the character stands where the server has it, and the
// memory no longer grew after the first minutes.
#pragma once

#include "engine/base/flow.h"

#include <string>

namespace velkor {

using namespace engine;

class App;

// With an account "name:password". Then the program ends.
Task<> roam(App& app, std::string account, double minutes);

}  // namespace velkor
