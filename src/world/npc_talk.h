// Walks up to a villager and asks to talk, unless the player goes elsewhere meanwhile.
//
//     talk.talk_npc(*merchant);
#pragma once

#include "world/movement.h"
#include "world/targeting.h"

namespace velkor {

class NpcTalk {
public:
    NpcTalk(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors)
        : _base(base), _movement(movement), _targeting(targeting), _actors(actors) {
        movement.steered.connect(base.life, [this] { _talk_to = nullptr; });
    }

    void talk_npc(Actor& npc);

private:
    bool near_enough(const Actor& npc) const;
    Task<> ask_on_arrival(Ref<Actor> npc);
    void ask(Actor& npc);

    WorldBase& _base;
    Movement& _movement;
    Targeting& _targeting;
    const Actors& _actors;
    Ref<Actor> _talk_to;  // on the way to it
};

}  // namespace velkor
