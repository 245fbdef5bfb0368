// Quests: a hero has one at a time, and the next begins when it is done. Known are those whose steps are a talk with a
// villager or a number of monsters.
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <string>

namespace gateway {
namespace {

const Record& quests() { return tables().record("data/quests.json"); }

// Such numbers hold both parts of a kind of creature.
bool is_kind(const Value& packed, const Value& kind) {
    return packed.is_number() &&
           as_integer(packed) == (as_integer(at(kind, size_t(0))) | as_integer(at(kind, 1)) << 16);
}

bool is_known(const Value& quest) {
    return std::ranges::all_of(list(quest, "s"), [](const Value& step) {
        return (at(step, "mob").is_number() || at(step, "npc").is_number()) && list(step, "qi").empty();
    });
}

// What the hero is doing: {"qid", "step", "mobN"}. The number is -1 when nothing is left.
Record& present(Hero& hero) { return record_in(hero.character, "quest"); }

const Value& present_step(Hero& hero) {
    const Value& quest = at(quests(), std::to_string(integer(present(hero), "qid", -1)));
    return at(list(quest, "s"), size_t(integer(present(hero), "step")));
}

void tell_quest(Hero& hero, bool is_news) {
    const Record& quest = present(hero);
    if (integer(quest, "qid", -1) >= 0) {
        hero.say({{"t", "questProg"},
                  {"qid", at(quest, "qid")},
                  {"step", at(quest, "step")},
                  {"prog", {{"mobN", at(quest, "mobN")}}},
                  {"join", !is_news}});
    }
}

void begin_after(Hero& hero, int64_t last) {
    present(hero) = {{"qid", -1}};
    for (const auto& [id, quest] : quests()) {
        int64_t number = whole_number(id, -1);
        if (number > last && is_known(quest)) {
            present(hero) = {{"qid", number}, {"step", 0}, {"mobN", 0}};
            return tell_quest(hero, true);
        }
    }
}

void finish(Hero& hero) {
    int64_t number = integer(present(hero), "qid");
    const Value& quest = at(quests(), std::to_string(number));
    hero.say({{"t", "questComplete"}, {"qid", number}, {"fb", 1}});
    hero.say({{"t", "questEnd"}, {"qid", number}});
    hero.character["money"] = integer(hero.character, "money") + integer(quest, "money");
    hero.say({{"t", "money"}, {"money", hero.character["money"]}});
    hero.learn(integer(quest, "exp"));
    begin_after(hero, number);
}

void finish_step(Hero& hero) {
    Record& quest = present(hero);
    quest["step"] = integer(quest, "step") + 1;
    quest["mobN"] = 0;
    if (present_step(hero).is_null()) {
        return finish(hero);
    }
    hero.say({{"t", "questStep"}, {"qid", quest["qid"]}, {"step", quest["step"]}});
}

void count_monster(Hero& hero, const Value& kind) {
    const Value& step = present_step(hero);
    if (!is_kind(at(step, "mob"), kind)) {
        return;
    }
    Record& quest = present(hero);
    int64_t n = integer(quest, "mobN") + 1;
    quest["mobN"] = n;
    hero.say({{"t", "questCount"}, {"qid", quest["qid"]}, {"kind", "mob"}, {"n", n}});
    if (n >= integer(step, "mobn")) {
        finish_step(hero);
    }
}

void hear_villager(Hero& hero, const Value& kind) {
    if (is_kind(at(present_step(hero), "npc"), kind)) {
        hero.say({{"t", "questFlag"}, {"qid", present(hero)["qid"]}, {"kind", "talk"}});
        finish_step(hero);
    }
}

void arrive(Hero& hero) {
    if (hero.defeated.heard()) {
        return;
    }
    hero.defeated.connect([&hero](const Value& kind) { count_monster(hero, kind); });
    hero.talked_to.connect([&hero](const Value& kind) { hear_villager(hero, kind); });
    if (present(hero).empty()) {
        begin_after(hero, -1);
    } else {
        tell_quest(hero, false);
    }
}

}  // namespace

void add_quests(World& world) { world.landed.connect(arrive); }

}  // namespace gateway
