// A player who plays by herself and sells from a stall all day. What was sold is there again after a while.
#pragma once

#include "gateway/world/fellow.h"

namespace gateway {

class StallKeeper : public Fellow {
public:
    using Fellow::Fellow;

    void tick(double seconds) override;

private:
    void hear(const Value& event) override;
    void open();

    double _until_open = 2;  // seconds
};

}  // namespace gateway
