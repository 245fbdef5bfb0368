// Light that falls on shapes while they are made, so that the game has it for free.
//
//     light(lantern);                                       // corners and undersides become darker
//     Rays village(houses_and_trees);
//     float sun = village.blocked(place, to_sun) ? 0 : 1;    // for shadows painted on the ground
#pragma once

#include "assets/kit/shape.h"

#include <vector>

namespace assets {

// Fast questions to a shape that stays as it is.
class Rays {
public:
    explicit Rays(const Shape& shape);

    struct Hit {
        float far = -1;       // in lengths of the direction; negative when there is none
        bool inside = false;  // the face was met from behind
    };
    Hit hit(Vec3 from, Vec3 direction, float reach = 1e6f) const;
    bool blocked(Vec3 from, Vec3 direction, float reach = 1e6f) const { return hit(from, direction, reach).far >= 0; }

private:
    struct Triangle {
        Vec3 at, side, other_side;  // one corner, and the ways to the others
    };
    struct Branch {
        Box box;
        int first = 0, count = 0;  // triangles; without any, its two halves are the next branch and...
        int second = 0;            // ... this one
    };
    int grow(int first, int count);

    std::vector<Triangle> _triangles;
    std::vector<Branch> _branches;
};

// So many directions, evenly around a normal; more of them straight up, as light falls.
std::vector<Vec3> sky_directions(Vec3 normal, int count);

struct LightOptions {
    float reach = 6;          // how far corners darken each other
    float corners = 0.8f;     // how much, from 0 to 1
    float from_above = 0.3f;  // how much darker undersides are. 0 for parts of maps: the game lights those itself
    bool ground = true;       // stands on a floor at y = 0, which hides the sky below
    int rays = 64;
};

// Sets `light` of all corners. `around` hides the sky as well: the body under a jacket, the house behind a barrel.
void light(Shape& shape, const LightOptions& options = {}, const Shape& around = {});

// A colour in so much light. Shadows are not grey but a bit violet, as under a blue sky.
Color lit(Color color, float light);

}  // namespace assets
