// What villagers do for those who ask, by the service's number in data/npctalk.json, which also says who offers what
// and in which words. Each file adds its own service, and touches no list:
//
//     const VillagerService BUS{6, [](GameHost& game, const Asked& asked) { game.part<BusWindow>().bus_open(asked); }};
//     const VillagerService FOUND_CLUB{7, [](GameHost& game, Asked asked) -> Task<> {
//                                          game.winl.close();
//                                          co_await ...
//                                      }};
//
// A window that it opens takes the conversation's place. Else that stays open, unless the service closes it.
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "engine/base/value.h"
#include "items/id.h"
#include "play/villagers/villager.h"
#include "windows/game_deed.h"

#include <string>

namespace velkor {

// Which answer the player chose, and whose.
struct Asked {
    Villager villager;
    std::string set;         // his conversations: the name of their record in the table
    int64_t dialogue = 1;    // the one that shows, ...
    int64_t case_index = 0;  // ... and in which of its versions
    Value answer;            // the answer's record, with what belongs to the service
    int64_t talk = 0;        // by which the server knows the answer
};

class VillagerService : public Listed<VillagerService> {
public:
    using Deed = GameDeed<Asked>;
    VillagerService(int64_t n, Deed d) : number(n), deed(std::move(d)) {}

    const int64_t number;
    const Deed deed;

    // Null when nobody knows what to do.
    static const VillagerService* find(int64_t number);
};

}  // namespace velkor
