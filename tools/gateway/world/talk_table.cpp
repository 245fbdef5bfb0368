/*
 * Flattens a villager's nested answers into one list, in which a place is enough to name an
 * answer. answer_at and name_of_answer both build that list by all_answers, so a change of its
 * order changes what the places mean. offers then tests a single answer.
 */
#include "gateway/world/talk_table.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "gateway/rules.h"

#include <algorithm>
#include <map>
#include <vector>

namespace gateway {
namespace {

const Record& table() { return tables().record("data/npctalk.json"); }

struct Answer {
    const Value* record;
    int64_t dialogue, case_index;
};

std::vector<Answer> all_answers(const Value& villager) {
    // Numbers as keys put dialogue 2 before 10; as text, "10" would come first.
    std::map<int64_t, const List*> dialogues;
    for (const auto& [number, cases] : record(at(at(table(), "sets"), talk_set(villager)), "d")) {
        dialogues[whole_number(number)] = &as_list(cases);
    }
    std::vector<Answer> all;
    for (const auto& [number, cases] : dialogues) {
        for (size_t i = 0; i < cases->size(); ++i) {
            auto first = int64_t(all.size());
            for (const Value& answer : list((*cases)[i], "t")) {
                all.push_back({&answer, number, int64_t(i)});
            }
            // Sorts just the answers of this case. Equal n fall back on the address, as this sort
            // does not keep equal ones in order by itself.
            std::ranges::sort(all.begin() + first, all.end(), {},
                              [](const Answer& a) { return std::pair(integer(*a.record, "n"), a.record); });
        }
    }
    return all;
}

}  // namespace

std::string talk_set(const Value& villager) { return std::string(text(at(table(), "crow"), key_of(villager))); }

const Value& answer_at(const Value& villager, int64_t place) {
    std::vector<Answer> all = all_answers(villager);
    // What is found refers into the table, not into the list, which ends with this call.
    return place >= 0 && place < int64_t(all.size()) ? *all[size_t(place)].record : at(table(), "");
}

std::string name_of_answer(const Value& villager, int64_t place) {
    std::vector<Answer> all = all_answers(villager);
    if (place < 0 || place >= int64_t(all.size())) {
        return "";
    }
    const Answer& answer = all[size_t(place)];
    return format("%d_%d_%d", answer.dialogue, answer.case_index, integer(*answer.record, "n"));
}

bool offers(const Value& answer, Offer what, int64_t which) {
    constexpr int64_t NONE = 4'294'967'295;
    if (integer(answer, "a", -1) != int64_t(what)) {
        return false;
    }
    if (what == Offer::SERVICE) {
        return integer(answer, "no", -1) == which;
    }
    const List& quests = list(answer, "q");
    // A list of nothing but NONE counts as no list, and p1 decides: {NONE, 12} offers quest 12,
    // {NONE, NONE} offers what p1 says. A report goes by p1 in either case.
    bool has_list =
        what == Offer::QUEST && std::ranges::any_of(quests, [](const Value& q) { return as_integer(q) != NONE; });
    return has_list ? std::ranges::any_of(quests, [&](const Value& q) { return as_integer(q, -1) == which; })
                    : integer(answer, "p1") == which;
}

}  // namespace gateway
