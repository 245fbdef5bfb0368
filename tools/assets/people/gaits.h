// Standing, walking and running: all but the arms, which may have something else to do.
//
//     Gait gait = running(they, t);
//     they.arm(Side::LEFT, gait.left);                            // swings along
//     they.hold(Side::RIGHT, {.at = ..., .ahead = ...});          // carries something
#pragma once

#include "assets/people/actor.h"

namespace assets {

constexpr float WALK_SPEED = 14, WALK_TIME = 0.76f;
constexpr float RUN_SPEED = 40, RUN_TIME = 0.5f;

struct Gait {
    Actor::Arm left, right;
};

// Shifts the weight from one leg to the other, breathes, looks around, blinks.
Gait standing(Actor& they, float t);
Gait walking(Actor& they, float t);
Gait running(Actor& they, float t);

}  // namespace assets
