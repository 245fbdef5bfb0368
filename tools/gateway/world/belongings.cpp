// The bag: what is picked up goes in, what is drunk comes out.
#include "gateway/world/bag.h"
#include "gateway/world/drop.h"
#include "gateway/world/pet.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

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
    } else if (Bag(hero).put_in(piece(drop->id, drop->amount))) {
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
    Bag bag(hero);
    Cell cell = cell_in(command);
    const Record* item = bag.at(cell);
    if (!item || !hero.alive()) {
        return;
    }
    auto known = std::ranges::find(DRINKS, key_of(at(*item, "id")), &Drink::item);
    if (known != DRINKS.end()) {
        bag.take(cell);
        hero.heal(known->hp, known->mp, known->sp);
    }
}

}  // namespace

void add_belongings(World& world) {
    world.on("pickup", pick_up);
    world.on("drug", drink);
}

}  // namespace gateway
