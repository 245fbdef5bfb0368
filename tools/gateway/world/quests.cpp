// Quests: taken from villagers, followed step by step, and reported for a reward.
#include "engine/base/text.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/quest_steps.h"
#include "gateway/world/talk_table.h"
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <string>

namespace gateway {
namespace {

// By the quest's number: {"step", "complete", "prog": {...}}, and for those that are over whether they were done.
Record& running(Hero& hero) { return record_in(hero.kept(), "quests"); }
Record& ended(Hero& hero) { return record_in(hero.kept(), "questEnds"); }

bool is_running(Hero& hero, int64_t number) { return running(hero).contains(std::to_string(number)); }
Record& state(Hero& hero, int64_t number) { return record_in(running(hero), std::to_string(number)); }
Record& progress(Hero& hero, int64_t number) { return record_in(state(hero, number), "prog"); }
int64_t present_step(Hero& hero, int64_t number) { return integer(state(hero, number), "step"); }

void tell_progress(Hero& hero, int64_t number, bool enters = false) {
    const Record& known = state(hero, number);
    hero.say({{"t", "questProg"},
              {"qid", number},
              {"step", integer(known, "step")},
              {"complete", truth(known, "complete")},
              {"prog", progress(hero, number)},
              {"join", enters}});
}

// ---- from step to step

// Letters and the like lie nowhere: whoever begins a step that needs one gets it.
bool is_handed_out(const Record& item) {
    constexpr int64_t KEEPSAKES = 310;
    return as_integer(at(at(item, "id"), size_t(0))) == KEEPSAKES;
}

bool hand_out(Hero& hero, const Value& step) {
    std::vector<Record> needed = items_of(step);
    Bag bag(hero);
    std::erase_if(needed, [&](const Record& item) { return !is_handed_out(item) || bag.count(at(item, "id")) > 0; });
    if (!bag.has_room_for(needed)) {
        return false;
    }
    for (const Record& item : needed) {
        bag.put_in(item, true);
    }
    return true;
}

bool has_items(Hero& hero, const Value& step) {
    Bag bag(hero);
    return std::ranges::all_of(items_of(step),
                               [&](const Record& item) { return bag.count(at(item, "id")) >= integer(item, "n"); });
}

void give_items_away(Hero& hero, const Value& step) {
    for (const Record& item : items_of(step)) {
        Bag(hero).take_kind(at(item, "id"), integer(item, "n"));
    }
}

bool is_step_done(Hero& hero, int64_t number) {
    const Value& step = step_of(number, present_step(hero, number));
    return is_done_but_for_talk(step, progress(hero, number), hero) &&
           (!asks_for_talk(step) || truth(progress(hero, number), "talk"));
}

void begin_step(Hero& hero, int64_t number, int64_t step) {
    state(hero, number) = {{"step", step}, {"complete", false}, {"prog", Record{{"mobN", 0}, {"useN", 0}}}};
}

void next_step(Hero& hero, int64_t number) {
    int64_t step = present_step(hero, number);
    if (hand_out(hero, step_of(number, step + 1))) {
        give_items_away(hero, step_of(number, step));
        begin_step(hero, number, step + 1);
        hero.say({{"t", "questStep"}, {"qid", number}, {"step", step + 1}});
    }
}

void finish(Hero& hero, int64_t number) {
    constexpr int DONE = 1, BAG_FULL = 2;
    const Value& done = quest(number);
    std::vector<Record> rewards;
    for (const Value& item : list(done, "items")) {
        rewards.push_back(piece({at(item, size_t(0)), at(item, 1)}, std::max<int64_t>(1, as_integer(at(item, 2), 1))));
    }
    Bag bag(hero);
    if (!bag.has_room_for(rewards)) {
        return hero.say({{"t", "questComplete"}, {"qid", number}, {"fb", BAG_FULL}});
    }
    give_items_away(hero, step_of(number, present_step(hero, number)));
    remove(running(hero), std::to_string(number));
    ended(hero)[std::to_string(number)] = 1;
    hero.say({{"t", "questComplete"}, {"qid", number}, {"fb", DONE}});
    hero.say({{"t", "questEnd"}, {"qid", number}, {"complete", true}});
    for (const Record& reward : rewards) {
        bag.put_in(reward, true);
    }
    bag.earn(integer(done, "money"));
    for (const auto& [reward, points, message] :
         {std::tuple{"skp", "skillPoint", "skp"}, std::tuple{"stp", "statPoint", "statPoint"}}) {
        if (int64_t more = integer(done, reward); more > 0) {
            hero.character[points] = integer(hero.character, points) + more;
            hero.say({{"t", message}, {"point", hero.character[points]}});
        }
    }
    hero.learn(integer(done, "exp"));
    hero.finished_quest();
}

// ---- what happens to a hero

std::vector<int64_t> all_running(Hero& hero) {
    std::vector<int64_t> numbers;
    for (const auto& [number, state] : running(hero)) {
        numbers.push_back(whole_number(number));
    }
    return numbers;
}

void count(Hero& hero, std::string_view kind, std::string_view counter, int64_t most, int64_t number) {
    int64_t n = std::min(most, integer(progress(hero, number), counter) + 1);
    progress(hero, number)[counter] = n;
    hero.say({{"t", "questCount"}, {"qid", number}, {"kind", kind}, {"n", n}});
}

void set_flag(Hero& hero, int64_t number, std::string_view flag, bool on) {
    if (truth(progress(hero, number), flag) != on) {
        progress(hero, number)[flag] = on;
        hero.say({{"t", "questFlag"}, {"qid", number}, {"kind", flag}, {"on", on}});
    }
}

void count_monster(Hero& hero, const Value& kind) {
    for (int64_t number : all_running(hero)) {
        const Value& step = step_of(number, present_step(hero, number));
        if (asks_for_monster(step, kind)) {
            count(hero, "mob", "mobN", integer(step, "mobn"), number);
        }
    }
}

void count_use(Hero& hero, const Value& item) {
    for (int64_t number : all_running(hero)) {
        const Value& step = step_of(number, present_step(hero, number));
        if (asks_for_use_of(step, item)) {
            count(hero, "use", "useN", integer(step, "usen"), number);
        }
    }
}

void hear_villager(Hero& hero, const Value& kind) {
    for (int64_t number : all_running(hero)) {
        if (asks_for_talk_with(step_of(number, present_step(hero, number)), kind)) {
            set_flag(hero, number, "talk", true);
        }
    }
}

// Things come and go in many ways, and so do places and levels.
void look_after(Hero& hero) {
    for (int64_t number : all_running(hero)) {
        const Value& step = step_of(number, present_step(hero, number));
        if (!list(step, "qi").empty()) {
            set_flag(hero, number, "qitem", has_items(hero, step));
        }
        if (is_reached(step, hero)) {
            set_flag(hero, number, "zone", true);
        }
        bool done = is_step_done(hero, number);
        if (!is_last_step(number, present_step(hero, number))) {
            // A step that ends with a talk ends with the report.
            if (done && !asks_for_talk(step)) {
                next_step(hero, number);
            }
        } else if (done != truth(state(hero, number), "complete")) {
            state(hero, number)["complete"] = done;
            tell_progress(hero, number);
        }
    }
}

Task<> keep_looking(Hero& hero) {
    while (true) {
        co_await seconds(0.5);
        look_after(hero);
    }
}

// ---- commands

void begin(Hero& hero, int64_t number) {
    begin_step(hero, number, 0);
    remove(ended(hero), std::to_string(number));
    tell_progress(hero, number);
}

// A code that clients know.
int problem_with(Hero& hero, int64_t number) {
    constexpr int FINE = 0, FAILED = 1, RUNS_ALREADY = 4, NOT_AGAIN = 5;
    constexpr int64_t AGAIN_WHEN_DONE = 1, AGAIN_WHEN_GIVEN_UP = 2;
    if (!quest(number).is_object()) {
        return FAILED;
    }
    if (is_running(hero, number)) {
        return RUNS_ALREADY;
    }
    const Value& end = at(ended(hero), std::to_string(number));
    int64_t needed = as_integer(end) != 0 ? AGAIN_WHEN_DONE : AGAIN_WHEN_GIVEN_UP;
    if (!end.is_null() && (integer(quest(number), "fl") & needed) == 0) {
        return NOT_AGAIN;
    }
    return hand_out(hero, step_of(number, 0)) ? FINE : FAILED;
}

void take(Hero& hero, int64_t number, const Value& answer) {
    constexpr int FAILED = 1;
    int problem = offers(answer, Offer::QUEST, number) ? problem_with(hero, number) : FAILED;
    hero.say({{"t", "questStartFb"}, {"fb", problem}});
    if (problem == 0) {
        begin(hero, number);
    }
}

void report(Hero& hero, int64_t number, const Value& answer) {
    constexpr int NOT_YET = 0;
    if (!is_running(hero, number) || !offers(answer, Offer::REPORT, number) ||
        integer(answer, "p2") != present_step(hero, number)) {
        return;
    }
    look_after(hero);
    int64_t step = present_step(hero, number);
    if (!is_done_but_for_talk(step_of(number, step), progress(hero, number), hero)) {
        hero.say({{"t", "questComplete"}, {"qid", number}, {"fb", NOT_YET}});
    } else if (is_last_step(number, step)) {
        finish(hero, number);
    } else {
        next_step(hero, number);
    }
}

void talk_about(Hero& hero, const Value& command) {
    const Villager* villager = villager_near(hero, integer(command, "npc"));
    if (!villager) {
        return;
    }
    const Value& answer = answer_at(villager->type, integer(command, "talk"));
    if (truth(command, "start")) {
        take(hero, integer(command, "qid", -1), answer);
    } else {
        report(hero, integer(command, "qid", -1), answer);
    }
}

void collect(Hero& hero, const Value& command) {
    int64_t number = integer(command, "qid", -1);
    if (is_running(hero, number) && is_last_step(number, present_step(hero, number)) && is_step_done(hero, number)) {
        finish(hero, number);
    }
}

void give_up(Hero& hero, const Value& command) {
    constexpr int64_t MAY_BE_GIVEN_UP = 8;
    int64_t number = integer(command, "qid", -1);
    if (is_running(hero, number) && (integer(quest(number), "fl") & MAY_BE_GIVEN_UP) != 0) {
        for (const Record& item : items_of(step_of(number, present_step(hero, number)))) {
            if (is_handed_out(item)) {
                Bag(hero).take_kind(at(item, "id"));
            }
        }
        remove(running(hero), std::to_string(number));
        hero.say({{"t", "questDel"}, {"qid", number}});
    }
}

void tell_everything(Hero& hero) {
    hero.say({{"t", "questReset"}});
    for (const auto& [number, done] : ended(hero)) {
        hero.say({{"t", "questEnd"}, {"qid", whole_number(number)}, {"complete", as_integer(done) != 0}});
    }
    for (int64_t number : all_running(hero)) {
        tell_progress(hero, number, true);
    }
}

void watch(Hero& hero) {
    hero.defeated.connect([&hero](const Value& kind) { count_monster(hero, kind); });
    hero.talked_to.connect([&hero](const Value& kind) { hear_villager(hero, kind); });
    hero.used.connect([&hero](const Value& item) { count_use(hero, item); });
    hero.life.start(keep_looking(hero));
}

void land(Hero& hero) {
    if (hero.player->is_new) {
        tell_everything(hero);
    }
    // The first one finds everybody by itself.
    if (running(hero).empty() && ended(hero).empty() && quest(0).is_object()) {
        begin(hero, 0);
    }
}

struct Quests {
    explicit Quests(World& world) {
        world.arrived.connect(watch);
        world.landed.connect(land);
        world.on("questNpc", talk_about);
        world.on("x42/questDone", collect);
        world.on("questGiveup", give_up);
    }
};
const WorldPart<Quests> MADE;

}  // namespace
}  // namespace gateway
