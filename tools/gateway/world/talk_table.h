// What villagers can be asked for, as data/npctalk.json has it.
//
//     const Value& answer = answer_at(villager.type, integer(command, "talk"));
//     if (offers(answer, Offer::SERVICE, LOCKER)) ...
#pragma once

#include "engine/base/value.h"

#include <string>

namespace gateway {

using namespace engine;

// By its kind; empty for one who has nothing to say.
std::string talk_set(const Value& villager);

// Clients name an answer by its place among all answers of the villager: dialogues by their number, then cases, then
// answers by theirs. Null when there is none.
const Value& answer_at(const Value& villager, int64_t place);
// By dialogue, case and answer: "1_0_3". Other tables name it so. Empty when there is none.
std::string name_of_answer(const Value& villager, int64_t place);

enum class Offer { SERVICE = 2, QUEST = 3, REPORT = 4 };
bool offers(const Value& answer, Offer what, int64_t which);

}  // namespace gateway
