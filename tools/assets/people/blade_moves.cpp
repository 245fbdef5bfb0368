// With a sword, a dagger or a cane in the right hand.
#include "assets/people/gaits.h"
#include "assets/people/moves.h"
#include "assets/people/stances.h"

namespace assets {
namespace {

// Ready, but not tense: the blade points down and ahead.
void stay(Actor& they, float t) {
    Gait gait = standing(they, t);
    // Trunk and feet are placed by now; of the arms only the left is used, as hold places the
    // right hand.
    they.arm(Side::LEFT, gait.left);
    // Counted from the shoulder, so that the hand clears either body: without breath, x is -3.22
    // for the man and -2.95 for the woman.
    float breath = wave(t, 0.2f, 2), out = they.body.size.shoulder + 1.5f;
    they.hold(Side::RIGHT, {.at = {-out - 0.05f * breath, 6.9f + 0.08f * breath, 1.5f},
                            .ahead = {-0.25f, -0.25f - 0.03f * breath, 1},
                            .edge = {0, -1, -0.2f},
                            .elbow = {-0.6f, 0, -1}});
}

void run(Actor& they, float t) {
    Gait gait = running(they, t);
    they.arm(Side::LEFT, gait.left);
    Actor::Arm arm = gait.right;
    // Less swing with the weapon: what went from -53 to 43 now goes from about -32 to 11.
    arm.forward = arm.forward * 0.45f - 8;
    arm.aside = 24;
    arm.elbow = 78;
    arm.fist = 1;
    they.arm(Side::RIGHT, arm);
}

// The blows below all start and end here, so that one can follow another without a jump. What
// isn't set stays as at_ease has it.
Stance ready(const Body& body) {
    Stance s = at_ease(body);
    s.hips = {0, -0.7f, 0};
    s.hips_turn = {4, 22, 0};
    s.spine = {6, 4, 0};
    s.head = {-6, -22, 0};
    s.left_foot = {.move = {0.5f, 0, -1.1f}, .out = 34};
    s.right_foot = {.move = {-0.2f, 0, 1.3f}, .out = 4};
    s.right = {
        .at = {-1.5f, 8.9f, 3.4f}, .ahead = {0.1f, 0.75f, 0.9f}, .edge = {0, -0.9f, 0.7f}, .elbow = {-0.7f, -1, -0.2f}};
    s.left = {
        .at = {3.2f, 8.2f, 0.6f}, .ahead = {0, 0.3f, 1}, .edge = {0.4f, -1, 0}, .elbow = {0.6f, 0, -1}, .fist = 0.4f};
    return s;
}

// From the right shoulder down to the left.
void slash(Actor& they, float t) {
    Stance start = ready(they.body), back = start, hit = start, past = start;
    back.hips = {-0.1f, -0.6f, -0.4f};
    back.hips_turn = {0, -16, 0};
    back.spine = {-6, -26, 0};
    // The head turns against hips and spine, so that the eyes stay on the target: -16 - 26 + 40 =
    // -2 here, and 30 + 24 - 46 = 8 at the hit.
    back.head = {2, 40, 0};
    back.right = {
        .at = {-2.7f, 13.2f, -0.2f}, .ahead = {0.1f, 0.7f, -1}, .edge = {-0.1f, 1, 0.6f}, .elbow = {-1, 0, 0}};
    back.left.at = {2.2f, 10, 2.6f};
    hit.hips = {0.1f, -1.15f, 0.8f};
    hit.hips_turn = {10, 30, 0};
    hit.spine = {14, 24, 0};
    hit.head = {-16, -46, 0};
    hit.left_foot.pitch = 26;
    // Added to where the foot stands in ready, which gives {0.5, 0.5, -0.8}.
    hit.left_foot.move += Vec3{0, 0.5f, 0.3f};
    hit.right = {.at = {-0.4f, 11.6f, 4.9f}, .ahead = {0, 0.75f, 1}, .edge = {0.7f, -1, 0.6f}, .elbow = {-1, -0.4f, 0}};
    // Only once hit is complete, as past takes over its hips, head and feet from here.
    past = hit;
    past.spine = {16, 34, 0};
    past.right = {
        .at = {2, 8.6f, 3.3f}, .ahead = {0.9f, -0.1f, 0.5f}, .edge = {0.2f, -1, -0.3f}, .elbow = {-0.5f, -0.2f, 0.6f}};
    past.left.at = {3.4f, 9.4f, -0.6f};
    Stances blow;
    // Times are shares of the move. Drawing back takes 0.3 of it, the blow itself only 0.15, and
    // past is held from 0.54 to 0.66 before the way back.
    blow.add(0, start).add(0.3f, back, Ease::SOFT).add(0.45f, hit, Ease::SHARP).add(0.54f, past, Ease::FLOW);
    blow.add(0.66f, past).add(1, start);
    blow.apply(they, t);
}

// Back from the left, level.
void backhand(Actor& they, float t) {
    Stance start = ready(they.body), back = start, hit = start, past = start;
    back.hips = {0.1f, -1, 0};
    back.hips_turn = {6, 44, 0};
    back.spine = {8, 30, 0};
    back.head = {-8, -66, 0};
    back.right = {.at = {1.9f, 9.7f, 2.7f}, .ahead = {1, 0.1f, -0.3f}, .edge = {0.3f, 0, 1}, .elbow = {-0.4f, 0.2f, 1}};
    hit.hips = {0, -1, 0.6f};
    hit.hips_turn = {6, -6, 0};
    hit.spine = {6, -10, 0};
    hit.head = {-8, 14, 0};
    // The edge looks where the hand is going, towards -x: the grip passes from 1.9 through -1.4 to
    // -4.6, at heights from 9.7 to 10.2.
    hit.right = {.at = {-1.4f, 10.1f, 4.9f}, .ahead = {0.1f, 0, 1}, .edge = {-1, 0, 0.1f}, .elbow = {-1, -0.5f, 0}};
    past = hit;
    past.hips_turn = {4, -26, 0};
    past.spine = {2, -28, 0};
    past.head = {-4, 50, 0};
    past.right = {
        .at = {-4.6f, 10.2f, 1.6f}, .ahead = {-1, 0.15f, 0.1f}, .edge = {-0.1f, 0, -1}, .elbow = {-0.6f, -0.6f, -0.6f}};
    Stances blow;
    blow.add(0, start).add(0.3f, back, Ease::SOFT).add(0.45f, hit, Ease::SHARP).add(0.55f, past, Ease::FLOW);
    blow.add(0.66f, past).add(1, start);
    blow.apply(they, t);
}

// A long step and a thrust.
void thrust(Actor& they, float t) {
    Stance start = ready(they.body), back = start, hit = start;
    back.hips = {0, -1.3f, -0.9f};
    back.hips_turn = {4, -22, 0};
    back.spine = {4, -20, 0};
    back.head = {-6, 40, 0};
    back.right = {
        .at = {-2.6f, 9.3f, -0.4f}, .ahead = {0.35f, 0.1f, 1}, .edge = {0, -1, 0}, .elbow = {-0.5f, 0.1f, -1}};
    back.left.at = {1.6f, 10.4f, 3.6f};
    hit.hips = {0, -1.75f, 2};
    hit.hips_turn = {12, 32, 0};
    hit.spine = {10, 26, 0};
    hit.head = {-18, -50, 0};
    // The front foot goes from 1.3 to 3.3, while the back one stays near its place with the heel
    // up. The hips come forward by 2.9 from where they drew back.
    hit.right_foot.move = {-0.2f, 0, 3.3f};
    hit.left_foot = {.move = {0.5f, 0.75f, -0.8f}, .pitch = 42, .out = 24};
    hit.right = {.at = {-0.4f, 12, 5.9f}, .ahead = {0, 0.42f, 1}, .edge = {0, -1, 0}, .elbow = {-0.7f, -1, 0}};
    hit.left = {
        .at = {3.6f, 10, -2.2f}, .ahead = {0.4f, 1, 0}, .edge = {0.5f, 0, -1}, .elbow = {0.4f, -1, 0}, .fist = 0.2f};
    Stances blow;
    // There is no pose past the hit; the stretched one is held from 0.45 to 0.62.
    blow.add(0, start).add(0.3f, back, Ease::SOFT).add(0.45f, hit, Ease::SHARP).add(0.62f, hit).add(1, start);
    blow.apply(they, t);
}

}  // namespace

// The blows don't loop and have no speed. Their lengths stretch the times of the poses: the slash
// lands at 0.45 * 0.77, about 0.35.
std::vector<Move> blade_moves() {
    return {{.name = "blade_stay", .length = 4, .loops = true, .pose = stay},
            {.name = "blade_run", .length = RUN_TIME, .loops = true, .speed = RUN_SPEED, .pose = run},
            {.name = "blade_att01", .length = 0.77f, .pose = slash},
            {.name = "blade_att02", .length = 0.77f, .pose = backhand},
            {.name = "blade_att03", .length = 0.87f, .pose = thrust}};
}

}  // namespace assets
