// The client as a film of itself: without a server it is fed the messages that one would send, saves pictures of what
// it shows, prints what it measured, and ends. `VK_SHOT=1` switches it on, and another variable chooses the scene:
//
//     VK_SHOT=1 ./play                             all in one: a busy place and a fight, see first_scene.cpp, then the
//                                                  windows, and then fine clothes, a death and another map, see
//                                                  last_scene.cpp
//     VK_SHOT=1 VK_LOBBY=1 ./play                  every page before the game
//     VK_SHOT=1 VK_LDSHOT=village,forest ./play    the loading screens of these maps
//     VK_SHOT=1 VK_QUEUE=1 ./play                  the card of those who wait to be let in
//     VK_SHOT=1 VK_BANKPERF=300 ./play             what filling the item bank costs
//     VK_SHOT=1 VK_UPDATES=1 ./play                the page of the updates, and its questions
//     VK_SHOT=1 VK_REVIVE=1 ./play                 what a player sees whose character lies dead
//     VK_SHOT=1 VK_COMPANY=1 ./play                other players: menus, party, chat and a duel
//     VK_SHOT=1 VK_FIGHT=hit,4:0 ./play            blows and skills as films, see fight_scene.cpp
//     VK_SHOT=1 VK_MAP=village ./play              a map with a character in it, see map_scene.h
//
// Pictures lie in /tmp or the folder `VK_OUT`. With `VK_UIAUDIT=1` each is followed by a line about what is cut off.
// `VK_SIZE=2340x1080` shows everything on another screen, `VK_PHONE=400,100` on a phone with a notch (see
// pretend_phone.h), `VK_THEME=royal` in other colours, `VK_GQ` in a graphics tier from 0 to 3.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/value.h"

#include <string>

namespace velkor {

using namespace engine;

class App;

// Whether this run is such a film.
bool is_shot_test();
// Plays the first scene that was asked for, or another one, and ends the program.
Task<> shot_test(App& app);

// The own character comes, in the graphics tier `VK_GQ`: one like many, but for what this says of it. False when it
// takes too long.
Task<bool> enter_world(App& app, Record newcomer);
// Until it stands in the world that is on its way.
Task<bool> until_entered(App& app);

// ---- the scenes, each in a file of `scenes/`; they get the value of their variable
Task<> loading_scene(App& app, std::string maps);
Task<> queue_scene(App& app, std::string);
Task<> bank_scene(App& app, std::string entries);
Task<> updates_scene(App& app, std::string);
Task<> lobby_scene(App& app, std::string);
Task<> revive_scene(App& app, std::string);
Task<> company_scene(App& app, std::string);
Task<> fight_scene(App& app, std::string what);
Task<> map_scene(App& app, std::string map);

// ---- when none was asked for: each goes on where the one before it ended
Task<> first_scene(App& app);
Task<> window_tour(App& app);
Task<> last_scene(App& app);

}  // namespace velkor
