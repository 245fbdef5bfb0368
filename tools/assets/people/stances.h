// Motions as a few whole poses, with what leads from one to the next: for strikes, falls and casts.
//
//     Stances strike;
//     strike.add(0, ready).add(0.3f, drawn_back).add(0.45f, hit, Ease::SHARP).add(1, ready);
//     strike.apply(they, t);
#pragma once

#include "assets/people/actor.h"

#include <vector>

namespace assets {

struct Stance {
    // Where the grip of a hand is, where the thumb and whatever is held point, and where the fingers and the edge do.
    // As in a figure that stands upright: places and directions bend with the chest, but do not turn with it.
    struct Hand {
        Vec3 at, ahead{0, 0, 1}, edge{0, -1, 0};
        Vec3 elbow{0, -1, -0.5f};
        float fist = 1;
    };
    Vec3 hips, hips_turn, spine, head;
    Actor::Step left_foot, right_foot;
    Hand left, right;
    float blink = 0;
};

// Arms at the sides; what is in the hands points up and ahead, so that it touches neither the body nor the ground.
Stance at_ease(const Body& body);

void apply(const Stance& stance, Actor& they);
Stance mix(const Stance& a, const Stance& b, float t);

class Stances {
public:
    // `ease` is the way that leads to this one. Time goes from 0 to 1.
    Stances& add(float time, const Stance& stance, Ease ease = Ease::SMOOTH);
    Stance at(float t) const;
    void apply(Actor& they, float t) const { assets::apply(at(t), they); }

private:
    struct Key {
        float time;
        Stance stance;
        Ease ease;
    };
    std::vector<Key> _keys;
};

}  // namespace assets
