// With a staff, and what skills look like, whatever is in the hands.
#include "assets/people/gaits.h"
#include "assets/people/moves.h"
#include "assets/people/stances.h"

namespace assets {
namespace {

// ---- staff

// Its foot stands on the ground.
void staff_stay(Actor& they, float t) {
    Gait gait = standing(they, t);
    they.arm(Side::LEFT, gait.left);
    constexpr float BELOW_GRIP = 7.3f;
    // All leaning turns about this point. The grip is worked out from it along the staff, so a
    // lean moves the hand and leaves the foot where it is, at height 0.
    Vec3 foot{-they.body.size.shoulder - 1.9f, 0, 1.9f};
    float lean = 0.02f * wave(t, 0.2f);
    // Has to be of length 1, as it is multiplied by BELOW_GRIP. Without any lean the raw vector is
    // about 1.002 long, and the more it leans, the further the grip would slide along the staff.
    Vec3 ahead = normalized(Vec3{-0.05f + lean, 1, 0.04f});
    they.hold(Side::RIGHT,
              {.at = foot + ahead * BELOW_GRIP, .ahead = ahead, .edge = {0.1f, 0, 1}, .elbow = {-0.6f, 0, -1}});
}

// The left arm swings as the gait has it. The right one carries the staff and keeps 0.3 of its
// swing, around 6 instead of 0: 40 ahead becomes 18, 40 behind becomes -6. The rest of that arm is
// fixed, so that the staff stays calm.
void staff_run(Actor& they, float t) {
    Gait gait = running(they, t);
    they.arm(Side::LEFT, gait.left);
    Actor::Arm arm = gait.right;
    arm.forward = arm.forward * 0.3f + 6;
    arm.aside = 26;
    arm.elbow = 48;
    arm.fist = 1;
    they.arm(Side::RIGHT, arm);
}

// Both blows take this as their first and last key, so a change here moves the start and the end
// of each. The head turns back by the 16 that the hips turn, which keeps the face ahead.
Stance staff_ready(const Body& body) {
    Stance s = at_ease(body);
    s.hips = {0, -0.5f, 0};
    s.hips_turn = {2, 16, 0};
    s.head = {-2, -16, 0};
    s.left_foot = {.move = {0.4f, 0, -0.9f}, .out = 34};
    s.right_foot = {.move = {-0.2f, 0, 1}, .out = 4};
    s.right = {.at = {-2, 9.2f, 3}, .ahead = {0.2f, 1, 0.35f}, .edge = {0, -0.3f, 1}, .elbow = {-0.8f, -1, 0}};
    s.left = {
        .at = {2.6f, 9.6f, 2.6f}, .ahead = {-0.4f, 1, 0}, .edge = {0.2f, 0, 1}, .elbow = {0.8f, -1, 0}, .fist = 0.15f};
    return s;
}

// The lantern swings over the head and forward.
void staff_swing(Actor& they, float t) {
    // The other two begin as copies, so whatever isn't set below stays as in the ready stance. The
    // right foot is never set and thus stays put through the whole blow.
    Stance start = staff_ready(they.body), back = start, hit = start;
    back.hips_turn = {-4, -14, 0};
    back.spine = {-12, -20, 0};
    // Hips, spine and head turn against each other: -14 - 20 + 32 = -2 here, and 22 + 16 - 34 = 4
    // in the hit. So the face looks ahead while the trunk winds up and unwinds; a change to one
    // needs a change to another.
    back.head = {6, 32, 0};
    back.right = {
        .at = {-2.4f, 12.2f, 0.6f}, .ahead = {-0.1f, 0.9f, -1}, .edge = {0, 1, 0.8f}, .elbow = {-1, -0.2f, 0}};
    // Just the place changes; the directions and the loose fist of 0.15 stay those of the ready
    // stance.
    back.left.at = {1.8f, 10.8f, 4};
    hit.hips = {0, -1, 0.9f};
    hit.hips_turn = {8, 22, 0};
    hit.spine = {16, 16, 0};
    hit.head = {-18, -34, 0};
    hit.left_foot.pitch = 26;
    // Added to what the ready stance has: {0.4, 0, -0.9} becomes {0.4, 0.5, -0.6}, so the rear
    // foot lifts and follows as the hips go forward.
    hit.left_foot.move += Vec3{0, 0.5f, 0.3f};
    hit.right = {.at = {-0.8f, 10.6f, 4.8f}, .ahead = {0.05f, 0.4f, 1}, .edge = {0, -1, 0.4f}, .elbow = {-1, -0.6f, 0}};
    hit.left = {
        .at = {3.4f, 9, -0.8f}, .ahead = {0, 0.4f, 1}, .edge = {0.5f, -1, 0}, .elbow = {0.5f, 0, -1}, .fist = 0.2f};
    Stances blow;
    // The same stance at 0.45 and 0.64 holds the blow for a moment. In a clip of 0.87 seconds,
    // winding up takes 0.26, the strike 0.13 and the hold about 0.17.
    blow.add(0, start).add(0.3f, back, Ease::SOFT).add(0.45f, hit, Ease::SHARP).add(0.64f, hit).add(1, start);
    blow.apply(they, t);
}

// Lifted high, then pushed forward with both arms.
void staff_push(Actor& they, float t) {
    Stance start = staff_ready(they.body), up = start, hit = start;
    up.hips = {0, -0.1f, -0.2f};
    up.spine = {-12, 0, 0};
    // The hips keep their turn of 16 from the ready stance, so -14 is enough here to look ahead.
    // In the hit, 10 + 6 - 16 comes to 0.
    up.head = {-8, -14, 0};
    up.right = {.at = {-1.8f, 13.2f, 2.4f}, .ahead = {0.1f, 1, 0}, .edge = {0, 0, 1}, .elbow = {-1, -0.4f, 0}};
    up.left = {
        .at = {2.4f, 12.6f, 2.6f}, .ahead = {-0.4f, 1, 0}, .edge = {0, 0.4f, 1}, .elbow = {1, -0.4f, 0}, .fist = 0};
    hit.hips = {0, -1, 1};
    hit.hips_turn = {8, 10, 0};
    hit.spine = {10, 6, 0};
    hit.head = {-14, -16, 0};
    hit.left_foot.pitch = 26;
    hit.left_foot.move += Vec3{0, 0.5f, 0.3f};
    hit.right = {.at = {-1.4f, 10.6f, 5.4f}, .ahead = {0.1f, 1, 0.25f}, .edge = {0, -0.2f, 1}, .elbow = {-1, -0.6f, 0}};
    hit.left = {
        .at = {1.5f, 11, 5.4f}, .ahead = {-1, 0.5f, 0}, .edge = {0, 1, 0.35f}, .elbow = {1, -0.5f, 0}, .fist = 0};
    Stances blow;
    blow.add(0, start).add(0.3f, up, Ease::SOFT).add(0.45f, hit, Ease::SHARP).add(0.66f, hit).add(1, start);
    blow.apply(they, t);
}

// ---- skills; whatever is in the hands must not get in the way

// The right hand does what the left one does.
void mirror_hand(Stance& stance) {
    // The plane between left and right is x = 0, so places and directions alike change just the
    // sign of x.
    auto across = [](Vec3 v) { return Vec3{-v.x, v.y, v.z}; };
    const Stance::Hand& left = stance.left;
    // Replaces the whole right hand, so the left one has to be complete before the call. The fist
    // is at least 0.8, to keep its grip on a weapon: a left fist of 0 or 0.4 gives 0.8, one of 1
    // stays 1.
    stance.right = {across(left.at), across(left.ahead), across(left.edge), across(left.elbow),
                    std::max(0.8f, left.fist)};
}

void bless(Actor& they, float t) {
    Stance calm = at_ease(they.body), gather = calm, up = calm;
    gather.hips = {0, -1, 0};
    gather.spine = {20, 0, 0};
    gather.head = {14, 0, 0};
    gather.left = {.at = {1.2f, 9.4f, 3.1f},
                   .ahead = {0.6f, 1, 0.3f},
                   .edge = {-0.5f, 0, 0.8f},
                   .elbow = {1, -0.6f, 0},
                   .fist = 0.4f};
    mirror_hand(gather);
    // No other key sets this: the eyes close on the way to 0.3 and are back to those of the calm
    // stance at 0.52.
    gather.blink = 1;
    up.hips = {0, 0.12f, 0.1f};
    up.spine = {-14, 0, 0};
    up.head = {-14, 0, 0};
    up.left_foot.pitch = up.right_foot.pitch = 12;
    // Both feet go up while they tip, on top of where the calm stance has them, so that the body
    // rises onto its toes.
    up.left_foot.move += Vec3{0, 0.25f, 0};
    up.right_foot.move += Vec3{0, 0.25f, 0};
    up.left = {.at = {3.4f, 14.9f, 1.6f},
               .ahead = {0.5f, 0.8f, -0.2f},
               .edge = {0.1f, 0.4f, 1},
               .elbow = {1, -0.3f, 0},
               .fist = 0};
    mirror_hand(up);
    Stances cast;
    cast.add(0, calm).add(0.3f, gather).add(0.52f, up, Ease::SHARP).add(0.75f, up).add(1, calm);
    cast.apply(they, t);
}

void throw_ahead(Actor& they, float t) {
    Stance calm = at_ease(they.body), back = calm, push = calm;
    back.hips = {0, -0.9f, -0.8f};
    back.hips_turn = {0, -30, 0};
    back.spine = {-4, -24, 0};
    // Makes up for the -30 of the hips and the -24 of the spine, so that the eyes stay on where
    // the throw goes.
    back.head = {-2, 50, 0};
    back.left_foot.move = {0.3f, 0, 1.2f};
    back.right_foot = {.move = {-0.4f, 0, -1.2f}, .out = 36};
    back.right = {
        .at = {-3, 10.8f, 0.2f}, .ahead = {-0.4f, 1, -0.3f}, .edge = {0, 0.3f, 1}, .elbow = {-1, -0.4f, -0.5f}};
    back.left = {
        .at = {0.2f, 10, 3.6f}, .ahead = {0.4f, 1, 0.2f}, .edge = {-0.6f, 0, 1}, .elbow = {1, -0.5f, 0}, .fist = 0.3f};
    // From -0.8 to 0.9, the hips go 1.7 forward between 0.4 and 0.55, which is 0.15 seconds in a
    // clip of one second. The left foot slides along by 0.6.
    push.hips = {0, -1.1f, 0.9f};
    push.hips_turn = {8, 14, 0};
    push.spine = {10, 10, 0};
    push.head = {-14, -20, 0};
    push.left_foot.move = {0.3f, 0, 1.8f};
    push.right_foot = {.move = {-0.3f, 0.6f, -0.9f}, .pitch = 32, .out = 20};
    push.left = {
        .at = {1.6f, 11.4f, 5.3f}, .ahead = {0.3f, 1, 0.2f}, .edge = {0, 0.3f, 1}, .elbow = {1, -0.5f, 0}, .fist = 0};
    // Here the hands part ways in one thing: the left one opens to 0, the right one stays closed
    // at 0.8. While winding up, each has its own place, so nothing is mirrored there.
    mirror_hand(push);
    Stances cast;
    cast.add(0, calm).add(0.4f, back, Ease::SOFT).add(0.55f, push, Ease::SHARP).add(0.74f, push).add(1, calm);
    cast.apply(they, t);
}

void strike_ground(Actor& they, float t) {
    Stance calm = at_ease(they.body), up = calm, hit = calm;
    up.hips = {0, 0.1f, 0};
    up.spine = {-20, 0, 0};
    up.head = {6, 0, 0};
    up.left_foot.move = {0.3f, 0, 0.8f};
    up.left = {.at = {1.6f, 15.2f, 1}, .ahead = {0.5f, 0.8f, -0.8f}, .edge = {0, 0.8f, 0.8f}, .elbow = {1, 0.2f, 0.4f}};
    mirror_hand(up);
    // So deep that the feet must spread: the left one goes ahead, the right one far back, tipped
    // onto its toes.
    hit.hips = {0, -3.7f, 0.4f};
    hit.hips_turn = {22, 0, 0};
    hit.spine = {42, 0, 0};
    // Takes back part of the bend: 22 + 42 - 34 leaves 30, so the face looks at the ground ahead
    // and not straight down.
    hit.head = {-34, 0, 0};
    hit.left_foot.move = {0.5f, 0, 1.6f};
    hit.right_foot = {.move = {-0.4f, 0.75f, -1.9f}, .pitch = 58, .out = 6};
    hit.left = {.at = {1.1f, 8.1f, 4.6f}, .ahead = {0.5f, 0.9f, 0.5f}, .edge = {0, -0.6f, 1}, .elbow = {1, 0, 0}};
    mirror_hand(hit);
    Stances cast;
    cast.add(0, calm).add(0.4f, up, Ease::SOFT).add(0.55f, hit, Ease::SHARP).add(0.76f, hit).add(1, calm);
    cast.apply(they, t);
}

// Once around, with the arms spread.
void whirl(Actor& they, float t) {
    Stance calm = at_ease(they.body), wind = calm, spread = calm;
    wind.hips = {0, -1.1f, 0};
    // Winds up against the spin, which goes the positive way; the head turns back by 30 to look
    // ahead until it starts.
    wind.spine = {6, -34, 0};
    wind.head = {-4, 30, 0};
    wind.left = {.at = {0.2f, 9.6f, 3.6f},
                 .ahead = {0.3f, 1, 0.2f},
                 .edge = {-0.6f, 0, 1},
                 .elbow = {1, -0.5f, 0},
                 .fist = 0.6f};
    wind.right = {
        .at = {-3.8f, 8.8f, -0.4f}, .ahead = {-0.8f, 0.6f, 0.2f}, .edge = {0, -1, 0.2f}, .elbow = {-0.5f, 0, -1}};
    spread.hips = {0, -0.4f, 0};
    spread.spine = {2, 12, 0};
    spread.left = {.at = {6.1f, 11, 0.4f},
                   .ahead = {0.7f, 0.8f, 0},
                   .edge = {0.8f, -0.7f, 0},
                   .elbow = {0, -1, -0.4f},
                   .fist = 0.2f};
    mirror_hand(spread);
    Stances cast;
    cast.add(0, calm).add(0.25f, wind, Ease::SOFT).add(0.42f, spread, Ease::SHARP).add(0.72f, spread).add(1, calm);
    cast.apply(they, t);
    // All of them turns, so that the feet go along.
    they.pose.turn("Bip01", {0, 360 * smooth_step(0.25f, 0.84f, t), 0});
}

}  // namespace

// Each pose function gets its time as a share of the whole, from 0 to 1, and the length alone
// makes seconds of it. A longer blow therefore keeps its proportions. The run takes length and
// speed from the gait, so that its steps fit the ground covered.
std::vector<Move> staff_moves() {
    return {{.name = "staff_stay", .length = 4, .loops = true, .pose = staff_stay},
            {.name = "staff_run", .length = RUN_TIME, .loops = true, .speed = RUN_SPEED, .pose = staff_run},
            {.name = "staff_att01", .length = 0.87f, .pose = staff_swing},
            {.name = "staff_att02", .length = 0.93f, .pose = staff_push}};
}

// None of these loops: each starts and ends at ease, so that it can follow any calm stance. The
// name is also that of the file, after the letter of the body.
std::vector<Move> cast_moves() {
    return {{.name = "cast_self", .length = 1.2f, .pose = bless},
            {.name = "cast_throw", .length = 1, .pose = throw_ahead},
            {.name = "cast_ground", .length = 1.1f, .pose = strike_ground},
            {.name = "cast_spin", .length = 1.1f, .pose = whirl}};
}

}  // namespace assets
