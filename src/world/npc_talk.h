// Walks up to a villager and asks to talk.
//
//     talk.talk_npc(*merchant);
#pragma once

#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {

class NpcTalk {
public:
    NpcTalk(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors);

    void talk_npc(Actor& npc);

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] Movement& _movement;
    [[maybe_unused]] Targeting& _targeting;
    [[maybe_unused]] const Actors& _actors;
};

}  // namespace velkor
