// All that is for sale in stalls, for those who look for it from afar.
#pragma once

#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <vector>

namespace gateway {

class Market {
public:
    virtual ~Market() = default;

    struct Offer {
        const Hero* seller;
        Cell slot;  // in his stall
        Record item;
        int64_t price, left;
    };
    virtual std::vector<Offer> offers() const = 0;
    enum Sale { FAILED, DONE, WRONG_NUMBER, NO_MONEY, SOLD, BAG_FULL, CLOSED };
    virtual Sale sell(int64_t seller, Cell slot, Hero& to, int64_t n) = 0;
};

Market& market(World& world);

}  // namespace gateway
