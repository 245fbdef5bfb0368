// With a bow in the left hand, or a popgun in the right one.
#include "assets/people/gaits.h"
#include "assets/people/moves.h"
#include "assets/people/skeletons.h"
#include "assets/people/stances.h"

namespace assets {
namespace {

// ---- bow; it looks where the edge of other things does

void bow_stay(Actor& they, float t) {
    // The gait poses the whole figure first and the arms follow. The right arm keeps what the gait
    // gives it, the left one is held in place with the bow.
    Gait gait = standing(they, t);
    they.arm(Side::RIGHT, gait.right);
    // Measured from the shoulder, so the bow stays equally clear of wide and narrow bodies.
    float breath = wave(t, 0.2f, 2), out = they.body.size.shoulder + 1.9f;
    they.hold(Side::LEFT, {.at = {out + 0.04f * breath, 7.1f + 0.08f * breath, 1.3f},
                           .ahead = {0.15f, 0.55f, 1},
                           .edge = {0.35f, -1, 0.6f},
                           .elbow = {0.6f, 0, -1}});
}

void bow_run(Actor& they, float t) {
    Gait gait = running(they, t);
    they.arm(Side::RIGHT, gait.right);
    Actor::Arm arm = gait.left;
    // Keeps a third of the swing and shifts it back: 20 becomes 3, and -20 becomes -11. The other
    // angles are fixed, so the bow stays steady while the right arm swings freely.
    arm.forward = arm.forward * 0.35f - 4;
    arm.aside = 30;
    arm.elbow = 62;
    arm.fist = 1;
    they.arm(Side::LEFT, arm);
}

void bow_shot(Actor& they, float t) {
    // Each stance is a copy of the one before with some parts replaced. What is changed here
    // therefore carries on into aiming, drawn and loose, unless they set it themselves.
    Stance lowered = at_ease(they.body);
    lowered.hips = {0, -0.5f, 0};
    lowered.hips_turn = {2, -50, 0};
    lowered.spine = {2, -12, 0};
    lowered.head = {-3, 62, 0};
    lowered.left_foot = {.move = {0, 0, 1.4f}, .out = 0};
    lowered.right_foot = {.move = {-0.4f, 0, -1.3f}, .out = 62};
    lowered.left = {.at = {1.9f, 8.6f, 4.2f}, .ahead = {0.3f, 1, 0}, .edge = {0.1f, -0.3f, 1}, .elbow = {1, -0.6f, 0}};
    lowered.right = {
        .at = {-0.2f, 9, 3}, .ahead = {0, 1, 0}, .edge = {0.4f, -0.2f, 1}, .elbow = {-1, -0.6f, -0.6f}, .fist = 0.7f};
    Stance aiming = lowered;
    aiming.hips = {0, -0.75f, -0.2f};
    aiming.spine = {-2, -14, 0};
    aiming.left = {.at = {0.5f, 11.7f, 7}, .ahead = {0.12f, 1, 0}, .edge = {0, 0, 1}, .elbow = {1, -0.5f, 0}};
    // Copied before aiming gets its right hand, which is fine as drawn sets its own. Any other
    // change to aiming has to stand above this line to reach drawn.
    Stance drawn = aiming;
    aiming.right = {
        .at = {0.4f, 11.7f, 4.9f}, .ahead = {0, 1, 0}, .edge = {0.2f, 0, 1}, .elbow = {-1, -0.2f, -0.3f}, .fist = 0.8f};
    drawn.right = {
        .at = {0.1f, 12, 1.2f}, .ahead = {0, 1, 0}, .edge = {0.1f, 0, 1}, .elbow = {-0.6f, 0.25f, -1}, .fist = 0.8f};
    // Turns the hips from -50 to -56 as the string is drawn.
    drawn.hips_turn.y -= 6;
    Stance loose = drawn;
    loose.right.at = {-0.6f, 12, -0.6f};
    loose.right.fist = 0.1f;
    loose.hips = {0, -0.65f, -0.35f};
    Stances shot;
    // The ease of a key shapes the way towards it. Having drawn twice, at 0.4 and 0.45, holds the
    // aim for a moment before the hand flies back to loose.
    shot.add(0, lowered)
        .add(0.16f, aiming)
        .add(0.4f, drawn, Ease::SOFT)
        .add(0.45f, drawn)
        .add(0.52f, loose, Ease::SOFT);
    shot.add(0.68f, loose).add(1, lowered);
    // Has to come before the string is moved, which reads where the hands are now.
    shot.apply(they, t);
    if (t > 0.16f && t < 0.45f) {
        // The string between the fingers.
        Pose& pose = they.pose;
        // The hand as seen from the bow, whose frame is turned by 45 degrees against the bone that
        // holds it. Only y counts below, the distance from the grip towards the string.
        Placement bow = pose.placement("wpn_lhand") * Placement::turned(Quat::around({0, 0, 1}, radians(45)));
        Vec3 fingers = bow.inverse() * pose.at("slot_rhand");
        // Fades the pull in, so the string doesn't jump to the fingers when they take hold.
        float held = smooth_step(0.16f, 0.2f, t);
        // The string can be drawn back but not pushed forward: with the fingers at 5 it moves by
        // 3.1, with the fingers at 1.5 it stays at rest.
        pose.move("wpn_string", (Vec3{0, std::max(fingers.y, BOW_STRING), 0} - Vec3{0, BOW_STRING, 0}) * held);
    } else if (t >= 0.45f && t < 0.65f) {
        // From 0.45 the pull is gone at once, and the string trembles instead: nearly five swings
        // that begin at zero and shrink from 0.5 to nothing at 0.65.
        float since = (t - 0.45f) / 0.2f;
        they.pose.move("wpn_string", {0, 0.5f * std::sin(since * 30) * (1 - since), 0});
    }
}

// ---- popgun; it points where the fingers do

void gun_stay(Actor& they, float t) {
    Gait gait = standing(they, t);
    they.arm(Side::LEFT, gait.left);
    float breath = wave(t, 0.2f, 2), wide = they.body.size.shoulder;
    // The right side has negative x, so the shoulder width is subtracted here.
    they.hold(Side::RIGHT, {.at = {-wide - 1, 10.2f + 0.08f * breath, 2.5f},
                            .ahead = {0.1f, 0.3f, -1},
                            .edge = {-0.12f, 1, 0.35f},
                            .elbow = {-0.7f, -1, -0.1f}});
}

void gun_run(Actor& they, float t) {
    Gait gait = running(they, t);
    they.arm(Side::LEFT, gait.left);
    Actor::Arm arm = gait.right;
    // Damps the swing more mildly than bow_run() does and without a shift: 20 becomes 8.
    arm.forward = arm.forward * 0.4f;
    arm.elbow = 100;
    arm.aside = 20;
    arm.fist = 1;
    they.arm(Side::RIGHT, arm);
}

void gun_shot(Actor& they, float t) {
    Stance raised = at_ease(they.body);
    raised.hips = {0, -0.5f, 0};
    raised.hips_turn = {2, 24, 0};
    raised.head = {-2, -22, 0};
    raised.left_foot = {.move = {0.4f, 0, -1}, .out = 40};
    raised.right_foot = {.move = {-0.1f, 0, 1.2f}, .out = 0};
    raised.right = {
        .at = {-2.2f, 10.6f, 2.8f}, .ahead = {0, 0.5f, -1}, .edge = {0, 1, 0.5f}, .elbow = {-0.7f, -1, -0.1f}};
    raised.left = {.at = {2.7f, 8.1f, 0.9f},
                   .ahead = {-0.4f, 0.2f, 1},
                   .edge = {-0.7f, -0.7f, 0},
                   .elbow = {1, 0, -0.6f},
                   .fist = 0.5f};
    // As in bow_shot(), the later stances are copies: aiming keeps the feet and the left hand of
    // raised, and kick takes them over in turn.
    Stance aiming = raised;
    aiming.hips = {0, -0.75f, 0.2f};
    aiming.spine = {4, 12, 0};
    aiming.head = {-6, -34, 0};
    aiming.right = {.at = {-1.1f, 11.4f, 6.2f}, .ahead = {0, 1, 0}, .edge = {0, 0, 1}, .elbow = {-0.8f, -1, 0}};
    Stance kick = aiming;
    kick.hips = {0, -0.6f, -0.35f};
    kick.spine = {-10, 8, 0};
    kick.head = {4, -30, 0};
    // The recoil throws the hand up by 1.8 and back by 1.4 from where it aimed, while hips and
    // spine lean back.
    kick.right = {
        .at = {-1.3f, 13.2f, 4.8f}, .ahead = {0, 0.7f, -0.8f}, .edge = {0, 0.9f, 0.7f}, .elbow = {-0.8f, -1, 0}};
    kick.blink = 0.7f;
    Stances shot;
    // The aim is held from 0.3 to 0.45, the kick takes only 0.08, and the way back leads through
    // aiming to the stance it began with.
    shot.add(0, raised).add(0.3f, aiming, Ease::SOFT).add(0.45f, aiming).add(0.53f, kick, Ease::SOFT);
    shot.add(0.72f, aiming).add(1, raised);
    shot.apply(they, t);
}

}  // namespace

std::vector<Move> bow_moves() {
    // Only the run has a speed. The shot doesn't loop, but begins and ends in the same lowered
    // stance.
    return {{.name = "bow_stay", .length = 4, .loops = true, .pose = bow_stay},
            {.name = "bow_run", .length = RUN_TIME, .loops = true, .speed = RUN_SPEED, .pose = bow_run},
            {.name = "bow_att01", .length = 1, .pose = bow_shot}};
}

std::vector<Move> gun_moves() {
    return {{.name = "gun_stay", .length = 4, .loops = true, .pose = gun_stay},
            {.name = "gun_run", .length = RUN_TIME, .loops = true, .speed = RUN_SPEED, .pose = gun_run},
            {.name = "gun_att01", .length = 0.73f, .pose = gun_shot}};
}

}  // namespace assets
