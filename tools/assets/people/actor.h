// Somebody in a pose: the words in which motions are written, on top of those of the kit.
//
//     Actor they(pose, body);
//     they.hips({0, -0.3f, 0}, {0, 8, 0});
//     they.arm(Side::LEFT, {.forward = 20, .elbow = 30});
//     they.foot(Side::LEFT, {.move = {0, 0, 0.8f}});
//
// First the hips and the trunk, then feet and hands, which reach for places in the figure's own space. Angles are in
// degrees.
#pragma once

#include "assets/kit/motion.h"
#include "assets/people/body.h"

namespace assets {

class Actor {
public:
    Actor(Pose& pose, const Body& body) : pose(pose), body(body) {}

    Pose& pose;
    const Body& body;

    // ---- trunk; turns as in motion.h
    void hips(Vec3 move, Vec3 turn = {});
    // Spread over the spine, and over neck and head.
    void spine(Vec3 turn);
    void head(Vec3 turn);
    void breathe(float amount);
    // 1 is closed.
    void blink(float amount);

    // ---- legs
    struct Step {
        Vec3 move;        // from where the foot stands at rest
        float pitch = 0;  // heel up
        float out = 8;    // toes outwards
    };
    // The knee looks where the toes do.
    void foot(Side side, const Step& step);

    // ---- arms
    struct Arm {
        float forward = 0;  // from hanging straight down
        float aside = 10;
        float elbow = 12;
        float twist = 0;  // of the hand: palm backwards
        float fist = 0.3f;
    };
    void arm(Side side, const Arm& arm);

    // A thing in the hand: where its grip is, where it points, and where its edge or underside looks.
    struct Grip {
        Vec3 at, ahead, edge;
        Vec3 elbow{0, -1, -0.4f};  // roughly where it goes
        float fist = 1;
    };
    void hold(Side side, const Grip& grip);
    // 0 is flat, 1 closed around a handle.
    void fist(Side side, float closed);

private:
    std::string bone(Side side, std::string_view name) const;
};

}  // namespace assets
