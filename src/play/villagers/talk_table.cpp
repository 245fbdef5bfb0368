/*
 * Looks up conversations in the table by set, dialogue, case and answer. The texts lie apart from
 * the structure, under keys joined from the same numbers. talk_place is the one that walks through
 * a whole set, to turn an answer into the single number the server expects.
 */
#include "play/villagers/talk_table.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"

#include <algorithm>
#include <map>

namespace velkor {
namespace {

const Record& table() { return tables().record("data/npctalk.json"); }

const Record& dialogues(std::string_view set) { return record(at(record(table(), "sets"), set), "d"); }

std::vector<int64_t> numbers_in_order(const Value& one_case) {
    std::vector<int64_t> numbers;
    for (const Value& answer : list(one_case, "t")) {
        numbers.push_back(integer(answer, "n"));
    }
    std::ranges::sort(numbers);
    return numbers;
}

}  // namespace

std::string talk_set(Id villager) { return std::string(text(record(table(), "crow"), villager.key())); }

std::vector<int64_t> talk_dialogues(std::string_view set) {
    std::vector<int64_t> numbers;
    // The numbers come in the record's own order, which needn't be that of their size.
    for (const auto& [number, cases] : dialogues(set)) {
        numbers.push_back(whole_number(number));
    }
    return numbers;
}

const List& talk_cases(std::string_view set, int64_t dialogue) {
    return list(dialogues(set), std::to_string(dialogue));
}

bool has_dialogue(std::string_view set, int64_t dialogue) { return dialogues(set).contains(std::to_string(dialogue)); }

std::string talk_text(std::string_view set, int64_t dialogue, int64_t case_index, std::optional<int64_t> answer) {
    std::string key = format("%s_%d_%d", set, dialogue, case_index) + (answer ? format("_%d", *answer) : "");
    return std::string(text(record(table(), "str"), lower_case(key), "..."));
}

int64_t talk_place(std::string_view set, int64_t dialogue, int64_t case_index, int64_t answer) {
    // Sorted by number, since keys are text and 10 would otherwise come before 2.
    std::map<int64_t, const List*> in_order;
    for (const auto& [number, cases] : dialogues(set)) {
        in_order[whole_number(number)] = &as_list(cases);
    }
    int64_t place = 0;
    for (const auto& [number, cases] : in_order) {
        for (size_t i = 0; i < cases->size(); ++i) {
            std::vector<int64_t> answers = numbers_in_order((*cases)[i]);
            auto found = std::ranges::find(answers, answer);
            if (number == dialogue && int64_t(i) == case_index && found != answers.end()) {
                return place + (found - answers.begin());
            }
            // Answers of every earlier case count, shown or not. If dialogue 1 has cases of three
            // and one answers, and dialogue 2 begins with answers 7 and 4, then 4 has place 4 and
            // 7 has place 5.
            place += int64_t(answers.size());
        }
    }
    return 0;
}

std::vector<int64_t> offered_quests(const Value& answer) {
    constexpr int64_t NONE = 4'294'967'295;
    std::vector<int64_t> quests;
    for (const Value& quest : list(answer, "q")) {
        if (as_integer(quest, NONE) != NONE) {
            quests.push_back(as_integer(quest));
        }
    }
    // The single quest in p1 counts only when the list gave none.
    if (int64_t only = integer(answer, "p1", NONE); quests.empty() && only != NONE) {
        quests.push_back(only);
    }
    return quests;
}

}  // namespace velkor
