/*
 * Turns a stride or a jump into places for feet and bodies. walk_on and stand_on both go through
 * set_foot, while hop and flight just return numbers for the caller to apply.
 */
#include "assets/beasts/gait.h"

namespace beasts {

void walk_on(Pose& pose, const std::vector<Foot>& feet, const Stride& stride, float t) {
    for (const Foot& foot : feet) {
        Stride::Foot now = stride.at(t - foot.late);
        set_foot(pose, foot, now.move, now.pitch);
    }
}

void stand_on(Pose& pose, const std::vector<Foot>& feet) {
    for (const Foot& foot : feet) {
        set_foot(pose, foot, {});
    }
}

void set_foot(Pose& pose, const Foot& foot, Vec3 away, float pitch) {
    if (foot.bend == Vec3{}) {
        pose.move(foot.bone, away);
        pose.turn(foot.bone, {pitch, 0, 0});
        return;
    }
    // Measured from root and not from the body, so a swaying body bends the leg without dragging
    // the foot.
    pose.reach(foot.bone, pose.at("root", pose.rig().place(foot.bone) - pose.rig().place("root") + away), foot.bend);
    pose.stand(foot.bone, {pitch, 0, 0});
}

Vec3 hop(const Hop& hop, const ClipOptions& clip, float t) {
    Stride stride{.length = hop.speed * clip.length, .lift = 0, .ground = hop.ground, .roll = 0};
    return {0, hop.height * flight(t, hop.ground, 1), stride.at(t).move.z};
}

float flight(float t, float from, float to) {
    float along = (t - from) / (to - from);
    // From 0.5 to 1, t = 0.75 gives along 0.5 and a height of 1.
    return along > 0 && along < 1 ? 4 * along * (1 - along) : 0;
}

}  // namespace beasts
