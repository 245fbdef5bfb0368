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
    void opened() override;
    void build(Column& body) final;
    // By itself, at the end of an event. Whoever is busy by then sees it when he is free, wherever he is.
    void come();

protected:
    enum Pace : bool { STILL, TICKS };
    explicit EventWindow(GameHost& g, Pace pace = STILL);
    virtual void build_event(Column& body) = 0;

    GameHost& game;

private:
    Task<> come_when_free();
    Task<> tick();

    bool _ticks;
    bool _waits = false;
    Life _coming;
    Life _life;
};

}  // namespace velkor
