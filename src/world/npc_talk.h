// Walks up to a villager and asks to talk, unless the player goes elsewhere meanwhile.
//
//     talk.talk_npc(*merchant);
#pragma once

#include "world/errands.h"

namespace velkor {

class NpcTalk {
public:
    NpcTalk(WorldBase& base, Errands& errands, const Actors& actors)
        : _base(base), _errands(errands), _actors(actors) {}

    void talk_npc(Actor& npc);
    // Opens at once, without a word with the server.
    static bool has_window(const Actor& npc);

private:
    void ask(Actor& npc);

    WorldBase& _base;
    Errands& _errands;
    const Actors& _actors;
};

}  // namespace velkor
