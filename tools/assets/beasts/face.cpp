/*
 * Finds places on a solid and builds eyes and thin lines to put there. A solid called with a place
 * gives a value above 0 outside, and both searches walk inwards by that value until it is nearly
 * 0. Lines are traced point by point through the search from the front; eyes are built around the
 * origin, facing z, and the caller has to place them.
 */
#include "assets/beasts/face.h"

#include "assets/kit/forms.h"

namespace beasts {
namespace {

constexpr Color SHINE = "#fffaf0"_color;

// Half a ball that faces z, with so many corners.
Shape dome(int segments) {
    Shape shape = lathe({{1, 0}, {0.94f, 0.35f}, {0.72f, 0.7f}, {0.38f, 0.93f}, {0, 1}}, segments);
    return shape.turn({90, 0, 0}).crease(180);
}

Shape shine(Vec2 at, float size, const EyeLook& look) {
    // Height of the unit dome at this spot, times its depth: {0.3, 0.42} gives 0.86, and 0.26 at a
    // depth of 0.3.
    float z = std::sqrt(std::max(0.f, 1 - dot(at, at))) * look.deep;
    Shape spot = dome(8).scale({size, size * 1.15f, 0.05f}).paint(SHINE);
    return spot.move({at.x * look.size.x, at.y * look.size.y, z});
}

}  // namespace

Placement on_skin(const Solid& skin, Vec2 at) {
    constexpr float STEP = 0.02f;
    Vec3 p{at.x, at.y, skin.box().high.z + 0.1f};
    // Steps of 0.7 of the value keep it from overshooting where blends bend the distance. The skin
    // must lie behind `at`.
    for (int i = 0; i < 200 && skin(p) > 0.002f; ++i) {
        p.z -= skin(p) * 0.7f;
    }
    Vec3 out = normalized(Vec3{skin(p + Vec3{STEP, 0, 0}) - skin(p - Vec3{STEP, 0, 0}),
                               skin(p + Vec3{0, STEP, 0}) - skin(p - Vec3{0, STEP, 0}),
                               skin(p + Vec3{0, 0, STEP}) - skin(p - Vec3{0, 0, STEP})});
    // Needs skin that does not face straight up or down, where this product would be zero.
    Vec3 right = normalized(cross({0, 1, 0}, out));
    return {right, cross(out, right), out, p};
}

Vec3 outermost(const Solid& solid, Vec3 way, Vec3 from) {
    way = normalized(way);
    float along = length(solid.box().size());
    // Starts beyond the box and comes back, so it meets the outer surface first, whatever hollows
    // lie further in. If it meets none, the result is `from`.
    for (int i = 0; i < 200 && solid(from + way * along) > 0.002f && along > 0; ++i) {
        along -= solid(from + way * along) * 0.7f;
    }
    return from + way * std::max(along, 0.f);
}

Shape eye(const EyeLook& look, float side) {
    Vec3 size{look.size.x, look.size.y, look.deep};
    Shape shape = dome(16).scale(size).paint(look.iris).tone_along({0, -look.size.y, 0}, {0, look.size.y * 0.4f, 0});
    // Below the lid.
    float high = std::min(0.42f, 0.6f - 2 * look.lid);
    // A lid of 0.3 lowers this light from 0.42 to 0, below the lid's edge at 0.44 of the eye's
    // height.
    shape.add(shine({0.3f, high}, look.size.x * 0.34f, look));
    if (look.lid < 0.4f) {
        shape.add(shine({-0.34f, -0.5f}, look.size.x * 0.17f, look));
    }
    if (look.lid > 0) {
        Shape lid = dome(16).scale(size * 1.1f);
        // The lid is a dome 1.1 times as big, kept above this edge. `side` turns the slant over,
        // so both outer ends hang alike.
        float edge = look.size.y * 1.1f * (1 - 2 * look.lid), slant = std::tan(radians(look.slant));
        lid.keep(Solid::behind({0, edge, 0}, {-slant * side, -1, 0}));
        shape.add(lid.paint(look.lid_paint));
    }
    return shape;
}

Shape line_on(const Solid& skin, const std::vector<Vec2>& through, float width, const Paint& paint) {
    std::vector<Vec3> line;
    for (Vec2 at : curve(through, 10)) {
        Placement place = on_skin(skin, at);
        line.push_back(place.origin + place.z * (width * 0.3f));
    }
    return tube(line, {width * 0.5f, width, width * 0.5f}, 5).paint(paint);
}

}  // namespace beasts
