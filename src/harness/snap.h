// Pictures of the whole screen, and a look for what is cut off in them.
//
//     co_await snap(app.program, "lb_login", 40);         // after 40 frames, as lb_login.png
#pragma once

#include "engine/base/flow.h"
#include "engine/base/value.h"

#include <string>

namespace engine {
class App;
}

namespace velkor {

using namespace engine;

class App;

// So many frames, in which everything that is asked for also arrives: without a display frames are faster than the
// workers, and a picture shows what a player would see.
Task<> settle(int frames);

// Without a `folder` it goes where all pictures do.
Task<> snap(engine::App& program, std::string name, int after_frames = 20, std::string folder = {});

// Closes whatever was opened over the world, so that the next picture doesn't show it.
void clear_screen(App& app);

// Every visible control that leaves the screen or the box around it, as a list of [why, class, name, text, rectangle].
List ui_audit();

}  // namespace velkor
