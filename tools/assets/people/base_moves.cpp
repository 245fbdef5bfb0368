// Standing and going without a weapon in the hands; with one, only the arms differ.
#include "assets/people/gaits.h"
#include "assets/people/moves.h"

namespace assets {
namespace {

constexpr float SOLE = 1.2f;  // from the ankle to the ball of the foot

void stay(Actor& they, float t) {
    Gait hanging = standing(they, t);
    they.arm(Side::LEFT, hanging.left);
    they.arm(Side::RIGHT, hanging.right);
}

void swing_arms(Actor& they, const Gait& gait) {
    they.arm(Side::LEFT, gait.left);
    they.arm(Side::RIGHT, gait.right);
}

void walk(Actor& they, float t) { swing_arms(they, walking(they, t)); }
void run(Actor& they, float t) { swing_arms(they, running(they, t)); }

void feet(Actor& they, const Stride& stride, float t) {
    for (Side side : {Side::LEFT, Side::RIGHT}) {
        // The right foot does the same half a cycle later.
        Stride::Foot foot = stride.at(side == Side::LEFT ? t : t + 0.5f);
        they.foot(side, {.move = foot.move, .pitch = foot.pitch, .out = 5});
    }
}

}  // namespace

// Poses everything but the arms and hands those back, so that a move with a weapon can use one of
// them and put the other elsewhere. The sideways lean mostly evens out on its way up: for a weight
// of 1, hips, spine and head roll by -1.6 + 2.4 - 1.5 = -0.7.
Gait standing(Actor& they, float t) {
    float weight = wave(t), breath = wave(t, 0.1f, 2);
    they.hips({0.16f * weight, -0.12f - 0.03f * breath, 0}, {0, 2 * weight, -1.6f * weight});
    they.spine({1, -2 * weight, 2.4f * weight});
    they.breathe(breath);
    they.head({-1 + 1.5f * breath, 7 * wave(t, 0.12f), -1.5f * weight});
    they.blink(std::max(bump(t, 0.3f, 0.35f), bump(t, 0.82f, 0.87f)));
    they.foot(Side::LEFT, {.move = {0.15f, 0, 0.25f}, .out = 12});
    they.foot(Side::RIGHT, {.move = {-0.15f, 0, -0.15f}, .out = 12});
    float hang = wave(t, 0.2f, 2), aside = (they.body.woman() ? 22.f : 16.f) + 1.2f * hang;
    return {.left = {.forward = 3 + 1.5f * hang, .aside = aside, .elbow = 18, .twist = 10},
            .right = {.forward = 2 - 1.5f * hang, .aside = aside, .elbow = 20, .twist = 10}};
}

Gait walking(Actor& they, float t) {
    // The length is speed times time, the same two that base_moves gives the move, so that a foot
    // on the ground doesn't slide. Each foot is down for 0.56 of the cycle, which leaves both down
    // for 2 * 0.56 - 1 = 0.12 of it.
    Stride stride{.length = WALK_SPEED * WALK_TIME, .lift = 1.1f, .ground = 0.56f, .roll = 32, .sole = SOLE};
    float swing = std::cos(TAU * t), step = std::cos(2 * TAU * t);
    // Lowest when both feet are down, over the standing foot in between.
    they.hips({-0.14f * wave(t, -0.02f), -0.42f - 0.2f * step, 0}, {3, 7 * swing, 2.5f * wave(t)});
    // Turns against the hips: 7 - 13 + 5 = -1 at the start, so the face looks ahead while the
    // shoulders swing.
    they.spine({2, -13 * swing, -3 * wave(t)});
    they.head({-3 + 1.5f * std::cos(2 * TAU * (t - 0.1f)), 5 * swing, 0});
    feet(they, stride, t);
    // The arms lag by 0.03 of a cycle. At late = 1 the left one is at -24 with its elbow at 10,
    // the right one at 32 with 34.
    float late = std::cos(TAU * (t - 0.03f)), aside = they.body.woman() ? 19.f : 14.f;
    return {.left = {.forward = 4 - 28 * late, .aside = aside, .elbow = 22 - 12 * late, .twist = 8},
            .right = {.forward = 4 + 28 * late, .aside = aside, .elbow = 22 + 12 * late, .twist = 8}};
}

Gait running(Actor& they, float t) {
    // Each foot is down for less than half the cycle, so both are in the air for 1 - 2 * 0.29 =
    // 0.42 of it.
    Stride stride{.length = RUN_SPEED * RUN_TIME, .lift = 2.1f, .ground = 0.29f, .roll = 48, .sole = SOLE};
    float swing = std::cos(TAU * t), step = std::cos(2 * TAU * (t - 0.15f));
    they.hips({0, -0.45f - 0.42f * step, 0.1f}, {9, 10 * swing, 3 * wave(t)});
    they.spine({9, -22 * swing, -3 * wave(t)});
    they.head({-13 + 2 * step, 11 * swing, 0});
    feet(they, stride, t);
    float late = std::cos(TAU * (t - 0.04f));
    return {.left = {.forward = -5 - 48 * late, .aside = 18, .elbow = 85 - 18 * late, .twist = 0, .fist = 0.75f},
            .right = {.forward = -5 + 48 * late, .aside = 18, .elbow = 85 + 18 * late, .twist = 0, .fist = 0.75f}};
}

std::vector<Move> base_moves() {
    return {{.name = "base_stay", .length = 4, .loops = true, .pose = stay},
            {.name = "base_walk", .length = WALK_TIME, .loops = true, .speed = WALK_SPEED, .pose = walk},
            {.name = "base_run", .length = RUN_TIME, .loops = true, .speed = RUN_SPEED, .pose = run}};
}

}  // namespace assets
