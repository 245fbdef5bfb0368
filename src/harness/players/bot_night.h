// A night with the bot: the player starts it on the meadow and leaves the phone alone, while the network is as bad as
// networks are, and others want the screen now and then (see interruptions.h). `VK_NIGHT=60` starts it, for so many
// minutes, with the account in `VK_ACCOUNT`:
//
//     tools/long_tour build/release 60 8 bot
//
// It ends with 0 when the character has learned something, the server never got a flood of commands, nobody was told
// the same thing again and again, and the game holds no more memory than in the first minutes.
#pragma once

#include "engine/base/flow.h"

#include <string>

namespace velkor {

using namespace engine;

class App;

// With an account "name:password". Then the program ends.
Task<> bot_night(App& app, std::string account, double minutes);

}  // namespace velkor
