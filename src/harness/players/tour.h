// The way from the sign-in page into the game, walked by itself with a finger on the glass, with a picture of each
// page. It is what `./play` shows where there is no display.
#pragma once

#include "engine/base/flow.h"

#include <string>

namespace engine {
class Hand;
}

namespace velkor {

using namespace engine;

class App;

// With an account "name:password"; without one it ends after the sign-in page. Then the program ends.
Task<> tour(App& app, std::string account);
// On the sign-in page.
Task<> sign_in(Hand& hand, std::string account);

}  // namespace velkor
