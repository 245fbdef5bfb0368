// What makes clothes out of a body.
//
//     Solid region = above(7.7f).within(up_to_hands(body, -0.1f));
//     Shape jacket = cut_out(body.torso.blend(body.arms).grown(0.3f), region, 0.6f);
//     Shape belt = wrap(body.torso, {{.at = {0, 8.8f, 0}, .lift = 0.2f}, {.at = {0, 8.2f, 0}, .lift = 0.2f}}, 16);
#pragma once

#include "assets/kit/shape.h"
#include "assets/kit/solid.h"
#include "assets/people/body.h"

#include <vector>

namespace assets {

// ---- regions
Solid above(float height);
Solid below(float height);
// Everything but what lies beyond there on both hands, see Body::hand. Only for what is worn above the thighs.
Solid up_to_hands(const Body& body, float x);
// The neck and so much around it.
Solid round_neck(const Body& body, float away);

// ---- pieces
// The skin of a solid within a region, with edges that have a thickness.
Shape cut_out(const Solid& solid, const Solid& region, float edge, float thickness = 0.12f);

// One turn of a band around something.
struct Turn {
    Vec3 at;             // within the solid
    Vec3 axis{0, 1, 0};  // the turn lies across it
    float lift = 0;      // how far above the solid
};
// Goes from turn to turn and follows the solid in between; its outside is outside when the turns go along the axis.
Shape wrap(const Solid& solid, const std::vector<Turn>& turns, int segments = 12);

// Gives the open borders of a skin an edge of this thickness, which turns in and goes on inside for `depth`.
Shape& hem(Shape& shape, float thickness, float depth = 0.3f);

// Lies flat on a surface, a bit domed.
Shape button(Vec3 at, Vec3 normal, float radius, float height, int segments = 8);

// The first place of a solid that one meets from there.
Vec3 meet(const Solid& solid, Vec3 from, Vec3 way);
// As seen from the front (or from behind, where z looks backward), a bit above the surface.
Vec3 on_front(const Solid& solid, Vec2 at, float lift = 0);

}  // namespace assets
