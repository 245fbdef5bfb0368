#include "world/npc_talk.h"

namespace velkor {

NpcTalk::NpcTalk(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors)
    : _base(base), _movement(movement), _targeting(targeting), _actors(actors) {}

void NpcTalk::talk_npc(Actor&) {}

}  // namespace velkor
