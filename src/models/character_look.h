// How a player's character looks: all that its model is made of. Equal looks give equal models.
//
//     Look look = Look::from(own_character.me);
//     if (look != shown) ...
#pragma once

#include "items/worn.h"

#include <array>

namespace velkor {

struct Look {
    uint32_t cls = 0;  // the bit of its class; 0 is nobody
    Worn puton;        // as it shows: a costume in place of what it hides
    int hair = 0;
    int face = 0;
    int hc = 0;  // colour of the hair, 5 bits each for red, green and blue; 0 is that of the hair's own picture
    std::array<int, SLOT_COUNT> grade{};  // how often each piece was upgraded

    // From a record of the service: the own character, one of the account's, or another player.
    static Look from(const Value& character);
    static Look from(const Record& character);

    bool operator==(const Look&) const = default;
};

}  // namespace velkor
