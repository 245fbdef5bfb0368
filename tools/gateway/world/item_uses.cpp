// What using something from the bag does.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/travel.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>
#include <set>

namespace gateway {
namespace {

// ---- food and drink

struct Drink {
    std::string_view item;
    int64_t hp, mp, sp;
};
constexpr int64_t ALL = 1'000'000;
constexpr std::array<Drink, 8> DRINKS{{{"1,18", 80, 0, 0},
                                       {"1,19", 300, 0, 0},
                                       {"1,20", 0, 40, 0},
                                       {"1,21", 0, 150, 0},
                                       {"1,22", 0, 0, 40},
                                       {"1,23", 150, 0, 0},
                                       {"1,30", 150, 0, 60},
                                       {"1,40", ALL, ALL, ALL}}};

bool drink(Hero& hero, const Value& id) {
    auto known = std::ranges::find(DRINKS, key_of(id), &Drink::item);
    if (known == DRINKS.end()) {
        return false;
    }
    hero.heal(known->hp, known->mp, known->sp);
    return true;
}

// ---- boxes

using Things = std::vector<Record>;

// As players are told who look into it. Of what comes by chance one gets one thing.
Things inside(const Value& box) {
    const Record& tables_of_boxes = tables().record("data/itemextra.json");
    std::string key = key_of(box);
    Things things;
    for (const Value& row : list(record(tables_of_boxes, "box"), key)) {
        things.push_back(piece({at(row, size_t(0)), at(row, 1)}, as_integer(at(row, 2), 1)));
    }
    double luck = random_real() * 100;
    for (const Value& row : list(record(tables_of_boxes, "rbox"), key)) {
        luck -= as_real(at(row, 2));
        if (luck < 0) {
            return {piece({at(row, size_t(0)), at(row, 1)})};
        }
    }
    return things;
}

// The last of a pile leaves its own cell to what was in it.
bool open_box(Hero& hero, const Value& box, Cell cell) {
    Bag bag(hero);
    Things things = inside(box);
    bool is_last = integer(*bag.at(cell), "n", 1) <= 1;
    if (!bag.has_room_for(things, is_last ? 1 : 0)) {
        return false;
    }
    bag.take(cell);
    for (const Record& thing : things) {
        bag.put_in(thing, true);
    }
    return true;
}

// ---- books

bool read_book(Hero& hero, const Value& book) {
    constexpr int DONE = 0, FAILED = 1;
    Value skill = skill_taught_by(book);
    List& known = list_in(hero.character, "skills");
    int64_t tab = as_integer(at(skill, size_t(0)), -1) - first_skills(hero.class_bit());
    bool is_new = std::ranges::none_of(known, [&](const Value& s) { return key_of(s) == key_of(skill); });
    bool learns = skill.is_array() && tab >= 0 && tab < 4 && is_new;
    if (learns) {
        known.push_back({at(skill, size_t(0)), at(skill, 1), 0});
        hero.say({{"t", "skills"}, {"list", known}});
    }
    hero.say({{"t", "invFb"}, {"kind", "skill"}, {"fb", learns ? DONE : FAILED}, {"skill", skill}});
    return learns;
}

// ---- more room in the bag

bool add_line(Hero& hero, const Value&) {
    constexpr int64_t MOST = 42;
    int64_t lines = integer(hero.character, "invLine");
    if (lines >= MOST) {
        return false;
    }
    hero.character["invLine"] = lines + 1;
    hero.say({{"t", "invLine"}, {"line", lines + 1}});
    return true;
}

bool lend_line(Hero& hero, const Value&) {
    constexpr int64_t A_MONTH = 30 * 24 * 3600;
    int64_t until = std::max(integer(hero.kept(), "premium"), int64_t(unix_time())) + A_MONTH;
    hero.kept()["premium"] = until;
    hero.say({{"t", "invPrem"}, {"until", until}});
    return true;
}

bool install_booster(Hero& hero, const Value&) {
    constexpr int USUAL = 1;
    bool has_vehicle = record(hero.character, "puton").contains("13");
    if (has_vehicle) {
        hero.kept()["booster"] = USUAL;
    }
    hero.say({{"t", "boostLearn"}, {"fb", has_vehicle ? 1 : 0}, {"id", USUAL}});
    return has_vehicle;
}

bool add_character(Hero& hero, const Value&) {
    if (hero.player) {
        ++hero.player->account.cards;
    }
    return bool(hero.player);
}

// ---- the command

// Takes the item out of its cell, unless it is of no use: then nobody hears a word about the bag.
using Use = std::function<bool(Hero&, const Value& id, Cell cell)>;

void use(Hero& hero, const Value& command, const std::set<int64_t>& types, const Use& what) {
    Bag bag(hero);
    Cell cell = cell_in(command);
    const Record* found = bag.at(cell);
    Value id = found ? keep(at(*found, "id")) : Value();
    ItemKind kind = kind_of(id);
    if (!found || !hero.alive() || !types.contains(kind.type) || kind.level > hero.level()) {
        return;
    }
    if (what(hero, id, cell)) {
        hero.used(id);
    }
}

// Once a key has opened its lock.
void open_locked_box(Hero& hero, const Value& command) {
    constexpr int NOT_DONE = 0, OPENED = 6, BAG_FULL = 7, LOCKED = 8;
    constexpr int64_t TYPE = 79;
    auto answer = [&hero](int code) { hero.say({{"t", "x44"}, {"k", "lockbox"}, {"fb", code}}); };
    Bag bag(hero);
    const Record* box = bag.at(cell_in(command));
    if (!is_of(box, TYPE) || !hero.alive()) {
        return answer(NOT_DONE);
    }
    if (!truth(*box, "open")) {
        return answer(LOCKED);
    }
    bool opened = false;
    use(hero, command, {TYPE},
        [&opened](Hero& whose, const Value& id, Cell cell) { return opened = open_box(whose, id, cell); });
    answer(opened ? OPENED : BAG_FULL);
}

struct ItemUses {
    explicit ItemUses(World& world) {
        auto on = [&world](const std::string& command, std::set<int64_t> types, Use what) {
            world.on(command, [types = std::move(types), what = std::move(what)](Hero& hero, const Value& m) {
                use(hero, m, types, what);
            });
        };
        auto once = [](std::function<bool(Hero&, const Value& id)> works) {
            return [works = std::move(works)](Hero& hero, const Value& id, Cell cell) {
                return works(hero, id) && Bag(hero).take(cell);
            };
        };
        Use home = once([&world](Hero& hero, const Value&) { return go_home(world, hero); });
        on("drug", {2, 88}, once(drink));
        on("invUse/drug", {2, 88}, once(drink));
        on("invUse/lunchbox", {58}, once(drink));
        on("invUse/skill", {3}, once(read_book));
        on("invUse/recall", {4}, home);
        on("invUse/teleport", {51}, home);
        on("invUse/box", {12}, open_box);
        on("invUse/randombox", {22}, open_box);
        world.on("invUse/lockbox", open_locked_box);
        on("invUse/invenline", {17}, once(add_line));
        on("invUse/premium", {20}, once(lend_line));
        on("invUse/charcard", {16}, once(add_character));
        on("invUse/bikeboost", {63}, once(install_booster));
        on("invUse/expcard", {90}, once([](Hero& hero, const Value&) {
               hero.learn(exp_needed(hero.class_bit(), hero.level()) / 4);
               return true;
           }));
    }
};
const WorldPart<ItemUses> MADE;

}  // namespace
}  // namespace gateway
