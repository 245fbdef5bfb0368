// What heroes do with the points that they get for their levels.
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

// Takes all wishes or none: nothing is written before every number has been checked.
void raise_stats(Hero& hero, const Value& command) {
    List& stats = list_in(hero.character, "stats");
    stats.resize(STATS, 0);
    int64_t points = integer(hero.character, "statPoint"), wished = 0;
    List add(STATS, Value(0));
    for (size_t i = 0; i < STATS; ++i) {
        int64_t more = as_integer(at(at(command, "add"), i));
        // Each wish is held to the points, which keeps the sum small. With 5 points, wishes of 3
        // and 4 pass here, but their sum of 7 is refused below.
        if (more < 0 || more > points) {
            return;
        }
        add[i] = more;
        wished += more;
    }
    if (wished == 0 || wished > points) {
        return;
    }
    for (size_t i = 0; i < STATS; ++i) {
        stats[i] = as_integer(stats[i]) + as_integer(add[i]);
    }
    hero.character["statPoint"] = points - wished;
    hero.say({{"t", "statsFb"}, {"add", std::move(add)}, {"point", points - wished}});
    hero.follow_stats();
}

// ---- skills

int64_t level_of(const List& known, const Value& id) {
    auto found = std::ranges::find_if(known, [&](const Value& skill) { return key_of(skill) == key_of(id); });
    return found == known.end() ? -1 : as_integer(at(*found, 2));
}

// Of the class, trained, and by what is worn.
int64_t stat_of(const Hero& hero, size_t stat) {
    constexpr size_t FIRST = 25, EACH_LEVEL = 26;  // in the rows of the classes
    constexpr std::array<int64_t, STATS> ADDED_AS{8, 9, 10, 11, -1, 13};
    const Value& row = class_row(hero.class_bit());
    // Growth starts after level 1 and is cut to whole numbers only at the end: 10 with 1.5 a level
    // is 14.5 at level 4, so 14.
    double own = as_real(at(at(row, FIRST), stat)) + as_real(at(at(row, EACH_LEVEL), stat)) * double(hero.level() - 1);
    int64_t all = int64_t(own) + as_integer(at(list(hero.character, "stats"), stat));
    for (const auto& [slot, item] : record(hero.character, "puton")) {
        for (const Value& added : list(at(tables().record("data/itemopt.json"), key_of(item)), "ad")) {
            // Each pair of a worn thing has a stat's number first and the amount second. ADDED_AS
            // gives the number that belongs to this stat.
            all += as_integer(at(added, size_t(0))) == ADDED_AS[stat] ? as_integer(at(added, 1)) : 0;
        }
    }
    return all;
}

// Stats that a skill asks for: all of them, or one when its record says so.
bool has_stats(const Hero& hero, const Value& needs, const Value& row) {
    // Columns 1 to 5 of the row ask for these stats in turn, so the fifth column means stat 5 and
    // stat 4 is never asked for.
    constexpr std::array<size_t, 5> ORDER{0, 1, 2, 3, 5};
    int fulfilled = 0, asked = 0;
    for (size_t i = 0; i < ORDER.size(); ++i) {
        int64_t least = as_integer(at(row, i + 1));
        asked += least > 0 ? 1 : 0;
        fulfilled += least > 0 && stat_of(hero, ORDER[i]) >= least ? 1 : 0;
    }
    // A row that asks for nothing is fulfilled. If it asks for two stats and he has one, that is
    // enough only with "o".
    return asked == 0 || (truth(needs, "o") ? fulfilled > 0 : fulfilled == asked);
}

// What the next level of a skill costs; none when it can't be learned.
std::optional<int64_t> price(const Hero& hero, const List& known, const Value& id) {
    const Value& skill = at(tables().record("data/skills.json"), key_of(id));
    // next is also the index of the row in both tables: 0 for a skill not yet known. The tab must
    // be one of the four that begin at the first skills of his class.
    int64_t next = level_of(known, id) + 1, tab = as_integer(at(id, size_t(0)), -1) - first_skills(hero.class_bit());
    if (!skill.is_object() || tab < 0 || tab > 3 || next >= integer(skill, "ml", int64_t(list(skill, "lv").size()))) {
        return std::nullopt;
    }
    const Value& row = at(list(skill, "le"), size_t(next));
    const Value& needs = at(tables().record("data/skillreq.json"), key_of(id));
    const Value& need = at(list(needs, "l"), size_t(next));
    // Without "r" no other skill is needed. Otherwise that skill must have reached the level in
    // column 0, and an unknown one counts as -1.
    bool has_before = !at(needs, "r").is_array() || level_of(known, at(needs, "r")) >= as_integer(at(need, size_t(0)));
    if (as_integer(at(row, size_t(0))) > hero.level() || !has_before || !has_stats(hero, needs, need)) {
        return std::nullopt;
    }
    return as_integer(at(row, 1), 1);
}

// Checks nothing, so price has to be asked first. The level is worked out before a new entry is
// added.
void raise(List& known, const Value& id) {
    int64_t level = level_of(known, id) + 1;
    auto old = std::ranges::find_if(known, [&](const Value& skill) { return key_of(skill) == key_of(id); });
    Value& skill = old == known.end() ? known.emplace_back(nullptr) : *old;
    skill = {at(id, size_t(0)), at(id, 1), level};
}

void learn_skills(Hero& hero, const Value& command) {
    constexpr int DONE = 0, REFUSED = 1;
    constexpr size_t MOST = 200;
    List& known = list_in(hero.character, "skills");
    int64_t points = integer(hero.character, "skillPoint");
    const List& wishes = list(command, "list");
    // Wishes are taken in order, and each sees what those before it changed. A skill named twice
    // can rise by two levels, and one that is refused doesn't stop the rest. Wishes beyond 200 get
    // no answer.
    for (size_t i = 0; i < std::min(wishes.size(), MOST); ++i) {
        Value id{as_integer(at(wishes[i], size_t(0)), -1), as_integer(at(wishes[i], 1), -1)};
        std::optional<int64_t> cost = price(hero, known, id);
        bool learns = cost && *cost <= points;
        if (learns) {
            points -= *cost;
            raise(known, id);
        }
        // Sent for a refusal too, with the level as it stands: -1 when he still doesn't know the
        // skill.
        hero.say({{"t", "skillupFb"}, {"check", learns ? DONE : REFUSED}, {"id", id}, {"lv", level_of(known, id)}});
    }
    hero.character["skillPoint"] = points;
    hero.say({{"t", "skills"}, {"list", known}});
    hero.say({{"t", "skp"}, {"point", points}});
}

void choose_quick_skill(Hero& hero, const Value& command) {
    constexpr int64_t SLOTS = 40;
    int64_t slot = integer(command, "slot", -1);
    Value id{integer(command, "mid", -1), integer(command, "sid", -1)};
    // Checked before the slot is used as an index into the list, which has 40 places.
    if (slot < 0 || slot >= SLOTS) {
        return;
    }
    List& quick = list_in(hero.character, "skillQuick");
    quick.resize(size_t(SLOTS));
    Value& chosen = quick[size_t(slot)];
    // A skill that he hasn't learned empties the slot, and so does a command without an id. The
    // answer shows what the slot then holds.
    chosen = level_of(list(hero.character, "skills"), id) >= 0 ? id : Value(nullptr);
    hero.say({{"t", "skillq"}, {"slot", slot}, {"skill", chosen}});
}

struct Growth {
    explicit Growth(World& world) {
        world.on("statsUp", raise_stats);
        world.on("skillUp", learn_skills);
        world.on("skillq", choose_quick_skill);
    }
};
const WorldPart<Growth> MADE;

}  // namespace
}  // namespace gateway
