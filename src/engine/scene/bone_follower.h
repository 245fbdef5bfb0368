// Stands where a bone stands: a seat, a lantern in a hand. It hangs directly below the skeleton.
//
//     BoneFollower& seat = skeleton.add<BoneFollower>("seat");
//     Placement rider = seat.seen_from(actor);
//
// While the skeleton has no bone of this name, it stands where the skeleton does.
#pragma once

#include "engine/scene/node3d.h"

#include <string>

namespace engine {

class BoneFollower : public Node3D {
public:
    explicit BoneFollower(std::string bone) : _bone(std::move(bone)) { set_following(); }

    const std::string& bone() const { return _bone; }

    Own<Node> copy_self() const override;

protected:
    const Placement& followed_placement() const override;

private:
    std::string _bone;
    mutable Placement _pose;
};

}  // namespace engine
