// Without a weapon in the hands.
#include "assets/people/moves.h"

namespace assets {
namespace {

constexpr float SOLE = 1.2f;  // from the ankle to the ball of the foot

// Shifts the weight from one leg to the other, breathes, looks around, blinks.
void stay(Actor& they, float t) {
    float weight = wave(t), breath = wave(t, 0.1f, 2);
    they.hips({0.16f * weight, -0.12f - 0.03f * breath, 0}, {0, 2 * weight, -1.6f * weight});
    they.spine({1, -2 * weight, 2.4f * weight});
    they.breathe(breath);
    they.head({-1 + 1.5f * breath, 7 * wave(t, 0.12f), -1.5f * weight});
    they.blink(std::max(bump(t, 0.3f, 0.35f), bump(t, 0.82f, 0.87f)));
    they.foot(Side::LEFT, {.move = {0.15f, 0, 0.25f}, .out = 12});
    they.foot(Side::RIGHT, {.move = {-0.15f, 0, -0.15f}, .out = 12});
    float hang = wave(t, 0.2f, 2);
    they.arm(Side::LEFT, {.forward = 3 + 1.5f * hang, .aside = 15 + 1.2f * hang, .elbow = 16, .twist = 10});
    they.arm(Side::RIGHT, {.forward = 2 - 1.5f * hang, .aside = 15 + 1.2f * hang, .elbow = 18, .twist = 10});
}

void feet(Actor& they, const Stride& stride, float t) {
    for (Side side : {Side::LEFT, Side::RIGHT}) {
        Stride::Foot foot = stride.at(side == Side::LEFT ? t : t + 0.5f);
        they.foot(side, {.move = foot.move, .pitch = foot.pitch, .out = 5});
    }
}

void walk(Actor& they, float t) {
    Stride stride{.length = 14 * 0.76f, .lift = 1.1f, .ground = 0.56f, .roll = 32, .sole = SOLE};
    // Lowest when both feet are down, over the standing foot in between.
    they.hips({-0.14f * wave(t, -0.02f), -0.42f - 0.2f * std::cos(2 * TAU * t), 0},
              {3, 7 * std::cos(TAU * t), 2.5f * wave(t)});
    they.spine({2, -13 * std::cos(TAU * t), -3 * wave(t)});
    they.head({-3 + 1.5f * std::cos(2 * TAU * (t - 0.1f)), 5 * std::cos(TAU * t), 0});
    feet(they, stride, t);
    float swing = std::cos(TAU * (t - 0.03f));
    they.arm(Side::LEFT, {.forward = 4 - 28 * swing, .aside = 13, .elbow = 22 - 12 * swing, .twist = 8});
    they.arm(Side::RIGHT, {.forward = 4 + 28 * swing, .aside = 13, .elbow = 22 + 12 * swing, .twist = 8});
}

void run(Actor& they, float t) {
    Stride stride{.length = 40 * 0.5f, .lift = 2.1f, .ground = 0.29f, .roll = 48, .sole = SOLE};
    float step = 2 * TAU * (t - 0.15f);
    they.hips({0, -0.35f - 0.45f * std::cos(step), 0.1f}, {9, 10 * std::cos(TAU * t), 3 * wave(t)});
    they.spine({9, -22 * std::cos(TAU * t), -3 * wave(t)});
    they.head({-13 + 2 * std::cos(step), 11 * std::cos(TAU * t), 0});
    feet(they, stride, t);
    float swing = std::cos(TAU * (t - 0.04f));
    they.arm(Side::LEFT,
             {.forward = -5 - 48 * swing, .aside = 18, .elbow = 85 - 18 * swing, .twist = 0, .fist = 0.75f});
    they.arm(Side::RIGHT,
             {.forward = -5 + 48 * swing, .aside = 18, .elbow = 85 + 18 * swing, .twist = 0, .fist = 0.75f});
}

}  // namespace

std::vector<Move> base_moves() {
    return {{.name = "base_stay", .length = 4, .loops = true, .pose = stay},
            {.name = "base_walk", .length = 0.76f, .loops = true, .speed = 14, .pose = walk},
            {.name = "base_run", .length = 0.5f, .loops = true, .speed = 40, .pose = run}};
}

}  // namespace assets
