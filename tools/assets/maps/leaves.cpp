/*
 * Grows foliage from points and faces: single tufts, long blades, and whole crowns. A crown starts
 * as dark balls, one for each clump, and is then covered with sprigs spread over the clumps,
 * leaving out those that would be buried in a neighbour. Tones are set while building, and the
 * light is worked out once everything is in place.
 */
#include "assets/maps/leaves.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"

namespace maps {
namespace {

bool within(const Clump& clump, Vec3 at, float share) {
    Vec3 off = at - clump.middle;
    return length(Vec3{off.x / clump.radii.x, off.y / clump.radii.y, off.z / clump.radii.z}) < share;
}

}  // namespace

Shape bunch(Dice& dice, float radius, float droop, int lobes) {
    Shape shape;
    int top = shape.add_point({0, 0, 0}, 0.12f);
    float start = dice.real(0, TAU);
    std::vector<int> outer;
    // Lobes and notches take turns around the rim, so 5 lobes make 10 points, 36 degrees apart.
    // Notches lie further in, hang less and are darker.
    for (int i = 0; i < lobes * 2; ++i) {
        float angle = start + TAU * float(i) / float(lobes * 2);
        bool lobe = i % 2 == 0;
        float out = radius * (lobe ? dice.real(0.95f, 1.1f) : 0.84f);
        Vec3 way{std::sin(angle), 0, std::cos(angle)};
        outer.push_back(shape.add_point(way * out - Vec3{0, droop * (lobe ? 1 : 0.82f), 0}, lobe ? 0.34f : 0.1f));
    }
    for (size_t i = 0; i < outer.size(); ++i) {
        shape.add_face(top, outer[i], outer[(i + 1) % outer.size()]);
    }
    return shape.crease(180);
}

// Five pointed leaves around a stem; `droop` is how far their tips hang below it.
Shape sprig(Dice& dice, float radius, float droop, int leaves) {
    Shape shape;
    int stem = shape.add_point({0, 0, 0}, 0.1f);
    float start = dice.real(0, TAU);
    for (int i = 0; i < leaves; ++i) {
        float angle = start + TAU * (float(i) + dice.real(-0.15f, 0.15f)) / float(leaves);
        // Half a leaf's width as an angle. With 5 leaves it is 0.56 * 72 = 40 degrees to either
        // side, a little more than half a slot, so neighbours overlap near the stem.
        float out = radius * dice.real(0.85f, 1.12f), half = TAU / float(leaves) * 0.56f;
        auto point = [&](float turn, float far, float down, float tone) {
            return shape.add_point(
                {std::sin(angle + turn) * out * far, -droop * down, std::cos(angle + turn) * out * far}, tone);
        };
        int left = point(half, 0.56f, 0.42f, 0.05f), tip = point(0, 1, 1, 0.4f),
            right = point(-half, 0.56f, 0.42f, 0.22f);
        shape.add_face(stem, right, tip, left);
    }
    return shape.crease(180);
}

Shape crown(Dice& dice, const std::vector<Clump>& clumps, const Leaves& leaves) {
    Shape shape;
    float low = 1e9f, high = -1e9f;
    for (const Clump& clump : clumps) {
        low = std::min(low, clump.middle.y - clump.radii.y);
        high = std::max(high, clump.middle.y + clump.radii.y);
        shape.add(ball(1, 1).scale(clump.radii * 0.85f).move(clump.middle));
    }
    shape.tone([&](Vec3 p, Vec3) { return 0.1f + 0.34f * (p.y - low) / (high - low); });
    // Faces before this index belong to the balls; the leaves are added after them. The last loop
    // depends on that order.
    size_t within_leaves = shape.faces.size();
    for (const Clump& clump : clumps) {
        // Roughly the surface of the egg, times the share of it above `lowest`: -1 keeps all of
        // it, 0 the upper half. A `lowest` below -1 would put a negative number under the root
        // further down.
        float area = 4 * PI * clump.radii.x * (clump.radii.y + clump.radii.x) / 2 * (1 - leaves.lowest) / 2;
        int count = std::max(4, int(leaves.dense * area / (leaves.size * leaves.size * 0.95f)));
        for (int i = 0; i < count; ++i) {
            // Evenly over the egg, from below to its top.
            float height = mix(leaves.lowest, 1, (float(i) + 0.5f) / float(count)),
                  out = std::sqrt(1 - height * height);
            // 2.39996 is the golden angle, 137.5 degrees in radians. Together with even steps in
            // height it spreads the leaves without visible rows.
            float angle = float(i) * 2.39996f + dice.real(-0.2f, 0.2f), size = leaves.size * dice.real(0.85f, 1.2f);
            Vec3 way{std::sin(angle) * out, height, std::cos(angle) * out};
            Vec3 off =
                Vec3{way.x * clump.radii.x, way.y * clump.radii.y, way.z * clump.radii.z} * dice.real(0.88f, 1.05f);
            Vec3 at = clump.middle + off;
            auto hides = [&](const Clump& other) { return &other != &clump && within(other, at, 0.8f); };
            if (std::any_of(clumps.begin(), clumps.end(), hides)) {
                continue;
            }
            Shape one = sprig(dice, size, size * 0.55f, leaves.lobes);
            // Adding 0.75 upwards lifts the leaves towards the sky: one on the side of the egg
            // tilts by 53 degrees instead of 90.
            one.place(Placement::turned(Quat::between({0, 1, 0}, normalized(way + Vec3{0, 0.75f, 0}))).at(at));
            float tone =
                0.06f + 0.34f * (at.y - low) / (high - low) + 0.26f * (height * 0.5f + 0.5f) + dice.real(-0.08f, 0.08f);
            for (Point& point : one.points) {
                point.tone += tone;
            }
            shape.add(one);
        }
    }
    shape.paint(leaves.paint).crease(180);
    // Needs all the leaves in place, since they shade each other, and must come before the loop
    // that brightens the balls.
    light(shape, {.reach = leaves.size * 1.2f, .corners = 0.7f, .from_above = 0, .ground = false, .rays = 32});
    // Between the leaves one sees more leaves, and no dark hole.
    for (size_t i = 0; i < within_leaves; ++i) {
        for (Corner& corner : shape.faces[i].corners) {
            corner.light = std::max(corner.light, 0.75f);
        }
    }
    return shape;
}

Shape blade(const std::vector<Vec3>& line, const std::vector<float>& widths, float fold) {
    Shape shape;
    int last = int(line.size()) - 1;
    for (int i = 0; i <= last; ++i) {
        // The direction at a point comes from its two neighbours, or from one at either end. The
        // line needs at least two points, and must not run straight up, where the cross product
        // below would vanish.
        Vec3 along = normalized(line[size_t(std::min(i + 1, last))] - line[size_t(std::max(i - 1, 0))]);
        Vec3 side = normalized(cross(along, {0, 1, 0})), up = cross(side, along);
        float share = float(i) / float(last), half = spread(widths, share) / 2;
        Vec3 at = line[size_t(i)];
        // The edges lie below the middle rib by half the width times `fold`: a width of 2 and a
        // fold of 0.5 lower them by 0.5.
        shape.add_point(at + side * half - up * (half * fold), 0.55f + 0.3f * share);
        shape.add_point(at, 0.25f + 0.5f * share);
        shape.add_point(at - side * half - up * (half * fold), 0.55f + 0.3f * share);
    }
    for (int i = 0; i < last; ++i) {
        int a = i * 3;
        shape.add_face(a, a + 3, a + 4, a + 1);
        shape.add_face(a + 1, a + 4, a + 5, a + 2);
    }
    return shape;
}

}  // namespace maps
