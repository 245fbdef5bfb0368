// A player who does what lines of text say, with the practice server at the other end: tools/look has him save pictures
// of windows as players get them.
//
// `VK_LOOK` has a line for each picture: steps with "/" between them, which is "//" in a step. The first one is the
// menu's key of what to open, "menu" for the menu itself, or "@ลุงเหล็ก", a villager to walk up to and talk with, a
// player whose stall is looked at, or one on whom the menu opens. The others are pressed, "@ดาบไม้ไผ่" chooses an item
// in a grid, "field=text" is typed, "{...}" is taken as a message of the server or, with a "c", sent to it as a
// command, where "ME" is the own character's number in the world, and "#2" waits for 2 seconds. "~590,60" walks there,
// ">590,60" sets out without waiting for the arrival, and "!attack" or "!skill 2" does what these buttons of the HUD
// do. "+60,90" brings the camera so near and turns it, and "%8" saves a film of eight pictures; "*640,360" touches this
// pixel, and "*142,582,60,0,2" also moves the finger and holds it for 2 seconds.
#pragma once

#include "engine/base/flow.h"

#include <string>

namespace velkor {

using namespace engine;

class App;

Task<> look(App& app, std::string account, std::string pictures);

// Does what others write into a file, line by line, as soon as it stands there, so that several clients can meet:
// `VK_LED` names the file, which lies in the folder of `VK_HOME`. A line is one of `VK_LOOK`, but windows stay open and
// a picture is only saved by "snap NAME"; "read" logs what stands on the screen, "login" signs in, "enter" goes back
// into the world. What was done is logged with "LED". With "pace=0.2" the gateway gives a busy machine time for
// pictures of what passes quickly.
Task<> be_led(App& app, std::string account, std::string file);

}  // namespace velkor
