// The game with a player in a world of flat ground, without a server.
#pragma once

#include "../app_core/played.h"
#include "world/world.h"

namespace velkor {

struct OnTheGreen : Played {
    OnTheGreen() {
        take(R"({"t":"me","gaea":7,"name":"น้ำผึ้ง","level":10,"hp":[50,50],"map":[1,0],"pos":[0,0,0]})");
        std::vector<Vec3> corners{{-3000, 0, -3000}, {3000, 0, -3000}, {0, 0, 4000}};
        world.map.set_ground(std::make_shared<WalkMesh>(corners));
        world.set_updating(false);
        world.actors.make_player();
        app.now.world = &world;
        app.now.created(world);
    }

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

    World& world = app.screens.root->add<World>(app.own_character.me);
};

}  // namespace velkor
