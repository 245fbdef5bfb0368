#include "gateway/world/rebuy.h"

#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

// {"key", "price", "item": as it lay in the bag}, the latest first
List& sold_by(Hero& hero) { return list_in(hero.kept(), "sold"); }

Record told(const Value& sale) {
    const Value& item = at(sale, "item");
    return {{"key", at(sale, "key")},        {"id", at(item, "id")},        {"price", at(sale, "price")},
            {"turn", integer(item, "n", 1)}, {"dmg", integer(item, "dmg")}, {"def", integer(item, "def")}};
}

void show(Hero& hero, const Value&) {
    List all;
    for (const Value& sale : sold_by(hero)) {
        all.push_back(told(sale));
    }
    hero.say({{"t", "x45"}, {"k", "rebuyList"}, {"list", std::move(all)}});
}

void buy_back(Hero& hero, const Value& command) {
    constexpr int DONE = 1, NO_MONEY = 2, BAG_FULL = 3, GONE = 4;
    List& all = sold_by(hero);
    auto sale = std::ranges::find_if(all, [&](const Value& one) { return same(at(one, "key"), at(command, "key")); });
    Bag bag(hero);
    int code = GONE;
    if (sale != all.end()) {
        Record item = at(*sale, "item").as_object();
        int64_t price = integer(*sale, "price");
        code = !bag.has_room_for({&item, 1}) ? BAG_FULL : !bag.pay(price) ? NO_MONEY : DONE;
        if (code == DONE) {
            all.erase(sale);
            bag.put_in(item, true);
        }
    }
    hero.say({{"t", "x45"}, {"k", "rebuyFb"}, {"fb", code}, {"key", at(command, "key")}});
}

struct Rebuy {
    explicit Rebuy(World& world) {
        world.on("x45/rebuyList", show);
        world.on("x45/rebuy", buy_back);
        world.landed.connect([](Hero& hero) {
            if (hero.player && hero.player->is_new) {
                sold_by(hero).clear();
            }
        });
    }
};
const WorldPart<Rebuy> MADE;

}  // namespace

void remember_sale(Hero& hero, const Record& item, int64_t price) {
    constexpr size_t MOST = 20;
    int64_t key = integer(hero.kept(), "saleKeys") + 1;
    hero.kept()["saleKeys"] = key;
    List& all = sold_by(hero);
    all.insert(all.begin(), Record{{"key", key}, {"price", price}, {"item", item}});
    if (all.size() > MOST) {
        all.pop_back();
    }
    hero.say(family_news("x45", "rebuyAdd", told(all.front())));
}

}  // namespace gateway
