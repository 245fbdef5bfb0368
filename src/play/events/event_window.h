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

protected:
    enum Pace : bool { STILL, TICKS };
    explicit EventWindow(GameHost& g, Pace pace = STILL);
    virtual void build_event(Column& body) = 0;

    GameHost& game;

private:
    Task<> tick();

    bool _ticks;
    bool _waits = false;
    Life _life;
};

// How it ended. Whoever is taken home from there wants to see where he is, so it closes with the map.
class EventResults : public EventWindow {
public:
    // By itself, also while he still strikes or steers: the event is over, and nothing that he does there counts.
    void come();

protected:
    explicit EventResults(GameHost& g, Pace pace = STILL);

private:
    Task<> come_when_free();

    Life _coming;
    Life _life;
};

}  // namespace velkor
