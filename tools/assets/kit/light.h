// Light that falls on shapes while they are made, so that the game has it for free.
//
//     light(lantern);                                       // corners and undersides become darker
//     Rays village(houses_and_trees);
//     float sun = village.blocked(place, to_sun) ? 0 : 1;    // for shadows painted on the ground
#pragma once

#include "assets/kit/shape.h"

#include <memory>

namespace assets {

// Fast questions to a shape that stays as it is.
class Rays {
public:
    explicit Rays(const Shape& shape);
    ~Rays();
    Rays(Rays&&) noexcept;

    // How far it is to the first face from either side; negative when there is none within `reach`.
    float hit(Vec3 from, Vec3 direction, float reach = 1e6f) const;
    bool blocked(Vec3 from, Vec3 direction, float reach = 1e6f) const;
    // How much of the sky above a surface can be seen, from 0 to 1; what is farther than `reach` hides nothing.
    float openness(Vec3 at, Vec3 normal, float reach, int rays = 64) const;

private:
    struct Tree;
    std::unique_ptr<Tree> _tree;
};

struct LightOptions {
    float reach = 6;          // how far corners darken each other
    float corners = 0.8f;     // how much, from 0 to 1
    float from_above = 0.3f;  // how much darker undersides are. 0 for parts of maps: the game lights those itself
    bool ground = true;       // stands on a floor at y = 0, which hides the sky below
    int rays = 64;
};

// Sets `light` of all corners. `around` hides the sky as well: the body under a jacket, the house behind a barrel.
void light(Shape& shape, const LightOptions& options = {}, const Shape& around = {});

}  // namespace assets
