/*
 * Builds a man and a woman from a few measures each. Joints come first, then bones at the joints,
 * then solids around them, and each step reads what the one before left in the body. From the
 * solids come the skin, the shadows for lighting and the flesh, from which worn shapes get their
 * weights. Limbs are made for the left side and mirrored.
 */
#include "assets/people/body.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/people/colors.h"

namespace assets {
namespace {

constexpr Measures MAN{.shoulder = 1.72f,
                       .shoulder_radius = 0.8f,
                       .elbow_radius = 0.6f,
                       .wrist_radius = 0.5f,
                       .hip = 0.92f,
                       .thigh_radius = 0.98f,
                       .knee_radius = 0.74f,
                       .ankle_radius = 0.52f,
                       .chest = {1.9f, 1.6f, 1.22f},
                       .waist = {1.5f, 1.6f, 1.1f},
                       .hips = {1.62f, 1.1f, 1.2f},
                       .hand = 1.05f};
constexpr Measures WOMAN{.shoulder = 1.45f,
                         .shoulder_radius = 0.66f,
                         .elbow_radius = 0.5f,
                         .wrist_radius = 0.43f,
                         .hip = 0.9f,
                         .thigh_radius = 0.98f,
                         .knee_radius = 0.68f,
                         .ankle_radius = 0.47f,
                         .chest = {1.55f, 1.5f, 1.08f},
                         .waist = {1.2f, 1.6f, 0.95f},
                         .hips = {1.62f, 1.15f, 1.22f},
                         .hand = 0.95f};

constexpr float UPPER_ARM = 2.5f;
constexpr float FOREARM = 2.3f;

void place_joints(Body& body) {
    const Measures& m = body.size;
    // This is 45 degrees down. Actor::arm and Actor::fist count on the same direction, so it can't
    // change here alone.
    Vec3 out = normalized(Vec3{1, -1, 0});
    body.shoulder = {m.shoulder, 11.2f, -0.05f};
    // A bit bent: so much that it is clear which way.
    body.elbow = body.shoulder + out * UPPER_ARM + Vec3{0, 0, -0.18f};
    body.wrist = body.elbow + out * FOREARM + Vec3{0, 0, 0.18f};
    // The axes are as long as the hand's size, so body.hand * Vec3{1, 0, 0} lies one size down the
    // arm from the wrist: 1.05 for the man.
    body.hand = {out * m.hand, Vec3{-out.y, out.x, 0} * m.hand, Vec3{0, 0, m.hand}, body.wrist};
    body.hip = {m.hip, 7.3f, 0};
    body.knee = {m.hip + 0.14f, 4.2f, 0.14f};
    body.ankle = {m.hip + 0.2f, 1, -0.15f};
}

void add_bones(Body& body) {
    Rig& rig = body.bones;
    rig.add_holder("root", "", {0, 0, 0});
    rig.add_holder("Bip01", "root", {0, 7.6f, 0});
    rig.add("Bip01_Pelvis", "Bip01", {0, 7.6f, 0});
    rig.add("Bip01_Spine", "Bip01_Pelvis", {0, 8.4f, 0});
    rig.add("Bip01_Spine1", "Bip01_Spine", {0, 9.4f, 0});
    rig.add("Bip01_Spine2", "Bip01_Spine1", {0, 10.4f, 0});
    rig.add("Bip01_Neck", "Bip01_Spine2", {0, 11.9f, -0.15f});
    rig.add("Bip01_Head", "Bip01_Neck", {0, 12.5f, -0.1f}, Vec3{0, 16.5f, 0});
    rig.add("Bip01_L_Clavicle", "Bip01_Spine2", {0.5f, 11.5f, -0.1f});
    rig.add("Bip01_L_UpperArm", "Bip01_L_Clavicle", body.shoulder);
    rig.add("Bip01_L_Forearm", "Bip01_L_UpperArm", body.elbow);
    rig.add("Bip01_L_Hand", "Bip01_L_Forearm", body.wrist);
    rig.add("Bip01_L_Finger0", "Bip01_L_Hand", body.hand * Vec3{0.3f, -0.1f, 0.38f}, body.hand * Vec3{1, -0.2f, 0.8f});
    rig.add("Bip01_L_Finger2", "Bip01_L_Hand", body.hand * Vec3{1, 0, 0}, body.hand * Vec3{1.8f, 0, 0});
    rig.add("Bip01_L_Thigh", "Bip01_Pelvis", body.hip);
    rig.add("Bip01_L_Calf", "Bip01_L_Thigh", body.knee);
    rig.add("Bip01_L_Foot", "Bip01_L_Calf", body.ankle);
    rig.add("Bip01_L_Toe0", "Bip01_L_Foot", {body.ankle.x + 0.05f, 0.4f, 1.05f}, Vec3{body.ankle.x + 0.1f, 0.4f, 2});
    // Comes last, since it makes the right side from the left bones above.
    rig.mirror();
}

Solid make_torso(const Body& body) {
    const Measures& m = body.size;
    Solid yoke = Solid::limb({0.3f, 11.55f, -0.12f}, body.shoulder + Vec3{-0.25f, 0, 0}, 0.62f, m.shoulder_radius);
    // The eggs overlap in height, for the man 8.9 to 12.1, 7.4 to 10.6 and 6.65 to 8.85, so that
    // the blends leave no gap.
    Solid torso = Solid::egg({0, 10.5f, 0}, m.chest)
                      .blend(Solid::egg({0, 9, 0.05f}, m.waist), 1)
                      .blend(Solid::egg({0, 7.75f, 0}, m.hips), 0.9f)
                      .blend(yoke.mirrored(0.5f), 0.7f);
    if (body.woman()) {
        torso = torso.blend(Solid::ball({0.58f, 10.35f, 0.58f}, 0.62f).mirrored(0.3f), 0.5f);
    }
    return torso;
}

Solid make_arm(const Body& body) {
    const Measures& m = body.size;
    return Solid::hose({body.shoulder, body.elbow, body.wrist}, {m.shoulder_radius, m.elbow_radius, m.wrist_radius});
}

Solid make_leg(const Body& body) {
    const Measures& m = body.size;
    // A good third of the way down the shin and set back a bit, where the muscle swells.
    Vec3 calf = mix(body.knee, body.ankle, 0.35f) + Vec3{0, 0, -0.16f};
    return Solid::limb(body.hip, body.knee, m.thigh_radius, m.knee_radius)
        .blend(Solid::limb(body.knee, body.ankle, m.knee_radius - 0.06f, m.ankle_radius), 0.4f)
        .blend(Solid::ball(calf, m.knee_radius), 0.5f);
}

Solid make_foot(const Body& body) {
    Vec3 a = body.ankle;
    // The last step cuts the sole flat at 0.02; the front of the foot would otherwise reach down
    // to 0.4 - 0.46 = -0.06.
    return Solid::limb({a.x, 0.62f, -0.15f}, {a.x + 0.12f, 0.4f, 1.45f}, 0.6f, 0.46f)
        .blend(Solid::limb({a.x, 2, -0.1f}, {a.x, 0.8f, -0.15f}, 0.42f, 0.46f), 0.4f)
        .within(Solid::behind({0, 0.02f, 0}, {0, -1, 0}), 0.2f);
}

Solid make_head() {
    return Solid::egg({0, 14.85f, -0.1f}, {2.28f, 2.15f, 2.12f})
        .blend(Solid::egg({0, 13.8f, 0.15f}, {1.98f, 1.2f, 1.74f}), 0.8f)
        .blend(Solid::ball({0, 13.05f, 0.85f}, 0.52f), 0.8f)
        .blend(Solid::ball({0, 13.72f, 1.96f}, 0.18f), 0.25f);
}

void make_skin(Body& body) {
    body.torso = make_torso(body);
    body.arm = make_arm(body);
    body.leg = make_leg(body);
    body.foot = make_foot(body);
    body.arms = body.arm.mirrored();
    body.legs = body.leg.mirrored();
    body.feet = body.foot.mirrored();
    body.neck = Solid::limb({0, 13.2f, -0.15f}, {0, 11.5f, -0.2f}, 0.68f, 0.8f);
    body.head = make_head();
    body.shoulders = body.torso.blend(body.neck, 0.5f);

    Solid skin = body.shoulders.blend(body.arms, 0.4f).blend(body.legs, 0.4f);
    // Cut off above 12.25, while the skin of the head in face.cpp begins at 12.05, so that the two
    // overlap and no gap shows at the neck.
    body.bare = surface(skin, {.edge = 0.65f, .finest = 0.8f})
                    .keep(Solid::behind({0, 12.25f, 0}, {0, 1, 0}))
                    .paint(color::SKIN);

    // A bit smaller than the skin, so that it doesn't darken what lies on it.
    constexpr float SMALLER = -0.13f;
    Solid hand = Solid::limb(body.wrist, body.hand * Vec3{1.6f, 0, 0}, 0.4f, 0.3f).mirrored();
    Solid all = skin.blend(body.feet).blend(hand);
    body.head_shadow = surface(body.head.grown(SMALLER), {.edge = 0.6f});
    body.shadow = surface(all.grown(SMALLER), {.edge = 0.6f}).add(body.head_shadow);
    // Has to exist before bind, which asks it for weights.
    body.flesh = std::make_shared<Flesh>(body.bones, body.shadow, Flesh::Options{.softness = 1});
    body.bind(body.bare);
    // Only the head is handed over as a shadow, since bare has the trunk and the limbs itself.
    light(body.bare, {.reach = 5}, body.head_shadow);
}

Body make(Sex sex) {
    bool woman = sex == Sex::WOMAN;
    Body body{.sex = sex, .letter = woman ? "w" : "m", .size = woman ? WOMAN : MAN};
    place_joints(body);
    add_bones(body);
    make_skin(body);
    return body;
}

}  // namespace

// Weights are looked up at a place in the flesh. Only that place is shifted here; the points of
// the shape stay where they are.
void Body::bind(Shape& worn) const {
    for (Point& point : worn.points) {
        Vec3 at = point.at;
        // Keeps a point on its own leg: the least distance from the middle grows from 0 at a
        // height of 6.2 to 0.55 at 5.4.
        float least = 0.55f * smooth_step(6.2f, 5.4f, at.y);
        float most = std::abs(at.x);
        // The slanted bound runs parallel to the arm, inside of it. At a height of 9 it is 2.5: a
        // point at 2.2 counts as 1.4, and one at 2.6 is left alone.
        if (at.y > 7.5f && at.y < 9.2f && most < std::min(11.5f - at.y, 2.9f)) {
            most = std::min(most, 1.4f);  // within the trunk
        }
        at.x = std::copysign(std::max(most, least), at.x);
        point.weights = flesh->at(at);
    }
}

void Body::bind_to_trunk(Shape& worn) const {
    for (Point& point : worn.points) {
        // Halved, so that a point at 2.4 is looked up at 1.2, well within the trunk.
        point.weights = flesh->at({point.at.x * 0.5f, point.at.y, point.at.z});
    }
}

const Body& body(Sex sex) {
    if (sex == Sex::WOMAN) {
        // Built when first asked for and kept to the end of the program, so references to it may
        // be held. Asking for one body doesn't build the other.
        static const Body woman = make(Sex::WOMAN);
        return woman;
    }
    static const Body man = make(Sex::MAN);
    return man;
}

}  // namespace assets
