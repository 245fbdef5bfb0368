// With a hammer as long as its bearer: it rests on the shoulder, and both hands swing it.
#include "assets/people/gaits.h"
#include "assets/people/moves.h"
#include "assets/people/stances.h"

namespace assets {
namespace {

constexpr float APART = 2.2f;  // from the right hand down the pole to the left one

// The left hand copies the right one and moves against ahead, away from the hammer's head. As it
// is a copy, call this again after every change to right. With ahead {0, 0.45, -1} the left hand
// comes 0.9 lower and 2.0 further forward.
void grip_below(Stance& stance) {
    stance.left = stance.right;
    stance.left.at = stance.right.at - normalized(stance.right.ahead) * APART;
    stance.left.elbow.x = -stance.left.elbow.x;
}

// Over the right shoulder, as seen from the chest.
void shoulder(Actor& they, float bounce) {
    // The hand's point is given as in the rest pose. Taking away the bone's rest place and
    // applying its present placement makes the hand follow the chest, so the body has to be posed
    // before this is called.
    Placement chest = they.pose.placement("Bip01_Spine2");
    Vec3 rest = they.pose.rig().place("Bip01_Spine2");
    float wide = they.body.size.shoulder;
    they.hold(Side::RIGHT, {.at = chest * (Vec3{-wide - 0.1f, 9.7f + bounce, 2.4f} - rest),
                            .ahead = chest.direction({-0.5f, 0.66f + 0.1f * bounce, -1}),
                            .edge = chest.direction({0.2f, 0.9f, 0.8f}),
                            .elbow = {-0.8f, -1, 0}});
}

void stay(Actor& they, float t) {
    // Comes first, because both hands are placed from the chest and hips as they stand at this
    // moment.
    standing(they, t);
    shoulder(they, 0.08f * wave(t, 0.2f, 2));
    // The other hand on the hip.
    Placement hips = they.pose.placement("Bip01_Pelvis");
    Vec3 rest = they.pose.rig().place("Bip01_Pelvis");
    they.hold(Side::LEFT, {.at = hips * (Vec3{they.body.size.hips.x + 0.75f, 8.1f, 0.55f} - rest),
                           .ahead = {-0.4f, 0.2f, 1},
                           .edge = {-0.7f, -0.7f, 0.1f},
                           .elbow = {1, 0.1f, -0.7f},
                           .fist = 0.5f});
}

void walk(Actor& they, float t) {
    // Only the left arm of the gait is used, as the right one holds the hammer.
    they.arm(Side::LEFT, walking(they, t).left);
    // Two bounces in each cycle, highest at t = 0.1 and 0.6. The value is the same at 0 and 1, so
    // the loop does not jump.
    shoulder(they, 0.1f * std::cos(2 * TAU * (t - 0.1f)));
}

void run(Actor& they, float t) {
    they.arm(Side::LEFT, running(they, t).left);
    shoulder(they, 0.2f * std::cos(2 * TAU * (t - 0.25f)));
}

Stance ready(const Body& body) {
    Stance s = at_ease(body);
    s.hips = {0, -0.7f, 0};
    s.hips_turn = {4, -20, 0};
    s.spine = {6, -6, 0};
    s.head = {-6, 24, 0};
    s.left_foot = {.move = {0.3f, 0, 1.3f}, .out = 8};
    s.right_foot = {.move = {-0.5f, 0, -1.2f}, .out = 34};
    s.right = {
        .at = {-1.4f, 9.3f, 3.1f}, .ahead = {-0.85f, 1, 0.15f}, .edge = {0.1f, -0.1f, 1}, .elbow = {-1, -0.8f, 0}};
    grip_below(s);
    return s;
}

// Down from above, into the ground.
void smash(Actor& they, float t) {
    // All begin as copies, so whatever is not set below stays as in ready().
    Stance start = ready(they.body), up = start, hit = start, deep = start;
    up.hips = {0, -0.2f, -0.5f};
    up.hips_turn = {-6, -8, 0};
    up.spine = {-22, -6, 0};
    up.head = {8, 12, 0};
    up.right = {.at = {-0.6f, 14.9f, 1.3f}, .ahead = {0, 0.45f, -1}, .edge = {0, 1, 0.4f}, .elbow = {-1, 0.2f, 0.4f}};
    grip_below(up);
    hit.hips = {0, -1.9f, 1};
    hit.hips_turn = {18, 6, 0};
    hit.spine = {34, 2, 0};
    hit.head = {-30, -6, 0};
    hit.left_foot.move = {0.5f, 0, 2.6f};
    hit.right_foot = {.move = {-0.5f, 0.6f, -0.9f}, .pitch = 34, .out = 20};
    hit.right = {.at = {-0.3f, 9, 4.5f}, .ahead = {0, 0.42f, 1}, .edge = {0, -1, 0.42f}, .elbow = {-1, -0.3f, 0}};
    grip_below(hit);
    deep = hit;
    deep.hips.y -= 0.25f;
    deep.spine.x += 3;
    Stances blow;
    // Times are shares of the move. The lift takes 0.32 and the blow only 0.13; then the body
    // sinks a little deeper, and the last stance equals the first, so the move ends where it
    // began.
    blow.add(0, start).add(0.32f, up, Ease::SOFT).add(0.45f, hit, Ease::SHARP).add(0.52f, deep, Ease::SOFT);
    blow.add(0.68f, hit).add(1, start);
    blow.apply(they, t);
}

// Round from the right, level.
void sweep(Actor& they, float t) {
    Stance start = ready(they.body), back = start, hit = start, past = start;
    back.hips = {-0.3f, -1, -0.4f};
    back.hips_turn = {2, -46, 0};
    back.spine = {4, -38, 0};
    // The head turns against hips and spine: -46 - 38 + 76 leaves -8, so the face stays to the
    // front while the body winds up.
    back.head = {-4, 76, 0};
    back.right = {
        .at = {-2.2f, 9.2f, 1.9f}, .ahead = {-1, 0.15f, 0.1f}, .edge = {0.1f, 0, 1}, .elbow = {-0.5f, -0.4f, -1}};
    grip_below(back);
    hit.hips = {0.2f, -1.2f, 0.6f};
    hit.hips_turn = {6, 12, 0};
    hit.spine = {10, 12, 0};
    hit.head = {-10, -20, 0};
    hit.right = {.at = {-0.4f, 9, 4.3f}, .ahead = {-0.1f, 0, 1}, .edge = {1, 0, 0.1f}, .elbow = {-1, -0.3f, 0}};
    grip_below(hit);
    past = hit;
    past.hips_turn = {4, 44, 0};
    past.spine = {4, 40, 0};
    past.head = {-6, -72, 0};
    past.right_foot = {.move = {-0.5f, 0.6f, -0.9f}, .pitch = 34, .out = 0};
    past.right = {
        .at = {1.2f, 9.3f, 3.2f}, .ahead = {1, 0.2f, 0.5f}, .edge = {0.5f, 0, -1}, .elbow = {-0.8f, -0.2f, 0.6f}};
    grip_below(past);
    Stances blow;
    blow.add(0, start).add(0.32f, back, Ease::SOFT).add(0.45f, hit, Ease::SHARP).add(0.57f, past, Ease::SOFT);
    // past is set a second time, which holds the end of the swing from 0.57 to 0.7.
    blow.add(0.7f, past).add(1, start);
    blow.apply(they, t);
}

}  // namespace

std::vector<Move> heavy_moves() {
    // The length stretches the shares used in the blows: the sweep hits at 0.45 * 0.97, about
    // 0.44.
    return {{.name = "heavy_stay", .length = 4, .loops = true, .pose = stay},
            {.name = "heavy_walk", .length = WALK_TIME, .loops = true, .speed = WALK_SPEED, .pose = walk},
            {.name = "heavy_run", .length = RUN_TIME, .loops = true, .speed = RUN_SPEED, .pose = run},
            {.name = "heavy_att01", .length = 1, .pose = smash},
            {.name = "heavy_att02", .length = 0.97f, .pose = sweep}};
}

}  // namespace assets
