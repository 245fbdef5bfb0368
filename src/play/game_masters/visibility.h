// Game masters whom one doesn't see, or hardly. The server says who they are, and how the own character is; he asks for
// that here.
//
//     game.part<Visibility>().gm_vis_set("off");
//     if (visibility.vis_me() & Visibility::HIDDEN) ...
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/value.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace velkor {

class Actor;
class World;

class Visibility {
public:
    explicit Visibility(GameHost& game);

    // As bits of messages.
    static constexpr int64_t HIDDEN = 1024, INVISIBLE = 2048;

    int64_t vis_me() const { return _own; }
    // "on", "off" for invisible, "none" for hidden from everybody.
    const std::string& mode() const { return _mode; }
    void gm_vis_set(std::string_view mode);

    Event<> changed;  // the own character

private:
    void take_own(const Value& m);
    static void take_other(World& world, const Value& m);
    static void show(Actor& actor, int64_t bits);
    Task<> keep_faded();

    GameHost& _game;
    int64_t _own = 0;
    std::string _mode = "on";
    Life _life;
};

}  // namespace velkor
