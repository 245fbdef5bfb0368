// The bag: what is picked up goes in, what is dropped or destroyed comes out, and all of it can be put in order.
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/drop.h"
#include "gateway/world/pet.h"
#include "gateway/world/surprise.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <set>

namespace gateway {
namespace {

void pick_up(Hero& hero, const Value& command) {
    constexpr int NOT_THERE = 0, TOO_FAR = 4, BAG_FULL = 2;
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
    } else if (is_surprise(at(drop->item, "id"))) {
        open_surprise(hero, at(drop->item, "id"));
    } else if (Bag(hero).put_in(drop->item)) {
        hero.say({{"t", "pickItem"}, {"id", at(drop->item, "id")}});
        hero.picked_up(at(drop->item, "id"));
    } else {
        return refuse(BAG_FULL);
    }
    drop->vanish();
}

// ---- away with it

bool may_be_thrown(const Value& item) {
    return std::ranges::none_of(tables().list("data/nothrow.json"), [&](const Value& key) {
        return as_text(key) == key_of(at(item, "id")) || as_text(key) == key_of(at(item, "dis"));
    });
}

void drop(Hero& hero, const Value& command) {
    constexpr float ARM = 40;
    Bag bag(hero);
    Cell cell = cell_in(command);
    const Record* item = bag.at(cell);
    if (!item || !hero.alive() || !same(at(*item, "id"), at(command, "id")) || !may_be_thrown(*item)) {
        return;
    }
    Vec3 place = place_in(at(command, "pos"));
    if (ground_distance(place, hero.place) > ARM) {
        place = hero.place;
    }
    if (Value id = at(*item, "id"); is_surprise(id)) {
        bag.take(cell);
        return open_surprise(hero, id);
    }
    hero.area->add<Drop>(hero.area->ground().nearest(place), bag.take_out(cell));
}

void destroy(Hero& hero, const Value& command) {
    constexpr int FAILED = 0, DONE = 1;
    bool is_there = !Bag(hero).take_out(cell_in(command)).empty();
    hero.say({{"t", "garbageFb"}, {"fb", is_there ? DONE : FAILED}});
}

void open_bin(Hero& hero, const Value& command) {
    constexpr int FAILED = 0, DONE = 1;
    constexpr int64_t CARD = 50;
    const Record* card = Bag(hero).at(cell_in(command));
    bool is_card = is_of(card, CARD);
    hero.say({{"t", "garbageOpenFb"}, {"fb", is_card ? DONE : FAILED}});
}

// ---- order

int64_t index_of(Cell cell) { return cell.x + cell.y * Shelf::COLUMNS; }
Cell cell_at(int64_t index) { return {index % Shelf::COLUMNS, index / Shelf::COLUMNS}; }

void move_to(Record& item, Cell cell) {
    item["x"] = cell.x;
    item["y"] = cell.y;
}

// The bag with all moves made at once; none when one of them can't be.
std::optional<List> moved(Bag& bag, const List& moves) {
    std::map<int64_t, int64_t> ways;
    for (const Value& move : moves) {
        int64_t from = as_integer(at(move, size_t(0)), -1), to = as_integer(at(move, 1), -1);
        if (to < 0 || to >= bag.lines() * Shelf::COLUMNS || !bag.at(cell_at(from)) || !ways.emplace(from, to).second) {
            return std::nullopt;
        }
    }
    List all = bag.items();
    std::set<int64_t> taken;
    for (Value& item : all) {
        int64_t place = index_of(cell_in(item));
        auto way = ways.find(place);
        int64_t goal = way == ways.end() ? place : way->second;
        if (!taken.insert(goal).second) {
            return std::nullopt;
        }
        move_to(item.as_object(), cell_at(goal));
    }
    std::ranges::sort(all, {}, [](const Value& item) { return index_of(cell_in(item)); });
    return all;
}

// Fills piles from the first one on, and closes the gaps. Clients do the same by themselves.
void pile_up(List& sorted) {
    auto pile = [](const Value& item) { return kind_of(at(item, "id")).pile; };
    auto can_grow = [&](const Value& item) { return pile(item) > 1 && integer(item, "n", 1) <= pile(item); };
    std::map<std::string, int64_t> totals;
    for (const Value& item : sorted) {
        totals[key_of(at(item, "id"))] += can_grow(item) ? integer(item, "n", 1) : 0;
    }
    List piled;
    for (Value& item : sorted) {
        if (can_grow(item)) {
            int64_t& left = totals[key_of(at(item, "id"))];
            int64_t here = std::min(left, pile(item));
            left -= here;
            item.as_object()["n"] = here;
            if (here == 0) {
                continue;
            }
        }
        move_to(item.as_object(), cell_at(int64_t(piled.size())));
        piled.push_back(std::move(item));
    }
    sorted = std::move(piled);
}

void sort(Hero& hero, const Value& command) {
    Bag bag(hero);
    std::optional<List> sorted = moved(bag, list(command, "moves"));
    if (!sorted) {
        return hero.say({{"t", "invSortFail"}});
    }
    bool piles = truth(command, "pile");
    if (piles) {
        pile_up(*sorted);
    }
    bag.items() = std::move(*sorted);
    hero.say({{"t", "invSortEnd"}, {"pile", piles}});
}

// ---- potion slots

void set_potion_slot(Hero& hero, const Value& command, const Value& item) {
    constexpr int64_t SLOTS = 6;
    int64_t slot = integer(command, "slot", -1);
    if (slot < 0 || slot >= SLOTS) {
        return;
    }
    List& slots = list_in(hero.character, "actionQuick");
    slots.resize(size_t(SLOTS));
    slots[size_t(slot)] = item.is_array() ? Value{{"act", 0}, {"item", item}} : Value(nullptr);
    hero.say({{"t", "aqFb"}, {"slot", slot}, {"act", 0}, {"item", item}});
}

void choose_quick_item(Hero& hero, const Value& command) {
    if (const Record* item = Bag(hero).at(cell_in(command))) {
        set_potion_slot(hero, command, at(*item, "id"));
    }
}

struct Belongings {
    explicit Belongings(World& world) {
        world.on("pickup", pick_up);
        world.on("invDrop", drop);
        world.on("garbage", destroy);
        world.on("garbageOpen", open_bin);
        world.on("invSort", sort);
        world.on("x42/split",
                 [](Hero& hero, const Value& command) { Bag(hero).split(cell_in(command), integer(command, "n")); });
        world.on("aqSet", choose_quick_item);
        world.on("aqReset", [](Hero& hero, const Value& command) { set_potion_slot(hero, command, nullptr); });
    }
};
const WorldPart<Belongings> MADE;

}  // namespace
}  // namespace gateway
