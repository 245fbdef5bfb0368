// How far the player has come with which quest, and the three that the HUD reminds of.
//
//     if (const QuestProgress* progress = quests.progress(12)) ...
//     for (const Quests::Running& quest : quests.q_prog) ...
#pragma once

#include "core/quest_table.h"
#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

#include <set>
#include <vector>

namespace velkor {

class Notices;

class Quests {
public:
    Quests(Dispatcher& dispatcher, Notices& notices);
    Quests(const Quests&) = delete;
    Quests& operator=(const Quests&) = delete;

    struct Running {
        int64_t id;
        QuestProgress progress;
    };
    struct Ended {
        int64_t id;
        bool completed;
    };
    // Each in the order in which the quests were added. They stay when the player leaves the world.
    std::vector<Running> q_prog;
    std::vector<Ended> q_ends;
    std::vector<int64_t> q_help;  // shown by the HUD
    int64_t looked_at = -1;       // in the window

    // Null for a quest that isn't being done.
    const QuestProgress* progress(int64_t quest) const;
    // Shows a quest in the HUD or no longer does; three are the most.
    void quest_help_toggle(int64_t quest);
    // Another character has come, with quests of its own.
    void forget();

    Event<> changed;

private:
    void reset(const Value& m);
    void take_progress(const Value& m);
    void end(const Value& m);
    void take_step(const Value& m);
    void take_count(const Value& m);
    void take_flag(const Value& m);
    void drop(const Value& m);
    void drop_ended(const Value& m);
    void say_completed(const Value& m);
    void say_started(const Value& m);

    QuestProgress* running(int64_t quest);
    QuestProgress* begun(int64_t quest);

    std::set<int64_t> _put_away;  // the player doesn't want the HUD to show them
    Notices& _notices;
    Life _life;
};

}  // namespace velkor
