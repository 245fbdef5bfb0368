// The map on which the player is, and a list of those whom he can talk to and of the gates. A tap on any of them sends
// him there.
//
// Who wants the taps on the map for something else takes them:
//
//     game.part<MapWindow>().tapped.connect(life, [this](MapTap& tap) { tap.taken = jump_to(tap.x, tap.z); });
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/math.h"
#include "windows/game_window.h"

namespace velkor {

class Actor;

// In the server's coordinates.
struct MapTap {
    float x, z;
    bool taken = false;
};

class MapWindow final : public GameWindow {
public:
    explicit MapWindow(GameHost& game) : _game(game) {}

    std::string_view name() const override { return "map"; }
    Heading heading() const override;
    void build(Column& body) override;

    Event<MapTap&> tapped;

private:
    void add_people(Column& to);
    void add_gates(Column& to);
    void go_to(Vec2 ground);
    void visit(Actor& villager);

    GameHost& _game;
};

}  // namespace velkor
