// Blows without a weapon, and what everybody suffers.
#include "assets/people/moves.h"
#include "assets/people/stances.h"

namespace assets {
namespace {

// Fists in front of the chest, one foot ahead.
Stance guard(const Body& body) {
    // Whatever isn't set below keeps its value from at_ease, which fits the given body. The blows
    // in turn start from this stance.
    Stance s = at_ease(body);
    s.hips = {0, -0.75f, 0};
    s.hips_turn = {4, -18, 0};
    s.spine = {6, -6, 0};
    s.head = {-6, 22, 0};
    // Braces replace a foot or an arm as a whole: fields left out fall back to their defaults, not
    // to those of at_ease. Assigning a single field, as the blows often do, keeps the rest.
    s.left_foot = {.move = {0.2f, 0, 1.3f}, .out = 6};
    s.right_foot = {.move = {-0.5f, 0, -1.2f}, .out = 32};
    s.left = {.at = {1.3f, 10.4f, 3.2f}, .ahead = {-0.5f, 1, 0.1f}, .edge = {-0.2f, 0.1f, 1}, .elbow = {0.7f, -1, 0}};
    s.right = {.at = {-1.3f, 10.2f, 2.4f}, .ahead = {0.5f, 1, 0.1f}, .edge = {0.2f, 0.1f, 1}, .elbow = {-0.7f, -1, 0}};
    return s;
}

// A straight blow with the right.
void punch(Actor& they, float t) {
    // The head turns against hips and spine to keep the face on the opponent. In back they add up
    // to -64 degrees and the head has 54; in hit they make 56 and the head has -44. Whoever
    // changes one of the three has to adjust the others.
    Stance ready = guard(they.body), back = ready, hit = ready;
    back.hips = {-0.1f, -0.95f, -0.5f};
    back.hips_turn = {2, -42, 0};
    back.spine = {0, -22, 0};
    back.head = {-3, 54, 0};
    back.right.at = {-2.3f, 9.9f, 0.4f};
    back.right.elbow = {-0.6f, -0.4f, -1};
    hit.hips = {0.15f, -1, 0.95f};
    hit.hips_turn = {9, 30, 0};
    hit.spine = {8, 26, 0};
    hit.head = {-14, -44, 0};
    hit.right_foot.pitch = 32;
    // Added to the place in guard: the rear foot comes from -1.2 to -0.75 and rises by 0.62, which
    // goes with the pitch, as the heel leaves the ground.
    hit.right_foot.move += Vec3{0.2f, 0.62f, 0.45f};
    hit.right = {.at = {-0.7f, 10.9f, 5.6f}, .ahead = {1, 0.2f, 0}, .edge = {0, 0, 1}, .elbow = {-1, -0.4f, 0}};
    hit.left.at = {1.7f, 9.6f, 1.4f};
    Stances blow;
    // Times are shares of the move. The fist shoots forward between 0.28 and 0.44, about 0.12 of
    // 0.73 seconds. Adding hit twice holds it for a moment, and ready at both ends lets blows
    // follow each other without a jump.
    blow.add(0, ready).add(0.28f, back, Ease::SOFT).add(0.44f, hit, Ease::SHARP).add(0.56f, hit).add(1, ready);
    blow.apply(they, t);
}

// A swing from the side with the left, then the right from below.
void hooks(Actor& they, float t) {
    Stance ready = guard(they.body), back = ready, hook = ready, low = ready, up = ready;
    back.hips_turn = {3, 6, 0};
    back.spine = {4, 24, 4};
    back.head = {-4, -26, 0};
    back.left = {.at = {3.6f, 10, 1}, .ahead = {0, 1, 0.2f}, .edge = {0.4f, 0, 1}, .elbow = {1, -0.3f, -0.6f}};
    hook.hips = {0, -0.9f, 0.5f};
    hook.hips_turn = {5, -42, 0};
    hook.spine = {7, -34, 0};
    hook.head = {-8, 66, 0};
    hook.left = {.at = {0.2f, 10.8f, 4.4f}, .ahead = {0, 1, 0}, .edge = {-1, 0, 0.5f}, .elbow = {1, 0.1f, 0}};
    // Copied only once hook is complete, so the left arm stays out while the hips sink and the
    // right fist drops for the next blow.
    low = hook;
    low.hips = {-0.1f, -1.5f, 0.4f};
    low.right = {.at = {-2, 7.6f, 1.2f}, .ahead = {-1, 0.3f, 0}, .edge = {0, 0.3f, 1}, .elbow = {-0.3f, -0.2f, -1}};
    // This one starts from ready, so the left returns to its guard. The force seems to come from
    // below: the hips rise from -1.5 to -0.15 and the fist from 7.6 to 13.2.
    up.hips = {0.1f, -0.15f, 1};
    up.hips_turn = {-4, 26, 0};
    up.spine = {-10, 22, 0};
    up.head = {-2, -42, 0};
    up.right_foot.pitch = 40;
    up.right_foot.move += Vec3{0.2f, 0.75f, 0.5f};
    up.right = {.at = {-0.4f, 13.2f, 4.2f}, .ahead = {-1, 0, 0.2f}, .edge = {0, 1, 0.2f}, .elbow = {-0.4f, -1, 0.2f}};
    Stances blows;
    // With a length of 0.9 seconds the first blow lands after about 0.24 and the second, at 0.47,
    // after about 0.42.
    blows.add(0, ready).add(0.14f, back, Ease::SOFT).add(0.27f, hook, Ease::SHARP).add(0.36f, low);
    blows.add(0.47f, up, Ease::SHARP).add(0.6f, up).add(1, ready);
    blows.apply(they, t);
}

// The right leg.
void kick(Actor& they, float t) {
    Stance ready = guard(they.body), knee = ready, hit = ready;
    // The hips move over to the left, above the leg that has to carry everything once the right
    // foot is up.
    knee.hips = {0.75f, -0.45f, 0.9f};
    knee.hips_turn = {-8, 10, -4};
    knee.spine = {8, -8, 4};
    knee.head = {0, 0, 0};
    // Changes nothing but the angle: the standing foot keeps its place from guard and turns
    // outwards.
    knee.left_foot.out = 30;
    knee.right_foot = {.move = {0.2f, 3.6f, 1.4f}, .pitch = 20, .out = 0};
    // Has to follow the last change to knee. It takes over the standing foot, which therefore
    // doesn't slide during the kick.
    hit = knee;
    hit.hips = {0.85f, -0.2f, 1.1f};
    // The hips lean back by 24 degrees, the spine bends forward by 14 and the head by 8, so the
    // head stays almost upright, at -2.
    hit.hips_turn = {-24, 24, -6};
    hit.spine = {14, -14, 4};
    hit.head = {8, -6, 0};
    hit.right_foot = {.move = {0.9f, 6.1f, 6.2f}, .pitch = -52, .out = 0};
    hit.left.at = {2.6f, 9.6f, 1.2f};
    hit.right = {.at = {-3.1f, 8.8f, -0.6f}, .ahead = {0, 0.6f, 1}, .edge = {-0.5f, -1, 0}, .elbow = {-0.6f, 0, -1}};
    Stances blow;
    // Passes through knee on the way out and again on the way back, so the leg is folded before
    // the foot goes down.
    blow.add(0, ready)
        .add(0.3f, knee, Ease::SOFT)
        .add(0.45f, hit, Ease::SHARP)
        .add(0.56f, hit)
        .add(0.72f, knee)
        .add(1, ready);
    blow.apply(they, t);
}

// Starts and ends in at_ease, not in guard, as does the calm pose of die.
void shock(Actor& they, float t) {
    Stance calm = at_ease(they.body), hit = calm;
    hit.hips = {0, -0.55f, -0.9f};
    hit.hips_turn = {-10, 8, 0};
    hit.spine = {-16, 12, 4};
    hit.head = {26, -6, -8};
    // Offsets are added to the calm pose instead of replacing it, so they suit bodies whose feet
    // and hands rest elsewhere.
    hit.right_foot.move += Vec3{-0.2f, 0, -1};
    hit.left.at += Vec3{0.9f, 2.4f, 1.6f};
    hit.right.at += Vec3{-0.9f, 2, 1.9f};
    hit.right.ahead = {-0.6f, 0.8f, 0.6f};
    hit.left.fist = hit.right.fist = 0.1f;
    hit.blink = 1;
    Stances pain;
    pain.add(0, calm).add(0.22f, hit, Ease::SOFT).add(0.4f, hit).add(1, calm);
    pain.apply(they, t);
}

// Stumbles, sits down hard, and lies there with arms spread.
void die(Actor& they, float t) {
    // The poses build on each other: sit copies hit, down copies sit and rebound copies down. Each
    // copy has to wait until its source is complete, and a change to an early pose reaches the
    // later ones unless they set that field themselves.
    Stance calm = at_ease(they.body), hit = calm, sit = calm, down = calm;
    hit.hips = {0, -0.7f, -1.1f};
    hit.hips_turn = {-14, 0, 0};
    hit.spine = {-14, 0, 0};
    hit.head = {24, 0, 0};
    hit.left_foot.move += Vec3{0, 0, 0.5f};
    hit.right_foot.move += Vec3{0, 0, -1.2f};
    hit.left.at += Vec3{1.2f, 3.4f, 1.6f};
    hit.right.at += Vec3{-1.2f, 3.4f, 1.6f};
    hit.left.fist = hit.right.fist = 0;
    hit.blink = 1;
    // Keeps the raised arms, the open hands and the closed eyes; hips, spine, head and feet are
    // set anew.
    sit = hit;
    sit.hips = {0, -6, -3};
    sit.hips_turn = {-34, 0, 0};
    sit.spine = {30, 0, 0};
    sit.head = {12, 0, 0};
    sit.left_foot = {.move = {0.7f, 0, 2.5f}, .pitch = -35, .out = 16};
    sit.right_foot = {.move = {-0.7f, 0, 2.2f}, .pitch = -35, .out = 16};
    down = sit;
    down.hips = {0, -6.1f, -2.6f};
    down.hips_turn = {-86, 0, 0};
    down.spine = {-4, 0, 0};
    down.head = {24, 0, 10};
    down.left_foot = {.move = {1.2f, 0, 3.2f}, .pitch = -62, .out = 30};
    down.right_foot = {.move = {-1, 0, 2.5f}, .pitch = -50, .out = 26};
    // The arms are replaced as a whole, so the fist has to be given again here. The eyes stay
    // closed, as blink still comes from hit.
    down.left = {
        .at = {5.6f, 12.6f, -0.7f}, .ahead = {0, 1, 0}, .edge = {1, 0.3f, 0}, .elbow = {0, -1, -0.3f}, .fist = 0.2f};
    down.right = {
        .at = {-5.2f, 10, -0.7f}, .ahead = {0, 1, 0}, .edge = {-1, -0.2f, 0}, .elbow = {0, -1, -0.3f}, .fist = 0.2f};
    // The body bounces by 0.5, from -6.1 to -5.6, and the head tips 12 degrees further, to 36.
    Stance rebound = down;
    rebound.hips.y += 0.5f;
    rebound.head.x += 12;
    Stances fall;
    fall.add(0, calm).add(0.16f, hit, Ease::SOFT).add(0.4f, sit, Ease::SHARP).add(0.47f, sit);
    // Ends in down and never goes back to calm: the dead stay where they fell. The last pose is
    // reached at 0.88, before the move is over.
    fall.add(0.7f, down, Ease::SHARP).add(0.78f, rebound, Ease::SOFT).add(0.88f, down, Ease::SHARP);
    fall.apply(they, t);
}

}  // namespace

// The poses know only shares of the time, so a different length makes a move faster or slower
// without touching its stances.
std::vector<Move> fist_moves() {
    return {{.name = "base_att01", .length = 0.73f, .pose = punch},
            {.name = "base_att02", .length = 0.9f, .pose = hooks},
            {.name = "base_att03", .length = 0.83f, .pose = kick},
            {.name = "base_shock", .length = 0.5f, .pose = shock},
            {.name = "base_die", .length = 1.4f, .pose = die}};
}

}  // namespace assets
