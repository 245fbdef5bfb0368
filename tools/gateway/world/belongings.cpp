// The bag: what is picked up goes in, what is drunk comes out.
#include "engine/files/tables.h"
#include "gateway/world/drop.h"
#include "gateway/world/pet.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

constexpr int64_t COLUMNS = 6, LINES = 7;
constexpr size_t PILE = 8;  // column of data/items.json: how many lie in one cell

List& bag_of(Hero& hero) { return hero.character["bag"].as_array(); }

bool lies_at(const Value& item, int64_t x, int64_t y) { return integer(item, "x") == x && integer(item, "y") == y; }

std::optional<std::pair<int64_t, int64_t>> free_cell(const List& bag) {
    for (int64_t cell = 0; cell < COLUMNS * LINES; ++cell) {
        int64_t x = cell % COLUMNS, y = cell / COLUMNS;
        if (std::ranges::none_of(bag, [=](const Value& item) { return lies_at(item, x, y); })) {
            return std::pair{x, y};
        }
    }
    return std::nullopt;
}

// False when the bag is full.
bool put_in(Hero& hero, const Value& id, int64_t count) {
    List& bag = bag_of(hero);
    int64_t pile = as_integer(at(at(tables().record("data/items.json"), key_of(id)), PILE), 1);
    auto same_kind = std::ranges::find_if(
        bag, [&](const Value& item) { return same(at(item, "id"), id) && integer(item, "n", 1) + count <= pile; });
    if (same_kind != bag.end()) {
        same_kind->as_object()["n"] = integer(*same_kind, "n", 1) + count;
        hero.say({{"t", "invadd"}, {"item", *same_kind}, {"isNew", true}});
        return true;
    }
    auto cell = free_cell(bag);
    if (!cell) {
        return false;
    }
    bag.push_back({{"x", cell->first}, {"y", cell->second}, {"id", id}, {"n", count}});
    hero.say({{"t", "invadd"}, {"item", bag.back()}, {"isNew", true}});
    return true;
}

void take_one(Hero& hero, Value& item) {
    int64_t x = integer(item, "x"), y = integer(item, "y"), left = integer(item, "n", 1) - 1;
    if (left > 0) {
        item.as_object()["n"] = left;
        hero.say({{"t", "invnum"}, {"x", x}, {"y", y}, {"n", left}});
    } else {
        List& bag = bag_of(hero);
        bag.erase(std::ranges::find_if(bag, [=](const Value& other) { return lies_at(other, x, y); }));
        hero.say({{"t", "invdel"}, {"x", x}, {"y", y}});
    }
}

// ---- commands

void pick_up(Hero& hero, const Value& command) {
    constexpr int NOT_THERE = 0, TOO_FAR = 1, BAG_FULL = 2;
    constexpr float ARM = 40;
    auto refuse = [&](int why) { hero.say({{"t", "takeFb"}, {"fb", why}}); };
    auto* drop = hero.area->find<Drop>(integer(command, "crow"), integer(command, "id"));
    if (!drop || !hero.alive()) {
        return refuse(NOT_THERE);
    }
    Pet* pet = truth(command, "pet") ? pet_of(hero) : nullptr;
    if (ground_distance((pet ? pet->place : hero.place), drop->place) > ARM) {
        return refuse(TOO_FAR);
    }
    if (drop->kind == Thing::MONEY) {
        int64_t money = integer(hero.character, "money") + drop->amount;
        hero.character["money"] = money;
        hero.say({{"t", "pickMoney"}, {"money", money}, {"got", drop->amount}});
    } else if (put_in(hero, drop->id, drop->amount)) {
        hero.say({{"t", "pickItem"}, {"id", drop->id}});
    } else {
        return refuse(BAG_FULL);
    }
    drop->vanish();
}

struct Drink {
    std::string_view item;
    int64_t hp, mp, sp;
};
constexpr std::array<Drink, 6> DRINKS{{{"1,18", 90, 0, 0},
                                       {"1,19", 320, 0, 0},
                                       {"1,20", 0, 60, 0},
                                       {"1,21", 0, 200, 0},
                                       {"1,22", 0, 0, 60},
                                       {"1,30", 180, 40, 40}}};

void drink(Hero& hero, const Value& command) {
    List& bag = bag_of(hero);
    auto item = std::ranges::find_if(
        bag, [&](const Value& other) { return lies_at(other, integer(command, "x"), integer(command, "y")); });
    if (item == bag.end() || !hero.alive()) {
        return;
    }
    auto known = std::ranges::find(DRINKS, key_of(at(*item, "id")), &Drink::item);
    if (known != DRINKS.end()) {
        take_one(hero, *item);
        hero.heal(known->hp, known->mp, known->sp);
    }
}

}  // namespace

void add_belongings(World& world) {
    world.on("pickup", pick_up);
    world.on("drug", drink);
}

}  // namespace gateway
