// A map with a character in it, for the film of `shot_test.h`; and what its scenes have in common.
//
//     VK_SHOT=1 VK_MAP=village ./play                          a picture of where players arrive
//     VK_SHOT=1 VK_MAP=village VK_CROWS=1 VK_PET=1 ./play      with eight monsters around, and a pet
//     VK_SHOT=1 VK_MAP=village VK_CROWS=1 VK_PERF=1 GALLIUM_NOOP=true GALLIUM_THREAD=0 ./play
//                                                              what a busy place costs this program, in numbers
//     VK_SHOT=1 VK_MAP=village VK_PLAYERS=30 ./play            with so many other players in view; also with VK_PERF
//     VK_SHOT=1 VK_MAP=village VK_WINDOWS=1 ./play             windows and questions, in every theme
//     VK_SHOT=1 VK_MAP=village VK_GALLERY=/tmp/gallery ./play  everything that the menu opens, in that folder
//     VK_SHOT=1 VK_MAP=village VK_CARDS=1 ./play               nearly every window, with what a server would have told
//                                                              by then; VK_CARDS=b3,b4 plays some stages of it, see
//                                                              cards_stages.h. Before the gallery, which VK_GALONLY=1
//                                                              leaves alone
//     VK_SHOT=1 VK_MAP=village VK_CROWS=1 VK_TOUCH=1 ./play    whether taps and buttons do what a thumb means
//     VK_SHOT=1 VK_MAP=village VK_KSCROLL=1 ./play             how lists and the camera follow a finger
//     VK_SHOT=1 VK_MAP=village VK_PRODTEST=1 ./play            whether things are made by the rules
//     VK_SHOT=1 VK_MAP=village VK_PETAUTO=1 ./play             the pet that is fed by itself
//     VK_SHOT=1 VK_MAP=village VK_PKTEST=1 ./play              who of the other players is a foe
//     VK_SHOT=1 VK_MAP=village VK_QTEST=1 ./play               what the bot picks up
//     VK_SHOT=1 VK_MAP=village VK_MENUSRCH=1 ./play            what the menu finds
//     VK_SHOT=1 VK_MAP=village VK_CROWS=1 VK_UI28=1 ./play     what people say, and the button that sends it
//     VK_SHOT=1 VK_MAP=village VK_SAVER=1 VK_SAVERTEST=2 ./play
//                                                              the dark screen while the bot plays
//     VK_SHOT=1 VK_MAP=village VK_BOTBACK=1 ./play             whether the bot goes back to where it hunted
//     VK_SHOT=1 VK_MAP=village VK_BOTBUFF=1 ./play             skills in the bot's window
//     VK_SHOT=1 VK_MAP=village VK_GQ=3 VK_HQBACK=1 ./play      from the highest graphics tier back to the usual one
//     VK_SHOT=1 VK_MAP=village VK_PLACES="0,130;-50,20,90" ./play
//                                                              the character at each of these places, with the camera
//                                                              turned by so many degrees; a 4th number is its distance,
//                                                              a 5th how steeply it looks down; and what it takes to
//                                                              draw each of them; with VK_CROWS=1 everyone is there
//                                                              who lives on this map
//     VK_SHOT=1 VK_MAP=village VK_PCHAIN="5:0,14;14:183,272" ./play
//                                                              what the character wears in these slots, and its sparks;
//                                                              VK_YAW=180 shows its back
//
// `VK_POS=900,20,925` puts the character there, in the server's coordinates, and else a file /tmp/crowpos_all.json may
// say where monsters stand, as data/crowpos.json does: then he is beside the first one. `VK_CLS=4` gives him another
// class, by the class's bit; `VK_GQ` is the graphics tier, from 0 to 3; `VK_WEATHER=1` lets it rain. Places and fights
// are shown without the HUD when `VK_BARE=1`.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/math.h"
#include "engine/base/value.h"

namespace velkor {

class App;
class World;

// Monsters of the map on a ring around the own character, with ids from `first_id` on.
struct Ring {
    int64_t first_id;
    int count;
    float angle_step;
    float (*radius)(int index);
};
void feed_monsters(App& app, const engine::Value& map, const Ring& ring);
// Where the villagers and monsters of a map stand: lists of [x, z] by their kind.
const engine::Record& monster_places(const engine::Value& map);
// All of them.
void feed_dwellers(App& app, const engine::Value& map);

// What `VK_PCHAIN` says, by slot as in messages.
engine::Record worn_in_scene();
// Takes a busy place apart and prints what each part of it costs.
engine::Task<> perf_probe(App& app, engine::Value map);
// What opens over the HUD.
engine::Task<> show_windows(App& app);
// The stages that `VK_CARDS` names, or all.
engine::Task<> cards_scene(App& app);
// Everything that the menu opens.
engine::Task<> gallery(App& app);
// One picture at each of `VK_PLACES`.
engine::Task<> show_places(App& app, std::string map);
// The own character in what `VK_PCHAIN` names, from nearby.
engine::Task<> show_gear(App& app);
// Whether a tap meets what the thumb meant, and what the settings change. Prints what it saw, and judges nothing.
engine::Task<> touch_probe(App& app);
// The same of a list that is moved, and of the camera.
engine::Task<> scroll_probe(App& app);
// The rules of production, and what ends a batch.
engine::Task<> production_probe(App& app);
// Automatic meals, with the server's part played here.
engine::Task<> pet_feeding_probe(App& app);
// Which players may be attacked.
engine::Task<> foes_probe(App& app);
// Which things on the ground the bot takes.
engine::Task<> q_box_probe(App& app);
// What the menu finds and remembers.
engine::Task<> menu_search_probe(App& app);
// The dark screen of the bot: when it comes, what a touch does to it, and what it tells.
engine::Task<> saver_probe(App& app);
// A character that gets up on another map than where it hunted.
engine::Task<> way_back_probe(App& app);
engine::Task<> bot_skills_probe(App& app);
// Bubbles over heads, and a line that is sent by touch.
engine::Task<> chat_probe(App& app);

}  // namespace velkor
