// Ears, leaves, tails and bells come after the body by themselves, as if they hung on springs.
//
//     auto lively = with_sway(rig, options, {{"tail"}, {"ear_L", 4, 0.3f}}, [](Pose& pose, float t) { ... });
//     model.add(animate(rig, options, lively));
#pragma once

#include "assets/kit/motion.h"

namespace beasts {

using namespace assets;

struct Sway {
    std::string bone;
    float swings = 3;    // a second, if nothing held it back
    float calm = 0.35f;  // 1 comes back without swinging over
};

using Motion = std::function<void(Pose& pose, float t)>;

// Later bones swing on earlier ones. In loops the end meets the beginning.
Motion with_sway(const Rig& rig, const ClipOptions& options, const std::vector<Sway>& sways, const Motion& motion);

}  // namespace beasts
