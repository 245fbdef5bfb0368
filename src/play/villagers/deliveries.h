// Merchants give no receipt: what was bought is in the bag, or it isn't. So that is watched, and told once the goods
// have come. When nothing comes for a while, only that is said: whoever believes in a failure pays twice.
//
//     _deliveries.expect(potion, 10, "ซื้อ น้ำแดง x10");
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "items/id.h"

#include <list>
#include <string>

namespace velkor {

class Deliveries {
public:
    explicit Deliveries(GameHost& game);

    // Right before the command is sent.
    void expect(Id item, int64_t pieces, std::string said);

private:
    struct Order {
        Id item;
        int64_t missing;
        std::string said;
        double until;
    };
    void look();
    Task<> look_later(double seconds_later);

    GameHost& _game;
    std::list<Order> _orders;        // the oldest first
    std::map<Id, int64_t> _counted;  // how many of each kind the bag held last
    Life _life;
};

}  // namespace velkor
