// What a tap into the world means: talk, attack, pick up or walk there.
//
//     picking.tap(finger.position);                            // in pixels of the view
#pragma once

#include "world/combat.h"
#include "world/drops.h"
#include "world/npc_talk.h"

namespace velkor {

class Picking {
public:
    struct Rooms {
        Combat& combat;
        NpcTalk& talk;
        Drops& drops;
        Movement& movement;
        Targeting& targeting;
        const Actors& actors;
        const WorldMap& map;
        const CameraRig& camera;
    };
    Picking(WorldBase& base, Rooms rooms) : _base(base), _rooms(rooms) {}

    void tap(Vec2 pixel);

private:
    [[maybe_unused]] WorldBase& _base;
    [[maybe_unused]] Rooms _rooms;
};

}  // namespace velkor
