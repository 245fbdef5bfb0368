// What villagers do for those who ask: heal them, watch over the place where they wake up, let them begin anew.
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/ills.h"
#include "gateway/world/talk_table.h"
#include "gateway/world/travel.h"
#include "gateway/world/villager.h"

namespace gateway {
namespace {

enum Service : int64_t { LOCKER = 0, HEAL = 2, HOME = 3, BEGIN_ANEW = 4 };

bool is_offered(const Hero& hero, const Value& command) {
    const Villager* villager = villager_near(hero, integer(command, "npc"));
    return villager &&
           offers(answer_at(villager->type, integer(command, "talk")), Offer::SERVICE, integer(command, "action", -1));
}

// The client asks first whether it may, and then for it.
void ask(Hero& hero, const Value& command) {
    constexpr int FAILED = 0, FINE = 1;
    hero.say({{"t", "npcBasicFb"},
              {"fb", is_offered(hero, command) ? FINE : FAILED},
              {"action", integer(command, "action")},
              {"npc", integer(command, "npc")},
              {"talk", integer(command, "talk")}});
}

void heal(Hero& hero) {
    Vitals full = hero.full();
    hero.heal(full.hp, full.mp, full.sp);
    cure(hero);
    hero.say({{"t", "cureFb"},
              {"fb", 1},
              {"hp", {hero.hp, full.hp}},
              {"mp", {hero.mp, full.mp}},
              {"sp", {hero.sp, full.sp}}});
}

// All points come back, and skills are where they were on the first day.
void begin_anew(Hero& hero) {
    int64_t stat_points = 0, skill_points = 0;
    List less;
    for (const Value& stat : list(hero.character, "stats")) {
        stat_points += as_integer(stat);
        less.push_back(-as_integer(stat));
    }
    List& known = list_in(hero.character, "skills");
    for (Value& skill : known) {
        skill_points += as_integer(at(skill, 2));
        skill = {at(skill, size_t(0)), at(skill, 1), 0};
    }
    hero.character["stats"] = List(6, Value(0));
    hero.character["statPoint"] = integer(hero.character, "statPoint") + stat_points;
    hero.character["skillPoint"] = integer(hero.character, "skillPoint") + skill_points;
    hero.say({{"t", "statsFb"}, {"add", std::move(less)}, {"point", hero.character["statPoint"]}});
    hero.follow_stats();
    hero.say({{"t", "skills"}, {"list", known}});
    hero.say({{"t", "skp"}, {"point", hero.character["skillPoint"]}});
    hero.say({{"t", "resetFb"}, {"fb", 0}, {"stats", stat_points}, {"skill", skill_points}});
}

void serve(Hero& hero, const Value& command) {
    if (!is_offered(hero, command) || !hero.alive()) {
        return;
    }
    switch (integer(command, "action")) {
        case HEAL:
            return heal(hero);
        case HOME:
            make_home(hero);
            return hero.say({{"t", "regenFb"}, {"fb", 1}});
        case BEGIN_ANEW:
            return begin_anew(hero);
        default:
            return;
    }
}

struct Services {
    explicit Services(World& world) {
        world.on("npcBasic", ask);
        world.on("npcAction", serve);
    }
};
const WorldPart<Services> MADE;

}  // namespace
}  // namespace gateway
