// Merchants: what they sell stands in data/crowsale.json, what they pay in data/items.json. The land takes its part.
#include "engine/files/tables.h"
#include "gateway/world/bag.h"
#include "gateway/world/rebuy.h"
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

constexpr int64_t TAX = 5;  // per cent

const Value& row_of(const Villager& merchant, const Value& command) {
    const List& pages = list(tables().record("data/crowsale.json"), key_of(merchant.type));
    const List& rows = list(at(pages, size_t(std::max<int64_t>(0, integer(command, "page", 0)))), "items");
    auto row = std::ranges::find_if(rows, [&](const Value& r) {
        return as_integer(at(r, size_t(0))) == integer(command, "x", -1) &&
               as_integer(at(r, 1)) == integer(command, "y", -1);
    });
    return row == rows.end() ? at(command, "") : *row;
}

// Only what costs its usual price is taxed.
int64_t price_of(const Value& row) {
    constexpr size_t USUAL_PRICE = 6;
    int64_t price = std::max<int64_t>(0, as_integer(at(row, 4)));
    Value id{at(row, 2), at(row, 3)};
    const Value& usual = at(at(tables().record("data/iteminfo2.json"), key_of(id)), USUAL_PRICE);
    return usual.is_number() && as_integer(usual) == price ? price * (100 + TAX) / 100 : price;
}

void buy(Hero& hero, const Value& command) {
    constexpr int64_t MOST = 1000;
    const Villager* merchant = villager_near(hero, integer(command, "id"));
    const Value& row = merchant ? row_of(*merchant, command) : at(command, "");
    Value id{at(row, 2), at(row, 3)};
    ItemKind kind = kind_of(id);
    int64_t times = integer(command, "n", 1);
    bool one_by_one = kind.pile == 1 || bundle(id) > 1;
    if (!row.is_array() || !kind.known || times < 1 || times > (one_by_one ? 1 : MOST)) {
        return;
    }
    Bag bag(hero);
    Record goods = piece(id, times * (kind.pile > 1 ? bundle(id) : 1));
    if (bag.has_room_for({&goods, 1}) && bag.pay(times * price_of(row))) {
        bag.put_in(goods);
    }
}

int64_t value_of(const Record& item) {
    ItemKind kind = kind_of(at(item, "id"));
    int64_t pieces = kind.pile > 1 ? std::max<int64_t>(1, integer(item, "n", 1)) : 1;
    int64_t whole = kind.price * pieces / (kind.pile > 1 ? bundle(at(item, "id")) : 1);
    return int64_t(double(whole) * ((100 - TAX) * 0.01));
}

bool is_wanted(const Record& item) {
    constexpr int64_t MAY_BE_SOLD = 1;
    auto may_be_sold = [](const Value& id) {
        return !id.is_array() || (integer(tables().record("data/itemflag.json"), key_of(id), 1) & MAY_BE_SOLD) != 0;
    };
    return kind_of(at(item, "id")).price > 0 && may_be_sold(at(item, "id")) && may_be_sold(at(item, "dis"));
}

void sell(Hero& hero, const Value& command) {
    Bag bag(hero);
    Cell cell = cell_in(command);
    const Record* item = bag.at(cell);
    if (villager_near(hero, integer(command, "id")) && item && is_wanted(*item)) {
        int64_t value = value_of(*item);
        Record sold = bag.take_out(cell);
        bag.earn(value);
        remember_sale(hero, sold, value);
    }
}

struct Shops {
    explicit Shops(World& world) {
        world.on("buy", buy);
        world.on("sell", sell);
        world.landed.connect([](Hero& hero) { hero.say({{"t", "land"}, {"comm", TAX}, {"guid", 0}, {"gver", 0}}); });
    }
};
const WorldPart<Shops> MADE;

}  // namespace
}  // namespace gateway
