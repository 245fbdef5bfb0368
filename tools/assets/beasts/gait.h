// Feet on the ground, on two legs or six.
//
//     const std::vector<Foot> PAWS{{"paw_L", {0, 0, -1}}, {"paw_R", {0, 0, -1}, 0.5f}};
//     walk_on(pose, PAWS, {.length = 7, .ground = 0.6f}, t);
//     stand_on(pose, PAWS);
#pragma once

#include "assets/kit/motion.h"

namespace beasts {

using namespace assets;

struct Foot {
    std::string bone;  // at the end of a leg of two bones; or by itself, with a `bend` of {0, 0, 0}
    Vec3 bend;         // whereto the knee points
    float late = 0;    // by a share of the cycle
};

// From where the feet stand at rest, on whatever `root` does.
void walk_on(Pose& pose, const std::vector<Foot>& feet, const Stride& stride, float t);
void stand_on(Pose& pose, const std::vector<Foot>& feet);
// One foot, this far from where it stands, toes down by so many degrees.
void set_foot(Pose& pose, const Foot& foot, Vec3 away, float pitch = 0);

// Hopping on the spot: at 0 the feet meet the ground and go back with it, until they leave it.
struct Hop {
    float speed = 8;      // units a second
    float height = 2;     // of the jump
    float ground = 0.5f;  // share of the cycle on the ground
};
// Where the hopper is.
Vec3 hop(const Hop& hop, const ClipOptions& clip, float t);

// Height of a jump that begins and ends at these times, as things fly: 1 at its top.
float flight(float t, float from, float to);

}  // namespace beasts
