// What villagers say and can be asked, as data/npctalk.json has it. Each has a set of dialogues, which have one or more
// cases: versions for different people or hours. Which one is shown, and which of its answers, is in talk_conditions.h.
//
//     std::string set = talk_set(villager.kind);
//     const List& cases = talk_cases(set, 1);
//     label.set_text(talk_text(set, 1, 0));                 // what he says
//     button.set_text(talk_text(set, 1, 0, 3));             // what one may answer
#pragma once

#include "engine/base/value.h"
#include "items/id.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

// Empty for somebody who has nothing to say.
std::string talk_set(Id villager);
// The numbers of its dialogues.
std::vector<int64_t> talk_dialogues(std::string_view set);
const List& talk_cases(std::string_view set, int64_t dialogue);
bool has_dialogue(std::string_view set, int64_t dialogue);
// "..." when there is none.
std::string talk_text(std::string_view set, int64_t dialogue, int64_t case_index, std::optional<int64_t> answer = {});

// The server knows an answer by its place among all of the set: dialogues by their number, then cases, then answers by
// theirs, whether they are shown or not.
int64_t talk_place(std::string_view set, int64_t dialogue, int64_t case_index, int64_t answer);

// Those that an answer offers to begin, by their numbers.
std::vector<int64_t> offered_quests(const Value& answer);

}  // namespace velkor
