// What a tap into the world means: talk, attack, pick up or walk there.
//
//     picking.tap(finger.position);                            // in pixels of the view
//
// Villagers come first, by a box around each. Then a finger is thick: of all others the one counts that stands nearest
// to it on the screen.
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
    // By the sign of his stall.
    Actor* seller_at(Vec2 pixel) const;
    Actor* villager_at(Vec2 pixel) const;
    Actor* actor_near(Vec2 pixel) const;
    Actor* nearest_to(Vec2 pixel, bool must_be_foe) const;
    // Or the sign above its head.
    bool is_own_stall(Vec2 pixel) const;
    // How badly the tap missed an actor; none when it meant somebody or something else.
    std::optional<float> miss(const Actor& actor, Vec2 pixel) const;
    // How many pixels beside the sign of a stall that is.
    float miss_sign(const Actor& seller, Vec2 pixel) const;
    // How many pixels beside somebody still mean him.
    float slack() const;
    void meet(Actor& actor);
    void walk_to(Vec2 pixel);

    WorldBase& _base;
    Rooms _rooms;
};

}  // namespace velkor
