// A picture of its own for a shape: for faces, patterns and cloth, where the paint of faces is not enough.
//
//     Image skin = paint_on(head, 256, [&](const Spot& spot) {
//         Color color = spot.color;                                          // the shape's own paint
//         if (spot.normal.z > 0) color = eyes.at({spot.at.x / 6 + 0.5f, (17 - spot.at.y) / 6}).over(color);
//         return color;
//     });
//     int material = model.material({.name = "head"}, skin);
#pragma once

#include "assets/kit/shape.h"
#include "engine/render/image.h"

#include <functional>

namespace assets {

// One pixel, and where it lies on the shape.
struct Spot {
    Vec3 at;
    Vec3 normal;
    Color color;  // its paint, without light
    float light = 1;
    int face = 0;
    Vec2 uv;
};

struct UnwrapOptions {
    float bend = 60;        // pieces are cut apart where the surface has turned away by more than this
    float margin = 2;       // pixels between pieces
    int size = 256;         // of the picture, for the margin
    bool second = false;    // writes uv2, for light, instead of uv
    bool keep_seam = true;  // no cut along x = 0 on the front, where faces are
};

// Cuts the shape into pieces and lays them side by side into a square, all in the same scale.
void unwrap(Shape& shape, const UnwrapOptions& options = {});

// Unwraps, asks for every pixel, adds the light, and fills the gaps between the pieces.
Image paint_on(Shape& shape, int size, const std::function<Color(const Spot&)>& color);
// The same without unwrapping and without light, for shapes that have their places in the picture. `second`: by uv2.
Image paint_spots(const Shape& shape, int size, const std::function<Color(const Spot&)>& color, bool second = false);

// ---- simple places in a picture
// Seen along `direction`; the picture covers `size` units around `middle`.
void project(Shape& shape, Vec3 middle, Vec3 direction, Vec3 up, Vec2 size);
// From whichever axis sees a face best: for walls, ground and planks in a picture that tiles every `size` units.
void project_box(Shape& shape, float size);

}  // namespace assets
