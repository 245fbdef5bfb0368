/*
 * Turns angles, places and grips into turns, moves and sizes of named bones, all kept in the
 * shared pose. Trunk and free arms are turned directly, while feet and gripping hands are placed
 * by reaching and then given their own direction. The foot reads how the pelvis is placed, so the
 * hips have to be set before it. The right side uses the numbers of the left with x or the sign
 * turned round.
 */
#include "assets/people/actor.h"

#include "assets/people/skeletons.h"

namespace assets {
namespace {

constexpr Vec3 across(Vec3 v) { return {-v.x, v.y, v.z}; }

}  // namespace

std::string Actor::bone(Side side, std::string_view name) const {
    return (side == Side::LEFT ? "Bip01_L_" : "Bip01_R_") + std::string(name);
}

// ---- trunk

void Actor::hips(Vec3 move, Vec3 turn) {
    pose.move("Bip01", move);
    pose.turn("Bip01_Pelvis", turn);
}

void Actor::spine(Vec3 turn) {
    // The shares add up to 1: a turn of 20 becomes 6, 7 and 7.
    pose.turn("Bip01_Spine", turn * 0.3f);
    pose.turn("Bip01_Spine1", turn * 0.35f);
    pose.turn("Bip01_Spine2", turn * 0.35f);
}

void Actor::head(Vec3 turn) {
    pose.turn("Bip01_Neck", turn * 0.35f);
    pose.turn("Bip01_Head", turn * 0.65f);
}

void Actor::breathe(float amount) {
    pose.turn("Bip01_Spine1", {-1.2f * amount, 0, 0});
    pose.size("Bip01_Spine2", {1 + 0.012f * amount, 1 + 0.006f * amount, 1 + 0.02f * amount});
    pose.turn_both("Bip01_L_Clavicle", {0, 0, 2 * amount});
    // Takes back what Spine1 leaned, so that breathing doesn't nod the head.
    pose.turn("Bip01_Neck", {1.2f * amount, 0, 0});
}

void Actor::blink(float amount) {
    float open = 1 - 0.9f * amount;
    pose.size("eye_L", {1 + 0.06f * amount, open, 1});
    pose.size("eye_R", {1 + 0.06f * amount, open, 1});
}

// ---- legs

void Actor::foot(Side side, const Step& step) {
    float sign = side == Side::LEFT ? 1.f : -1.f;
    Vec3 rest = side == Side::LEFT ? body.ankle : across(body.ankle);
    float out = radians(step.out) * sign;
    // Bent as the hips are, but not turned to the side.
    Vec3 up = normalized(pose.placement("Bip01_Pelvis").y);
    Vec3 knee = Placement::turned(Quat::between({0, 1, 0}, up)).direction({std::sin(out), 0, std::cos(out)});
    pose.reach(bone(side, "Foot"), rest + step.move, knee);
    pose.stand(bone(side, "Foot"), {step.pitch, step.out * sign, 0});
    // Toes stay on the ground while the heel leaves it.
    pose.turn(bone(side, "Toe0"), {-0.7f * std::max(0.f, step.pitch), 0, 0});
}

// ---- arms

void Actor::arm(Side side, const Arm& arm) {
    float sign = side == Side::LEFT ? 1.f : -1.f;
    Vec3 along = normalized(Vec3{sign, -1, 0});
    // At rest the arm points 45 degrees outwards, so an aside of 10 turns the left one by -35 and
    // leaves it 10 from hanging.
    pose.turn(bone(side, "UpperArm"), {0, 0, sign * (arm.aside - 45)});
    pose.turn(bone(side, "UpperArm"), {-arm.forward, 0, 0});
    pose.turn_by(bone(side, "Forearm"), Quat::around(cross(along, {0, 0, 1}), radians(arm.elbow)));
    pose.turn_by(bone(side, "Hand"), Quat::around(along, radians(-sign * arm.twist)));
    fist(side, arm.fist);
}

void Actor::hold(Side side, const Grip& grip) {
    bool left = side == Side::LEFT;
    std::string slot = left ? "slot_lhand" : "slot_rhand";
    // The edge looks away from the arm.
    Quat in_hand = Quat::around({0, 0, 1}, radians(left ? 45 : -45));
    // Solved from hand * in_hand = facing(ahead, edge), so that the thing in the slot points as
    // asked, not the hand.
    Quat hand = facing(grip.ahead, grip.edge) * in_hand.inverse();
    Vec3 away = pose.rig().place(slot) - pose.rig().place(bone(side, "Hand"));
    // The slot lies off the wrist, so the wrist goes back by that offset, turned with the hand,
    // and the grip ends up at grip.at.
    Vec3 wrist = grip.at - Placement::turned(hand).direction(away);
    pose.reach(bone(side, "Hand"), wrist, grip.elbow);
    pose.stand_turned(bone(side, "Hand"), hand);
    fist(side, grip.fist);
}

void Actor::fist(Side side, float closed) {
    float sign = side == Side::LEFT ? 1.f : -1.f;
    pose.turn(bone(side, "Finger2"), {0, 0, -sign * 88 * closed});
    Vec3 along = normalized(Vec3{sign, -1, 0});
    pose.turn_by(bone(side, "Finger0"), Quat::around(along, radians(sign * 55 * closed)));
}

}  // namespace assets
