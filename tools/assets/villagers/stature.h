// Other proportions for the same body: round, lanky, small, bent.
//
//     Shaping shaping(moving_rig(body), {.belly = {1.4f, 1, 1.6f}, .leg = {.length = 0.85f}});
//     shaping.apply(jacket);                          // whatever is bound to these bones
//     const Rig& rig = shaping.rig();                 // with the same names
#pragma once

#include "assets/kit/rig.h"

#include <vector>

namespace villagers {

using namespace assets;

struct Stature {
    float size = 1;                                      // of everything
    Vec3 hips{1, 1, 1}, belly{1, 1, 1}, chest{1, 1, 1};  // wide, high, deep
    float neck = 1, head = 1;
    struct Limb {
        float length = 1, thick = 1;
    };
    Limb upper_arm, forearm, thigh, calf;
    float hand = 1, foot = 1;
};

class Shaping {
public:
    // The feet stay on the ground.
    Shaping(const Rig& rig, const Stature& stature);

    const Rig& rig() const { return _rig; }
    void apply(Shape& shape) const;

private:
    // How a bone sizes its flesh.
    Placement size(const Rig& before, size_t joint, const Stature& stature) const;
    void place(const Rig& before, const Stature& stature, float lift);

    Rig _rig;
    std::vector<Placement> _bones;  // where each takes its flesh to
};

}  // namespace villagers
