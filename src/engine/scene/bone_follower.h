// Stands where a bone stands: a seat, a lantern in a hand. It hangs directly below the skeleton.
//
//     BoneFollower& seat = skeleton.add<BoneFollower>("seat");
//     Placement rider = seat.seen_from(actor);
#pragma once

#include "engine/scene/node3d.h"

#include <string>

namespace engine {

class BoneFollower : public Node3D {
public:
    // While the skeleton has no such bone, it stands where the skeleton does.
    explicit BoneFollower(std::string bone);

    const std::string& bone() const { return _bone; }
    void set_bone(std::string bone);

protected:
    const Placement& followed_placement() const override;

private:
    std::string _bone;
    mutable int _number = -1;
    mutable uint32_t _known_in = UINT32_MAX;  // the revision of the skeleton
    mutable Placement _pose;
};

}  // namespace engine
