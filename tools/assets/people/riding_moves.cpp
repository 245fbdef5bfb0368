// On the hover board, which floats, and on the motorbike.
#include "assets/people/gaits.h"
#include "assets/people/moves.h"
#include "assets/people/stances.h"

namespace assets {
namespace {

constexpr float FLOATS = 4;  // above the ground

// Sideways on the board, which goes up and down; `speed` is 0 or 1.
void on_board(Actor& they, float t, float speed) {
    float bob = 0.35f * wave(t), roll = 4 * wave(t, 0.3f);
    they.pose.move("board_slot", {0, FLOATS + bob, 0});
    they.pose.turn("board_slot", {-4 * speed + 1.5f * wave(t, 0.15f), 0, roll});

    // Knees and arms follow late.
    float late = wave(t, 0.1f);
    Stance s = at_ease(they.body);
    s.hips = {0, -0.9f - 0.7f * speed - 0.18f * late, 0.1f - 0.2f * speed};
    s.hips_turn = {6 + 6 * speed, -58, roll * 0.4f};
    s.spine = {8 + 10 * speed, 14, -roll * 0.6f};
    s.head = {-8 - 10 * speed, 44, 0};
    s.left = {.at = {2.9f, 9.7f + 0.3f * late, 4.2f},
              .ahead = {-0.6f, 0.4f, 0.4f},
              .edge = {0.6f, -0.3f, 1},
              .elbow = {0, -1, -0.5f},
              .fist = 0.15f};
    s.right = {.at = {-3.4f, 9.3f - 0.3f * late, -2.6f},
               .ahead = {-0.6f, 0.4f, 0.4f},
               .edge = {-0.7f, -0.3f, -1},
               .elbow = {0, -1, -0.5f},
               .fist = 0.15f};
    s.blink = std::max(bump(t, 0.4f, 0.46f), 0.f);
    apply(s, they);
    // On the turned leaf: one foot ahead, one behind, both across.
    they.foot(Side::LEFT, {.move = {-they.body.ankle.x - 0.1f, 0, 1.9f}, .out = -52});
    they.foot(Side::RIGHT, {.move = {they.body.ankle.x - 0.1f, 0, -1.7f}, .out = 72});
    // And all of them stands up there.
    they.pose.move("Bip01", {0, FLOATS + bob + 0.35f, 0});
}

void board_stay(Actor& they, float t) { on_board(they, t, 0); }
void board_run(Actor& they, float t) { on_board(they, t, 1); }

// The seat is 7 above the ground on which the feet would stand.
void on_bike(Actor& they, float t, float speed) {
    constexpr float SEAT = 7;
    float shake = 0.05f * speed * wave(t, 0, 4), breath = wave(t, 0.1f);
    they.hips({0, SEAT + 0.75f - 7.6f + shake, 0}, {2 + 6 * speed, 0, 0});
    they.spine({10 + 12 * speed, 0, 0});
    they.breathe(breath);
    they.head({-10 - 14 * speed, 8 * wave(t) * (1 - speed), 0});
    they.blink(bump(t, 0.4f, 0.46f));
    for (Side side : {Side::LEFT, Side::RIGHT}) {
        float sign = side == Side::LEFT ? 1.f : -1.f;
        they.foot(side, {.move = {0.35f * sign, 2.6f, 2.5f}, .pitch = 0, .out = 8});
        they.hold(side, {.at = {2.15f * sign, 10.1f + shake, 5},
                         .ahead = {-sign, 0.12f, 0.25f},
                         .edge = {0, -0.3f, 1},
                         .elbow = {sign, -0.7f, -0.2f}});
    }
}

void bike_stay(Actor& they, float t) { on_bike(they, t, 0); }
void bike_run(Actor& they, float t) { on_bike(they, t, 1); }

}  // namespace

std::vector<Move> riding_moves() {
    return {{.name = "board_stay", .length = 3, .loops = true, .pose = board_stay},
            {.name = "board_run", .length = 1.6f, .loops = true, .speed = RUN_SPEED, .pose = board_run},
            {.name = "bike_stay", .length = 3, .loops = true, .pose = bike_stay},
            {.name = "bike_run", .length = 1, .loops = true, .speed = RUN_SPEED, .pose = bike_run}};
}

}  // namespace assets
