/*
 * Holds the hand-written tables against each other, without a look at built files. A row that
 * names something is followed into the table that should have it, and for talks, quests and the
 * creatures of a map also backwards, to find entries that nobody uses. Keys are put together as
 * text and must match to the letter: "mid,sid" for a map, set, dialogue, case and number for an
 * answer. The checks share nothing but Problems, so their order is free, but check_items needs
 * item_db() to be loaded.
 */
#include "check_tables/rules.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"

#include <map>
#include <set>

namespace tables_check {
namespace {

using namespace velkor;

// Classes are numbered from 0 to 19, and check_skills asks each of them for a motion.
constexpr int CLASSES = 20;

std::string number(int64_t n) { return std::to_string(n); }

// Quest numbers and their steps that an answer of this kind names: 3 offers, 4 takes the report.
struct Answer {
    std::string where;
    int64_t kind = 0;
    int64_t quest = -1;
    // Counted from 0. It stays 0 for quests out of a list, which come without a step.
    int64_t step = 0;
};

// Gives one entry for each quest an answer names, so an answer can appear several times or not at
// all. Answers of all kinds are included; check_quests sorts them.
std::vector<Answer> quest_answers() {
    std::vector<Answer> answers;
    for (const auto& [name, set] : record(tables().record("data/npctalk.json"), "sets")) {
        for (const auto& [dialogue, cases] : record(set, "d")) {
            for (const Value& one : as_list(cases)) {
                for (const Value& answer : list(one, "t")) {
                    Answer found{std::string(name) + " " + std::string(dialogue), integer(answer, "a")};
                    // The list goes first, while the step is still 0. With "q" [5, 6], "p1" 7 and
                    // "p2" 2, the entries are quest 5 step 0, quest 6 step 0 and quest 7 step 2;
                    // the other way round, 5 and 6 would get step 2.
                    for (const Value& quest : list(answer, "q")) {
                        found.quest = as_integer(quest);
                        answers.push_back(found);
                    }
                    // The default of -1 tells an absent quest from quest 0.
                    if (integer(answer, "p1", -1) >= 0) {
                        found.quest = integer(answer, "p1");
                        found.step = integer(answer, "p2");
                        answers.push_back(found);
                    }
                }
            }
        }
    }
    return answers;
}

// Does two things for one dialogue: it reports answers that lead nowhere, and adds the key of
// every text that is spoken to `texts`, which check_talks compares with the written ones once all
// sets are through.
void check_dialogue(const std::string& set, const Record& dialogues, std::string_view number_text,
                    std::set<std::string>& texts, Problems& problems) {
    std::string where = "data/npctalk.json " + set + " " + std::string(number_text);
    const List& cases = list(dialogues, number_text);
    const Record& words = record(tables().record("data/npctalk.json"), "str");
    for (size_t i = 0; i < cases.size(); ++i) {
        // Case 0 of dialogue 1 in the set "Herbalist" has the text "herbalist_1_0", and its answer
        // 6 has "herbalist_1_0_6". All is in lower case, so the keys under "str" must be too.
        std::string key = lower_case(set + "_" + std::string(number_text) + "_" + number(int64_t(i)));
        texts.insert(key);
        for (const Value& answer : list(cases[i], "t")) {
            std::string says = key + "_" + number(integer(answer, "n"));
            int64_t kind = integer(answer, "a");
            if ((kind == 3 || kind == 4) && !contains(text(words, says), "เควส")) {
                problems.add(where, says + " is about a quest and doesn't say so");
            }
            // The key is moved away here, so whatever still needs it has to stand above.
            texts.insert(std::move(says));
            std::string next = number(integer(answer, "no"));
            // "no" is a dialogue only for some kinds. Kind 1 always leads on, 3 and 4 only if a
            // number is given; for kind 2 it is a service, which check_services looks at.
            bool leads_on = kind == 1 || ((kind == 3 || kind == 4) && at(answer, "no").is_number());
            if (leads_on && !dialogues.contains(next)) {
                problems.add(where, "leads to dialogue " + next + ", which is not there");
            }
        }
    }
}

// All answers of a villager by dialogue, case and own number: "1_0_6".
std::map<std::string, Value> answers_of(const Record& dialogues) {
    std::map<std::string, Value> all;
    for (const auto& [dialogue, cases] : dialogues) {
        for (size_t i = 0; i < as_list(cases).size(); ++i) {
            for (const Value& answer : list(at(cases, i), "t")) {
                // If two answers of a case have the same number, the later one replaces the
                // earlier.
                all[std::string(dialogue) + "_" + number(int64_t(i)) + "_" + number(integer(answer, "n"))] = answer;
            }
        }
    }
    return all;
}

void check_gate(const Value& gate, const std::string& where, Problems& problems) {
    for (const Value& to : list(gate, "dests")) {
        std::string key = number(integer(to, "mid")) + "," + number(integer(to, "sid"));
        const List& maps = list(tables().record("data/maps.json"), "maps");
        // Both numbers must belong to the same map. With maps 1,0 and 2,1, a gate to 1,1 leads
        // nowhere.
        bool known = std::ranges::any_of(maps, [&](const Value& map) {
            return integer(map, "mid") == integer(to, "mid") && integer(map, "sid") == integer(to, "sid");
        });
        if (!known) {
            problems.add(where, "leads nowhere: there is no map " + key);
        }
    }
}

}  // namespace

void check_items(Problems& problems) {
    const Record& looks = tables().record("data/pc/itemwear.json");
    const Record& vehicles = record(tables().record("data/vehicles.json"), "vcf");
    const Record& names = record(tables().record("data/itemtxt.json"), "add");
    for (const auto& [key, row] : tables().record("data/items.json")) {
        Id id = Id::from_key(key);
        std::string where = "data/items.json " + std::string(key);
        // The key must come back unchanged, as other tables look items up by its text. Were "01,2"
        // read as item 1,2, it would return as "1,2" and be reported.
        if (!id || id.key() != std::string_view(key)) {
            problems.add(where, "is no name for an item");
            continue;
        }
        if (item_db().get_def(id).icon_sheet.empty()) {
            problems.add(where, "has no icon");
        }
        Slot slot = ItemDB::equip_slot(item_db().get_def(id), {});
        // Relies on the order of Slot: everything from HAT to RIGHT_HAND is taken as visible. A
        // slot put between them would need a look as well; the vehicle stands apart and is named
        // by itself.
        bool seen = (slot >= Slot::HAT && slot <= Slot::RIGHT_HAND) || slot == Slot::VEHICLE;
        if (seen && !looks.contains(key)) {
            problems.add(where, "is worn, but nobody knows how it looks (data/pc/itemwear.json)");
        }
        for (const ItemOptions::Added& added : item_db().options(id).added) {
            if (!names.contains(number(added.type))) {
                problems.add("data/itemopt.json " + std::string(key), "option " + number(added.type) + " has no name");
            }
        }
    }
    // Goes through the looks once more by themselves, so that rows whose item doesn't exist are
    // covered too. "Bike.vcf" is looked up as "bike".
    for (const auto& [key, parts] : looks) {
        for (const Value& part : as_list(parts)) {
            std::string name = lower_case(as_text(part));
            if (name.ends_with(".vcf") && !vehicles.contains(without_extension(name))) {
                problems.add("data/pc/itemwear.json " + std::string(key), "there is no vehicle " + name);
            }
        }
    }
}

void check_maps(Problems& problems) {
    const Record& creatures = tables().record("data/crows.json");
    const Record& most_hp = tables().record("data/crowhp.json");
    const Record& pets = record(tables().record("data/petpart.json"), "base");
    for (const Value& map : list(tables().record("data/maps.json"), "maps")) {
        std::string key = number(integer(map, "mid")) + "," + number(integer(map, "sid"));
        const Record& places = record(tables().record("data/crowpos.json"), key);
        // The creatures that the map lists, kept to compare both ways: one that is listed needs
        // places, and one that has places must be listed.
        std::set<std::string> here;
        for (const Value& creature : list(map, "crows")) {
            here.insert(std::string(as_text(creature)));
            if (!places.contains(as_text(creature))) {
                problems.add("data/crowpos.json " + key, std::string(as_text(creature)) + " lives here, but nowhere");
            }
        }
        for (const auto& [creature, where] : places) {
            if (!here.contains(std::string(creature))) {
                problems.add("data/maps.json " + key, "\"crows\" lacks " + std::string(creature));
            }
        }
    }
    for (const auto& [key, creature] : creatures) {
        // Only monsters need a row of hit points; other creatures may go without.
        if (text(creature, "t") == "mob" && !most_hp.contains(key)) {
            problems.add("data/crowhp.json", "lacks " + std::string(key));
        }
        // An empty skin means that the creature has no part set, which is no mistake.
        if (std::string_view skin = text(creature, "skin"); !skin.empty() && !pets.contains(skin)) {
            problems.add("data/crows.json " + std::string(key), "there is no part set " + std::string(skin));
        }
    }
    for (const auto& [key, gates] : tables().record("data/gates.json")) {
        for (const Value& gate : as_list(gates)) {
            check_gate(gate, "data/gates.json " + std::string(key), problems);
        }
    }
}

void check_talks(Problems& problems) {
    const Record& talks = tables().record("data/npctalk.json");
    const Record& sets = record(talks, "sets");
    for (const auto& [creature, set] : record(talks, "crow")) {
        if (!sets.contains(as_text(set))) {
            problems.add("data/npctalk.json crow " + std::string(creature), "has nothing to say");
        }
    }
    // Filled by all sets together. It can't be compared with the written texts before the last set
    // is done, or texts of later sets would count as said by nobody.
    std::set<std::string> texts;
    for (const auto& [name, set] : sets) {
        const Record& dialogues = record(set, "d");
        if (!dialogues.contains("1")) {
            problems.add("data/npctalk.json " + std::string(name), "has no dialogue 1, which opens the talk");
        }
        const Record& conditions = record(tables().record("data/npccond.json"), name);
        for (const auto& [dialogue, cases] : dialogues) {
            check_dialogue(std::string(name), dialogues, dialogue, texts, problems);
            // Who has conditions there chooses all his cases by them, and ignores those of this table.
            std::string first = std::string(dialogue) + "_0", second = std::string(dialogue) + "_1";
            // One condition for either of the first two cases is enough. If a set has conditions,
            // and its dialogue 4 has three cases but neither "4_0" nor "4_1" is among them, case
            // "4_1" is reported. Dialogues with a single case have nothing to choose.
            if (!conditions.empty() && as_list(cases).size() > 1 && !conditions.contains(first) &&
                !conditions.contains(second)) {
                problems.add("data/npccond.json " + std::string(name), "never gets to the case " + second);
            }
        }
    }
    const Record& written = record(talks, "str");
    for (const std::string& key : texts) {
        if (!written.contains(key)) {
            problems.add("data/npctalk.json str", "lacks " + key);
        }
    }
    for (const auto& [key, words] : written) {
        if (!texts.contains(std::string(key))) {
            problems.add("data/npctalk.json str", "nobody says " + std::string(key));
        }
    }
}

void check_services(Problems& problems) {
    constexpr int64_t SHOP = 1, EXCHANGE = 5, BUS = 6;
    const Record& items = tables().record("data/items.json");
    const Record& goods = tables().record("data/crowsale.json");
    const Record& exchanges = tables().record("data/npctrade.json");
    const Record& routes = record(tables().record("data/bus.json"), "routes");
    const Record& talks = tables().record("data/npctalk.json");
    std::set<std::string> answers;  // "herbalist 1_0_6", as exchanges and conditions name them
    // Goes by creature and not by set, because goods belong to the creature. Two villagers may
    // share a set, and each of them needs goods if it opens a shop. Sets that no creature uses add
    // no answers.
    for (const auto& [creature, set] : record(talks, "crow")) {
        std::string name(as_text(set));
        for (const auto& [place, answer] : answers_of(record(record(record(talks, "sets"), name), "d"))) {
            answers.insert(name + " " + place);
            // Conditions name a case and exchanges a single answer, so both forms are kept:
            // "herbalist 1_0_6" and, cut at the last underscore, "herbalist 1_0".
            answers.insert(name + " " + place.substr(0, place.rfind('_')));
            // Only answers of kind 2 open a service. For the others -1 is used, which equals none
            // of the three numbers.
            int64_t service = integer(answer, "a") == 2 ? integer(answer, "no") : -1;
            std::string where = "data/npctalk.json " + name + " " + place;
            if (service == SHOP && list(goods, creature).empty()) {
                problems.add(where, "opens a shop without goods (data/crowsale.json)");
            } else if (service == EXCHANGE && !record(exchanges, name).contains(place)) {
                problems.add(where, "exchanges nothing (data/npctrade.json)");
            } else if (service == BUS && !routes.contains(text(answer, "bus", "busmain.ini"))) {
                problems.add(where, "waits for a bus that never comes (data/bus.json)");
            }
        }
    }
    // The way back: an exchange or condition must belong to something that a villager really says,
    // which is why all answers are gathered first.
    for (const char* table : {"data/npctrade.json", "data/npccond.json"}) {
        for (const auto& [set, places] : tables().record(table)) {
            for (const auto& [place, what] : as_record(places)) {
                if (std::string name = std::string(set) + " " + std::string(place); !answers.contains(name)) {
                    problems.add(std::string(table) + " " + name, "is said by nobody");
                }
            }
        }
    }
    for (const auto& [creature, pages] : goods) {
        for (const Value& page : as_list(pages)) {
            for (const Value& row : list(page, "items")) {
                // The third and fourth numbers of a row make up the key of the item: 4 and 17 give
                // "4,17".
                std::string key = number(as_integer(at(row, 2))) + "," + number(as_integer(at(row, 3)));
                if (!items.contains(key)) {
                    problems.add("data/crowsale.json " + std::string(creature), "sells " + key + ", which is no item");
                }
            }
        }
    }
}

void check_quests(Problems& problems) {
    std::set<std::string> offered, reported;
    const Record& quests = tables().record("data/quests.json");
    for (const Answer& answer : quest_answers()) {
        (answer.kind == 3 ? offered : reported).insert(number(answer.quest));
        size_t steps = list(record(quests, number(answer.quest)), "s").size();
        // Steps count from 0, so a quest with three steps takes 0 to 2. A quest without steps
        // fails even with step 0, and a negative step turns into a huge number and fails too.
        if (answer.kind == 4 && size_t(answer.step) >= steps) {
            problems.add("data/npctalk.json " + answer.where, "quest " + number(answer.quest) + " has no such step");
        }
    }
    for (const auto& [key, quest] : quests) {
        std::string name(key);
        // A quest gets one line at most. If it is neither given nor reported, only the missing
        // giver is mentioned.
        if (!offered.contains(name) || !reported.contains(name)) {
            problems.add("data/quests.json " + name,
                         offered.contains(name) ? "nobody takes the report" : "nobody gives it");
        }
    }
}

void check_skills(Problems& problems) {
    const Record& motions = tables().record("data/pc/classanim.json");
    const Record& effects = tables().record("data/skillfx.json");
    for (const auto& [key, skill] : tables().record("data/skills.json")) {
        std::string where = "data/skills.json " + std::string(key);
        // Skills with another value here need no "lv" rows and no motion.
        bool active = integer(skill, "r") == 0;
        size_t levels = size_t(integer(skill, "ml"));
        if (list(skill, "le").size() != levels || (active && list(skill, "lv").size() != levels)) {
            problems.add(where, "needs " + number(int64_t(levels)) + " rows in \"le\" and \"lv\"");
        }
        const Record& effect = record(effects, key);
        for (const char* row : {"life", "v"}) {
            // A plain number holds for all levels; only a list must have one entry for each.
            if (at(effect, row).is_array() && list(effect, row).size() != levels) {
                problems.add("data/skillfx.json " + std::string(key), "needs " + number(int64_t(levels)) + " levels");
            }
        }
        // The motion is named by the first number of "an": 7 becomes "7,0", which each class must
        // have in its own table. A skill that isn't active doesn't enter the loop.
        for (int i = 0; active && i < CLASSES; ++i) {
            const Value& motion = at(skill, "an");
            std::string clip = number(as_integer(at(motion, size_t(0)))) + ",0";
            if (!record(record(motions, number(i)), "a").contains(clip)) {
                problems.add(where, "class " + number(i) + " has no motion " + clip);
            }
        }
    }
}

}  // namespace tables_check
