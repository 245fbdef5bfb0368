// What looks at you: eyes that can close, mouths, cheeks.
//
//     Placement left = on_skin(body, {1.4f, 6.8f});
//     rig.add_holder("eye_L", "head", left.origin);
//     beast.stick(eye({.size = {0.5f, 0.7f}}, 1).place(left), "eye_L");         // after the light: eyes throw no
//     shadow beast.stick(line_on(body, {{-0.5f, 6}, {0, 5.8f}, {0.5f, 6}}, 0.08f), "head");
//     ... pose.size("eye_L", {1, open, 1})
#pragma once

#include "assets/kit/solid.h"

namespace beasts {

using namespace assets;

// Where the skin is, seen from the front; z points out of it.
Placement on_skin(const Solid& skin, Vec2 at);

// The last place of the solid on a way out from a place inside.
Vec3 outermost(const Solid& solid, Vec3 way, Vec3 from = {});

struct EyeLook {
    Vec2 size{0.5f, 0.7f};  // half of its width and height
    Paint iris{"#7a4a52"_color, "#3b2a30"_color};
    float lid = 0;  // how much of it the lid covers, from 0 to 1
    Paint lid_paint = {};
    float slant = 0;    // degrees: how far the lid's outer end hangs; angry below 0
    float deep = 0.3f;  // how far it bulges out
};

// A dark dome with two lights in it, facing z; `side` is 1 for the left one and -1 for the right one.
Shape eye(const EyeLook& look, float side);

// A thin dark line along the skin: mouths, brows.
Shape line_on(const Solid& skin, const std::vector<Vec2>& through, float width, const Paint& paint = "#3b2a30"_color);

}  // namespace beasts
