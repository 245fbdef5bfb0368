// The game with a player in a world of flat ground, without a server.
//
//     struct GuideTest : OnTheGreen { ... };            // he is there from the first line on
//     World& world = enter_green(app);                  // or, with `Played`, when a test wants it
#pragma once

#include "../world/stand_on_green.h"
#include "engine/scene/stage.h"
#include "played.h"
#include "world/camera_rig.h"

namespace velkor {

inline World& enter_green(App& app) {
    World& world = app.screens.root->add<World>(app.own_character.me);
    stand_on_green(world, 3000);
    app.now.world = &world;
    app.now.created(world);
    return world;
}

// The same with a picture of the usual size, and the player has arrived.
inline World& play_on_green(App& app) {
    World& world = enter_green(app);
    world.camera.cam.stage().resize({1600, 720});
    app.now.entered(0);
    return world;
}

struct OnTheGreen : Played {
    OnTheGreen() { world.set_updating(false); }

    using Played::take_sent;
    // Commands of these kinds since the last question, as they went out.
    std::vector<std::string> take_sent(std::initializer_list<std::string_view> kinds) {
        std::vector<std::string> all;
        for (const Value& command : std::exchange(sent, {})) {
            if (std::ranges::count(kinds, text(command, "c")) > 0) {
                all.push_back(write_json(command));
            }
        }
        return all;
    }
    Actor& player() { return *world.actors.player; }

    World& world = enter();

private:
    World& enter() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":10,"hp":[50,50],"map":[1,0],"pos":[0,0,0]})");
        return enter_green(app);
    }
};

}  // namespace velkor
