// Peace and war of the own character: it puts its weapons away when it comes to a map or hasn't fought for a while, and
// takes them as soon as it strikes. The server is told before the blow, so that the first one counts.
//
// Nobody fights from a saddle: a blow or a skill waits until the character has dismounted, and then happens by itself.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "items/id.h"

#include <optional>

namespace velkor {

class Actor;
class World;

class PeaceMode {
public:
    explicit PeaceMode(GameHost& game);
    ~PeaceMode();

    // The button on the HUD.
    void toggle();

private:
    // A blow or a skill, until the character stands on its feet.
    struct Held {
        Value command;
        Ref<World> world;
        bool has_target;
        Ref<Actor> target;
        double since;

        bool still_wanted() const;
    };

    // Whether an attack or a skill goes out now.
    bool let_out(const Value& command);
    void hold(World& world, const Value& command);
    void take_dismount(const Value& m);

    void set(bool at_peace, bool tell_again = false);
    Task<> keep_watch();
    void look_after(World& world);
    void forget();

    GameHost& _game;
    std::optional<int64_t> _told;  // what the server knows
    Id _map;
    double _fought = 0;  // when the character last did
    std::optional<Held> _held;
    double _asked_to_dismount = -1e9;
    Life _life;
};

}  // namespace velkor
