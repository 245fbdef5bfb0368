// A window about something that the server runs: made anew whenever news of it come, and each second when it shows how
// long something lasts.
//
//     class DungeonWindow final : public EventWindow {
//         explicit DungeonWindow(GameHost& game) : EventWindow(game, TICKS) {}
//         void build_event(Column& body) override { ... }
//     };
//     const WindowEntry<DungeonWindow> DUNGEONS{"PVE"};
#pragma once

#include "core/current_world.h"
#include "play/events/relayed.h"
#include "windows/game_window.h"
#include "windows/win_layer.h"

namespace velkor {

class EventWindow : public GameWindow {
public:
    void opened() override { game.part<Relayed>().ask_again(); }
    void build(Column& body) final {
        build_event(body);
        if (_ticks && !std::exchange(_waits, true)) {
            _life.start(tick());
        }
    }

protected:
    enum Pace : bool { STILL, TICKS };
    explicit EventWindow(GameHost& g, Pace pace = STILL) : game(g), _ticks(pace == TICKS) {
        game.part<Relayed>().changed.connect(_life, [this] { game.winl.soon(*this); });
        // Whoever is taken to a match, or home from it, wants to see where he is.
        game.now.left.connect(_life, [this] { game.winl.leave(*this); });
    }
    virtual void build_event(Column& body) = 0;

    GameHost& game;

private:
    Task<> tick() {
        co_await seconds(1);
        _waits = false;
        game.winl.soon(*this);
    }

    bool _ticks;
    bool _waits = false;
    Life _life;
};

}  // namespace velkor
