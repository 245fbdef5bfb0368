// The quests of the game: what they are called, what there is to do, and what is still left of it.
//
//     const Record& quest = quest_def(12);                              // empty for an unknown one
//     for (const Objective& o : objectives(at(list(quest, "s"), 0), progress)) ...
#pragma once

#include "engine/base/value.h"
#include "items/id.h"

#include <string>
#include <vector>

namespace velkor {

using namespace engine;

// How far the player has come with a quest.
struct QuestProgress {
    int64_t step = 0;       // index in the quest's list of steps
    bool complete = false;  // to be reported, says the server
    int64_t mob_n = 0;      // monsters defeated, ...
    int64_t use_n = 0;      // ... items used, ...
    int64_t lv_n = 0;       // ... and levels gained for the step
    bool talk = false;      // the step's villager was spoken to
    bool qitem = false;     // the step's items are in the bag
    bool zone = false;      // the step's place was reached
};

// "t" title, "c" description, "s" steps, "exp" "money" "skp" "stp" "items" rewards, "fl" flags: 8 it may be given up.
const Record& quest_def(int64_t quest);
// The title, or the quest's number when there is none.
std::string quest_title(int64_t quest);

// The villager ("npc"), monster ("mob") or item ("use") that a step names; none when it names none.
Id named_in(const Value& step, std::string_view key);

struct Objective {
    std::string text;
    bool done = false;
};
// What a step asks for, in the order in which it is shown.
std::vector<Objective> objectives(const Value& step, const QuestProgress& progress);
// Whether all of it is done, but perhaps for the word with the villager who waits for it.
bool is_done_but_for_talk(const Value& step, const QuestProgress& progress);

}  // namespace velkor
