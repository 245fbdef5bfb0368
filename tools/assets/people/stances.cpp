/*
 * Poses a figure from a few stances set at given times. at() looks up the two keys around a moment
 * and mixes them part by part, bent by the ease of the later one. apply() puts a stance on the
 * Actor, body first and hands last, because the hands are placed from the chest as it is bent by
 * then.
 */
#include "assets/people/stances.h"

namespace assets {
namespace {

using engine::mix;

Stance::Hand mix(const Stance::Hand& a, const Stance::Hand& b, float t) {
    // Directions are made equally long before mixing, so a longer one doesn't weigh more, and
    // again afterwards. Exact opposites must not follow each other, as they cancel out halfway.
    return {mix(a.at, b.at, t), normalized(mix(normalized(a.ahead), normalized(b.ahead), t)),
            normalized(mix(normalized(a.edge), normalized(b.edge), t)), mix(a.elbow, b.elbow, t),
            mix(a.fist, b.fist, t)};
}

Actor::Step mix(const Actor::Step& a, const Actor::Step& b, float t) {
    return {mix(a.move, b.move, t), mix(a.pitch, b.pitch, t), mix(a.out, b.out, t)};
}

void apply(const Stance::Hand& hand, Actor& they, Side side) {
    // Bent as the chest is, but not turned to the side.
    Placement chest = they.pose.placement("Bip01_Spine2");
    // Takes the shortest turn from upright to the chest's own up, which keeps the lean but drops
    // the twist. A stance can thus turn hips and spine without dragging the hands sideways.
    chest = Placement::turned(Quat::between({0, 1, 0}, normalized(chest.y))).at(chest.origin);
    // Hands are given as places on the resting figure. Taking off the resting chest leaves an
    // offset that moves with the real one; unbent and unmoved, the hand lands exactly at hand.at.
    Vec3 rest = they.pose.rig().place("Bip01_Spine2");
    they.hold(side, {.at = chest * (hand.at - rest),
                     .ahead = chest.direction(hand.ahead),
                     .edge = chest.direction(hand.edge),
                     .elbow = chest.direction(hand.elbow),
                     .fist = hand.fist});
}

}  // namespace

Stance at_ease(const Body& body) {
    float out = body.size.shoulder + (body.woman() ? 1.75f : 1.4f);
    Stance stance{.hips = {0, -0.15f, 0}};
    stance.left_foot = {.move = {0.15f, 0, 0.3f}, .out = 12};
    stance.right_foot = {.move = {-0.15f, 0, -0.2f}, .out = 12};
    stance.left = {.at = {out, 5.9f, 0.8f},
                   .ahead = {-0.1f, 0.8f, 0.7f},
                   .edge = {0, -0.7f, 0.8f},
                   .elbow = {0.5f, 0, -1},
                   .fist = 0.35f};
    stance.right = {.at = {-out, 5.9f, 0.8f},
                    .ahead = {-0.1f, 0.8f, 0.7f},
                    .edge = {0, -0.7f, 0.8f},
                    .elbow = {-0.5f, 0, -1},
                    .fist = 0.35f};
    return stance;
}

void apply(const Stance& stance, Actor& they) {
    they.hips(stance.hips, stance.hips_turn);
    they.spine(stance.spine);
    they.head(stance.head);
    they.blink(stance.blink);
    they.foot(Side::LEFT, stance.left_foot);
    they.foot(Side::RIGHT, stance.right_foot);
    apply(stance.left, they, Side::LEFT);
    apply(stance.right, they, Side::RIGHT);
}

Stance mix(const Stance& a, const Stance& b, float t) {
    return {.hips = mix(a.hips, b.hips, t),
            .hips_turn = mix(a.hips_turn, b.hips_turn, t),
            .spine = mix(a.spine, b.spine, t),
            .head = mix(a.head, b.head, t),
            .left_foot = mix(a.left_foot, b.left_foot, t),
            .right_foot = mix(a.right_foot, b.right_foot, t),
            .left = mix(a.left, b.left, t),
            .right = mix(a.right, b.right, t),
            .blink = mix(a.blink, b.blink, t)};
}

// Keys are kept as they come, so they have to be added in order of time.
Stances& Stances::add(float time, const Stance& stance, Ease ease) {
    _keys.push_back({time, stance, ease});
    return *this;
}

// Needs at least one key. Before the first and after the last, their stances hold unchanged.
Stance Stances::at(float t) const {
    size_t next = 0;
    while (next < _keys.size() && _keys[next].time <= t) {
        ++next;
    }
    if (next == 0 || next == _keys.size()) {
        return next == 0 ? _keys.front().stance : _keys.back().stance;
    }
    const Key &from = _keys[next - 1], &to = _keys[next];
    // Never divides by zero: the earlier key is at or before t and the later one after it, even if
    // several keys share a time.
    float along = (t - from.time) / (to.time - from.time);
    // Halfway, SHARP has done 0.25 of the way and SOFT 0.875. HOLD stays at the earlier stance and
    // jumps when its key is reached.
    switch (to.ease) {
        case Ease::SHARP:
            along = along * along;
            break;
        case Ease::SOFT:
            along = 1 - (1 - along) * (1 - along) * (1 - along);
            break;
        case Ease::FLOW:
            break;
        case Ease::HOLD:
            along = 0;
            break;
        default:
            along = along * along * (3 - 2 * along);
    }
    return mix(from.stance, to.stance, along);
}

}  // namespace assets
