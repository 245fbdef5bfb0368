// What makes clothes out of a body.
//
//     Solid region = above(7.7f).within(up_to_hands(body, -0.1f));
//     Shape jacket = cut_out(body.torso.blend(body.arms).grown(0.3f), region, 0.7f);
//     hem(jacket, below(8));
//     Shape belt = wrap(body.torso, {{.at = {0, 8.8f, 0}, .lift = 0.2f}, {.at = {0, 8.2f, 0}, .lift = 0.2f}}, 16);
#pragma once

#include "assets/kit/shape.h"
#include "assets/kit/solid.h"
#include "assets/people/body.h"

#include <functional>
#include <vector>

namespace assets {

// ---- regions
Solid above(float height);
Solid below(float height);
// Everything but what lies beyond there on both arms, see Body::hand.
Solid up_to_hands(const Body& body, float x);
// The neck and so much around it.
Solid round_neck(const Body& body, float away);

// From straight ahead towards the left, and up.
Vec3 direction(float around, float up);

// ---- pieces
// The skin of a solid within a region; `edge` as in solid.h.
Shape cut_out(const Solid& solid, const Solid& region, float edge);

// One turn of a band around something.
struct Turn {
    Vec3 at;             // within the solid
    Vec3 axis{0, 1, 0};  // the turn lies across it
    float lift = 0;      // how far above the solid
};
// Goes from turn to turn and follows the solid in between; its outside is outside when the turns go along the axis.
Shape wrap(const Solid& solid, const std::vector<Turn>& turns, int segments = 12);

// A band of this width along a line on a solid; the line may lie a bit beside it.
Shape strip(const Solid& solid, const std::vector<Vec3>& line, const std::vector<float>& widths, float lift);

// Lies over something like a cap or a cape: from the top of it down on all sides, seen from a place within. For each
// direction (0 degrees around is the front, 90 the left) and each ring (0 is the first, 1 the last) it is asked how far
// up it lies there, in degrees, and how far above the solid.
struct Spot {
    float up, lift;
};
Shape drape(const Solid& solid, Vec3 from, int around, int rings, const std::function<Spot(float, float)>& where);

// Gives the open borders within a region an edge of this thickness, which turns in and goes on inside for `depth`.
Shape& hem(Shape& shape, const Solid& where, float thickness = 0.12f, float depth = 0.3f);

// Binds what ends above the elbows to the upper arms alone: bent elbows don't take it along.
void leave_forearms(Shape& shape, const Body& body);

// Lies flat on a surface, a bit domed.
Shape button(Vec3 at, Vec3 normal, float radius, float height, int segments = 8);

// The first place of a solid that one meets from there.
Vec3 meet(const Solid& solid, Vec3 from, Vec3 way);
// As seen from the front.
Vec3 on_front(const Solid& solid, Vec2 at, float lift = 0);

}  // namespace assets
