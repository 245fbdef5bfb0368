// Has the last word on the poses of a skeleton. It hangs below the skeleton and runs after all players, before meshes
// follow and before anyone reads a pose; at least once in every frame, also when nothing was animated.
//
//     class Holster : public SkeletonModifier {
//         void modify(Skeleton& skeleton) override {
//             skeleton.set_local_pose(_weapon, skeleton.pose(_parent).inverse() * skeleton.pose(_hook));
//         }
//     };
//
// It may run several times in a frame, whenever bones moved and somebody looks, so it must not count frames.
#pragma once

#include "engine/scene/skeleton.h"

namespace engine {

class SkeletonModifier : public Node {
protected:
    friend class Skeleton;
    // Poses that are read here hold what was written so far.
    virtual void modify(Skeleton& skeleton) = 0;
};

}  // namespace engine
