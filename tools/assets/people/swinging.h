// Lets hair, skirts, capes and ribbons swing by themselves while a figure moves.
#pragma once

#include "assets/kit/motion.h"
#include "assets/people/body.h"

#include <vector>

namespace assets {

struct Swing {
    float length = 1;  // of all poses together, in seconds
    bool loops = false;
    float speed = 0;  // how fast the figure runs forward; the air stands
};

// Poses with the bones of moving_rig, evenly over time.
void swing(std::vector<Pose>& poses, const Body& body, const Swing& options);

}  // namespace assets
