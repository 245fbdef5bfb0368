#include "gateway/world/lockers.h"

#include "gateway/characters.h"
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

#include <optional>

namespace gateway {

List& Locker::items() { return list_in(record_in(_hero.kept(), "lockers"), std::to_string(_number)); }

void Locker::tell_item(const Record& item, bool) { _hero.say({{"t", "storageItem"}, {"ch", _number}, {"item", item}}); }

void Locker::tell_count(Cell cell, int64_t n) {
    _hero.say({{"t", "storageNum"}, {"ch", _number}, {"x", cell.x}, {"y", cell.y}, {"n", n}});
}

void Locker::tell_empty(Cell cell) { _hero.say({{"t", "storageDel"}, {"ch", _number}, {"x", cell.x}, {"y", cell.y}}); }

namespace {

constexpr int64_t BY_CARD = -1;  // in the place of the keeper's number
constexpr std::string_view CARD_IS_OPEN = "lockerCard", MONEY = "lockerMoney";

int64_t money_in(Hero& hero) { return integer(hero.kept(), MONEY); }

// None without a keeper near by, or a card that was used.
std::optional<Locker> locker(Hero& hero, const Value& command) {
    int64_t number = integer(command, "ch", 0), keeper = integer(command, "npc");
    bool is_open = keeper == BY_CARD ? truth(hero.kept(), CARD_IS_OPEN) : villager_near(hero, keeper) != nullptr;
    return is_open && number >= 0 && number < Locker::COUNT ? std::optional<Locker>(std::in_place, hero, number)
                                                            : std::nullopt;
}

void open(Hero& hero, const Value& command) {
    std::optional<Locker> opened = locker(hero, command);
    if (!opened) {
        return;
    }
    int64_t number = integer(command, "ch");
    hero.say({{"t", "storage"}, {"money", money_in(hero)}, {"ch", number}});
    for (const Value& item : opened->items()) {
        hero.say({{"t", "storageItem"}, {"ch", number}, {"item", item}});
    }
}

void move(Hero& hero, const Value& command) {
    std::optional<Locker> opened = locker(hero, command);
    if (!opened) {
        return;
    }
    Bag bag(hero);
    bool goes_in = truth(command, "toStorage");
    Shelf& from = goes_in ? static_cast<Shelf&>(bag) : *opened;
    Shelf& to = goes_in ? static_cast<Shelf&>(*opened) : bag;
    Cell source = cell_in(command, "hx", "hy"), goal = cell_in(command);
    const Record* item = from.at(source);
    if (!item || !to.is_free(goal)) {
        return;
    }
    to.put_at(goal, from.take_out(source));
}

void move_money(Hero& hero, const Value& command) {
    int64_t amount = integer(command, "amount"), kept = money_in(hero);
    bool goes_in = truth(command, "save");
    Bag bag(hero);
    if (!locker(hero, command) || amount <= 0 || amount > (goes_in ? bag.money() : kept)) {
        return;
    }
    hero.kept()[MONEY] = kept + (goes_in ? amount : -amount);
    hero.say({{"t", "storageMoney"}, {"money", money_in(hero)}});
    bag.earn(goes_in ? -amount : amount);
}

void use_card(Hero& hero, const Value& command) {
    constexpr int64_t CARD = 19;
    constexpr int DONE = 1, NO_CARD = 2;
    Bag bag(hero);
    const Record* item = bag.at(cell_in(command));
    bool is_card = is_of(item, CARD);
    if (is_card) {
        bag.take(cell_in(command));
        hero.kept()[CARD_IS_OPEN] = true;
    }
    hero.say({{"t", "storageCardFb"}, {"fb", is_card ? DONE : NO_CARD}});
}

struct Lockers {
    explicit Lockers(World& world) {
        world.on("storageOpen", open);
        world.on("storageMove", move);
        world.on("storageMoney", move_money);
        world.on("invUse/storagecard", use_card);
        world.on("storageCardClose", [](Hero& hero, const Value&) { hero.kept()[CARD_IS_OPEN] = false; });
        world.landed.connect([](Hero& hero) { hero.kept()[CARD_IS_OPEN] = false; });
        world.on("x42/lockerSplit", [](Hero& hero, const Value& command) {
            if (std::optional<Locker> opened = locker(hero, command)) {
                opened->split(cell_in(command), integer(command, "n"));
            }
        });
    }
};
const WorldPart<Lockers> MADE;

}  // namespace
}  // namespace gateway
