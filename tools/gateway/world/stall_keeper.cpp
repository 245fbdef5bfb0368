#include "gateway/world/stall_keeper.h"

#include "gateway/world/bag.h"

#include <array>
#include <limits>

namespace gateway {
namespace {

struct Good {
    int64_t mid, sid, count, price;
};
constexpr std::array<Good, 10> GOODS{{{1, 19, 20, 45},
                                      {1, 30, 5, 30},
                                      {300, 1, 6, 9},
                                      {142, 118, 3, 60},
                                      {30, 3, 1, 900},
                                      {51, 5, 1, 4500},
                                      {0, 4, 1, 800},
                                      {6, 1, 12, 150},
                                      {200, 54, 4, 220},
                                      {300, 2, 30, 6}}};

}  // namespace

void StallKeeper::tick(double seconds) {
    _until_open -= seconds;
    if (_until_open <= 0) {
        _until_open = std::numeric_limits<double>::infinity();
        open();
    }
}

void StallKeeper::hear(const Value& event) {
    constexpr double TO_RESTOCK = 60;
    if (text(event, "t") == "pmUpd" && truth(event, "sold")) {
        _until_open = TO_RESTOCK;
    }
}

void StallKeeper::open() {
    act({{"c", "pmClose"}});
    act({{"c", "pmTitle"}, {"text", "ของดีใบเตย ถูกกว่าตลาด"}});
    Bag bag(hero());
    bag.items().clear();
    for (const Good& good : GOODS) {
        Cell cell = bag.free_cell().value_or(Cell());
        bag.put_at(cell, piece({good.mid, good.sid}, good.count));
        act({{"c", "pmReg"}, {"x", cell.x}, {"y", cell.y}, {"price", good.price}, {"num", good.count}});
    }
    act({{"c", "pmOpen"}});
}

}  // namespace gateway
