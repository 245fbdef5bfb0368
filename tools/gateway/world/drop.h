// Something on the ground, for whoever picks it up.
#pragma once

#include "gateway/world/thing.h"

namespace gateway {

class Drop : public Thing {
public:
    Drop(Vec3 where, const Value& item, int64_t count) : Thing(ITEM, new_number(), where), id(item), amount(count) {}
    Drop(Vec3 where, int64_t money) : Thing(MONEY, new_number(), where), amount(money) {}

    std::vector<Value> look() const override {
        Record drop{{"t", "drop"}, {"gid", number}, {"kind", kind == MONEY ? "money" : "item"}, {"pos", triple(place)}};
        if (kind == MONEY) {
            drop["amount"] = amount;
        } else {
            drop["id"] = id;
            drop["n"] = amount;
        }
        return {std::move(drop)};
    }
    void tick(double seconds) override {
        constexpr double LONGEST = 90;
        _age += seconds;
        gone = gone || _age > LONGEST;
    }

    const Value id;  // of the item
    const int64_t amount;

private:
    double _age = 0;
};

}  // namespace gateway
