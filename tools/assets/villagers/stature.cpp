/*
 * Changes the proportions of a rig and of the shapes bound to it. The constructor walks the joints
 * from parent to child, gives each its own scale and hangs it where its parent has put it; it does
 * so twice, the second time with the height corrected for the ground. The placements found on the
 * way are kept, and apply moves each point by a weighted mix of them.
 */
#include "assets/villagers/stature.h"

namespace villagers {
namespace {

// Longer along one direction than across it.
Placement stretched(Vec3 way, Stature::Limb limb) {
    way = normalized(way);
    // Along the limb a vector is scaled by length, across it by thick. For a limb straight along y
    // with {0.72, 1} the y column becomes 1 - 0.28 = 0.72 and the others stay 1.
    auto column = [&](Vec3 axis) { return axis * limb.thick + way * (dot(axis, way) * (limb.length - limb.thick)); };
    return {column({1, 0, 0}), column({0, 1, 0}), column({0, 0, 1}), {}};
}

Placement even(float size) { return Placement::sized({size, size, size}); }

}  // namespace

Shaping::Shaping(const Rig& rig, const Stature& stature) : _rig(rig) {
    place(rig, stature, 0);
    auto foot = size_t(rig.at("Bip01_L_Foot"));
    // The first pass only shows where the ankle ends up; it should stand stature.foot times its
    // old height. The overall size is divided out, since the lift is added before that scaling.
    // Old height 1, foot 1.1 and new height 2 give a lift of -0.9.
    place(rig, stature, rig.joints[foot].at.y * stature.foot - _rig.joints[foot].at.y / stature.size);
}

void Shaping::apply(Shape& shape) const {
    for (Point& point : shape.points) {
        Vec3 at;
        for (size_t i = 0; i < 4; ++i) {
            at += _bones[point.weights.binds[i]] * point.at * point.weights.weights[i];
        }
        point.at = at;
    }
}

Placement Shaping::size(const Rig& before, size_t joint, const Stature& stature) const {
    std::string_view name = before.joints[joint].name;
    auto is = [&](std::string_view word) { return name.ends_with(word); };
    auto limb = [&](Stature::Limb limb, const std::string& next) {
        // Keeps the name up to its last underscore, so Bip01_L_Thigh finds Bip01_L_Calf and not
        // the one on the right.
        std::string side(name.substr(0, name.rfind('_') + 1));
        return stretched(before.place(side + next) - before.joints[joint].at, limb);
    };
    if (is("Bip01") || is("Pelvis")) {
        return Placement::sized(stature.hips);
    }
    if (is("Spine") || is("Spine1")) {
        return Placement::sized(stature.belly);
    }
    if (is("Spine2") || is("Clavicle")) {
        return Placement::sized(stature.chest);
    }
    if (is("Neck")) {
        return even(stature.neck);
    }
    if (is("Head")) {
        return even(stature.head);
    }
    if (is("UpperArm")) {
        return limb(stature.upper_arm, "Forearm");
    }
    if (is("Forearm")) {
        return limb(stature.forearm, "Hand");
    }
    if (is("_Hand")) {
        return even(stature.hand);
    }
    if (is("Thigh")) {
        return limb(stature.thigh, "Calf");
    }
    if (is("Calf")) {
        return limb(stature.calf, "Foot");
    }
    if (is("Foot")) {
        return even(stature.foot);
    }
    if (name.starts_with("skirt")) {
        float legs = (stature.thigh.length + stature.calf.length) / 2;
        return Placement::sized({stature.hips.x, legs, stature.hips.z});
    }
    // Whatever hangs on a bone is as large as that one.
    int parent = before.joints[joint].parent;
    // Takes the parent's scale without its position, so a parent has to stand before its children
    // in the list.
    return parent < 0 ? even(1) : _bones[size_t(parent)].at({});
}

void Shaping::place(const Rig& before, const Stature& stature, float lift) {
    _bones.clear();
    for (size_t i = 0; i < before.joints.size(); ++i) {
        const Joint& joint = before.joints[i];
        Placement size = this->size(before, i, stature);
        Vec3 at = joint.parent < 0 ? joint.at : _bones[size_t(joint.parent)] * joint.at;
        if (joint.name == "Bip01") {
            at.y += lift;
        }
        // Chosen so that the joint's old place lands on its new one, and the flesh is scaled about
        // the joint.
        _bones.push_back(size.at(at - size.direction(joint.at)));
        _rig.joints[i].at = at * stature.size;
        _rig.joints[i].tip = _bones[i] * joint.tip * stature.size;
    }
    // Only now, since children are placed by their parents' entries; any earlier, the size would
    // be multiplied in again with each generation.
    for (Placement& bone : _bones) {
        bone = even(stature.size) * bone;
    }
}

}  // namespace villagers
