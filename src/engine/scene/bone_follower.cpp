#include "engine/scene/bone_follower.h"

#include "engine/scene/skeleton.h"

namespace engine {

const Placement& BoneFollower::followed_placement() const {
    auto* skeleton = dynamic_cast<Skeleton*>(parent());
    _pose = skeleton ? skeleton->pose(skeleton->find_bone(_bone)) : Placement();
    return _pose;
}

Own<Node> BoneFollower::copy_self() const { return make<BoneFollower>(_bone); }

}  // namespace engine
