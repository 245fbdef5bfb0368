// The item bank, where things wait that came from outside of the game. An entry is {"id", "n", "key", "cell"}, in which
// the cell is the one where clients put it.
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

List& entries(Hero& hero) { return list_in(hero.kept(), "itemBank"); }

void pay_in(Hero& hero, const Record& thing) {
    int64_t key = integer(hero.kept(), "bankKeys") + 1;
    hero.kept()["bankKeys"] = key;
    Record entry = thing;
    entry["key"] = key;
    entries(hero).push_back(std::move(entry));
}

// More than one page of it, for everybody who comes for the first time.
void welcome(Hero& hero) {
    constexpr int POTIONS = 28;
    if (hero.kept().contains("itemBank")) {
        return;
    }
    for (const Record& gift :
         {piece({8, 1}), piece({6, 1}, 20), piece({183, 1}), piece({143, 1}), piece({200, 44}, 10)}) {
        pay_in(hero, gift);
    }
    for (int i = 0; i < POTIONS; ++i) {
        pay_in(hero, piece({1, 18 + i % 5}, 3));
    }
}

void show(Hero& hero, const Value&) {
    int64_t cell = 0;
    for (Value& entry : entries(hero)) {
        entry.as_object()["cell"] = cell++;
        hero.say({{"t", "bankItem"}, {"fb", 1}, {"id", at(entry, "id")}, {"key", at(entry, "key")}});
    }
}

void take(Hero& hero, const Value& command) {
    constexpr int DONE = 1, NOT_THERE = 2, BAG_FULL = 3;
    List& all = entries(hero);
    auto entry = std::ranges::find_if(all, [&](const Value& one) { return same(at(one, "key"), at(command, "key")); });
    Record thing = entry == all.end() ? Record() : piece(at(*entry, "id"), integer(*entry, "n", 1));
    int answer = thing.empty() ? NOT_THERE : Bag(hero).put_in(thing) ? DONE : BAG_FULL;
    hero.say({{"t", "bankGetFb"}, {"fb", answer}, {"id", at(thing, "id")}});
    if (answer == DONE) {
        int64_t cell = integer(*entry, "cell");
        all.erase(entry);
        hero.say({{"t", "bankDel"}, {"pos", {cell % Shelf::COLUMNS, cell / Shelf::COLUMNS}}});
    }
}

struct ItemBank {
    explicit ItemBank(World& world) {
        world.on("itemBank", show);
        world.on("itemBankGet", take);
        world.landed.connect(welcome);
    }
};
const WorldPart<ItemBank> MADE;

}  // namespace
}  // namespace gateway
