// Something on the ground, for whoever picks it up.
#pragma once

#include "gateway/world/shelf.h"
#include "gateway/world/thing.h"

namespace gateway {

class Drop : public Thing {
public:
    Drop(Vec3 where, Record what) : Thing(ITEM, new_number(), where), item(std::move(what)) {}
    Drop(Vec3 where, int64_t money) : Thing(MONEY, new_number(), where), amount(money) {}

    std::vector<Value> look() const override {
        Record drop{{"t", "drop"}, {"gid", number}, {"kind", kind == MONEY ? "money" : "item"}, {"pos", triple(place)}};
        if (kind == MONEY) {
            drop["amount"] = amount;
        } else {
            drop["id"] = at(item, "id");
            drop["n"] = integer(item, "n", 1);
        }
        return {std::move(drop)};
    }
    void tick(double seconds) override {
        constexpr double LONGEST = 90;
        _age += seconds;
        gone = gone || _age > LONGEST;
    }

    const Record item;  // as it lies in a bag
    const int64_t amount = 0;

private:
    double _age = 0;
};

}  // namespace gateway
