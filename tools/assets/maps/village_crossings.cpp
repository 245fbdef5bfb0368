// Bridge and pier, and the water below them.
#include "assets/kit/forms.h"
#include "assets/maps/props.h"
#include "assets/maps/village.h"
#include "assets/maps/water.h"

namespace maps {
namespace {

using namespace colors;

// A row of planks across a straight way, which may rise in the middle.
class Deck {
public:
    Deck(Vec2 from, Vec2 to, float width, float low, float rise)
        : _from(from),
          _way(normalized(to - from)),
          _length(distance(from, to)),
          _width(width),
          _low(low),
          _rise(rise) {}

    float length() const { return _length; }
    // Half a sine wave over the length: low at both ends, low + rise in the middle. The clamp
    // gives points past an end the height of that end. The bridge, with 0.5 and 10, reaches 10.5.
    float height(float along) const { return _low + _rise * std::sin(std::clamp(along / _length, 0.f, 1.f) * PI); }
    Vec3 at(float along, float aside, float above = 0) const {
        Vec2 p = _from + _way * along + Vec2{-_way.y, _way.x} * aside;
        return {p.x, height(along) + above, p.y};
    }

    Shape planks(Dice& dice) const {
        Shape shape;
        constexpr float WIDE = 4.2f;
        // Rounded down, so planks are spread a little rather than squeezed: a length of 110 gives
        // 26, spaced 4.23. A deck shorter than 4.2 gets none, and the loop never divides by zero.
        int count = int(_length / WIDE);
        for (int i = 0; i < count; ++i) {
            float along = (float(i) + 0.5f) * _length / float(count), out = _width / 2 + dice.real(-0.4f, 0.5f);
            float tone = dice.real(0.45f, 0.85f);
            Shape plank = box({WIDE - 0.35f, 1.1f, 2 * out}).paint(WOOD).tone([=](Vec3, Vec3) { return tone; });
            Vec3 slope = normalized(at(along + 1, 0) - at(along - 1, 0));
            // The axes are along, up and across. The drop of 0.55 is half the thickness, which
            // brings the top to the height that let_walk gives.
            shape.add(plank.place(Placement{slope, cross(normalized(at(along, 1) - at(along, 0)), slope),
                                            normalized(at(along, 1) - at(along, 0)), at(along, 0, -0.55f)}));
        }
        for (float side : {-0.36f, 0.36f}) {
            std::vector<Vec3> line;
            for (int i = 0; i <= 8; ++i) {
                // Nine points let the beam follow the arch. Its profile ends 0.8 above this line,
                // at -1.1, where the planks end below.
                line.push_back(at(_length * float(i) / 8, side * _width, -1.9f));
            }
            shape.add(sweep({{-1, -1}, {1, -1}, {1, 0.8f}, {-1, 0.8f}}, line).paint(OLD_WOOD).tone([](Vec3, Vec3) {
                return 0.3f;
            }));
        }
        return shape;
    }

    void let_walk(Scenery& village) const {
        std::vector<Vec2> outline;
        // For the bridge this is 10.4, a little less than the shortest plank's 10.6 to a side, so
        // nobody steps past the wood.
        float half = _width / 2 - 0.6f;
        for (int i = 0; i <= 16; ++i) {
            // Out along one side for i up to 8, then back along the other; the far corner is added
            // at the turn, which makes a ring of 18 points.
            Vec3 p = at(_length * float(i <= 8 ? i : 16 - i) / 8, i <= 8 ? half : -half);
            outline.push_back({p.x, p.z});
            if (i == 8) {
                p = at(_length, -half);
                outline.push_back({p.x, p.z});
            }
        }
        // The function may outlive this deck, a local of its caller, so it holds a copy. The
        // height depends on the distance along the way alone.
        Deck copy = *this;
        village.footing.floor(outline, [copy](Vec2 p) { return copy.height(dot(p - copy._from, copy._way)); });
    }

private:
    Vec2 _from, _way;
    float _length, _width, _low, _rise;
};

void add_bridge(Scenery& village) {
    Dice dice("bridge");
    Deck deck(plan(-374, 30), plan(-484, 30), 22, 0.5f, 10);
    Shape shape = deck.planks(dice);
    int post = village.add_kind("bridge_lantern", lantern(2.6f), false);
    for (float side : {-10.2f, 10.2f}) {
        std::vector<Vec3> rail, middle;
        for (int i = 0; i <= 10; ++i) {
            float along = 4 + (deck.length() - 8) * float(i) / 10;
            // At 0, 5 and 10 the post is taller and thicker and carries a lantern; the others end
            // at 8.5, half a unit above the line of the rail.
            Vec3 foot = deck.at(along, side, -1), top = deck.at(along, side, i % 5 ? 8.5f : 13);
            shape.add(beam(foot, top, i % 5 ? 1.4f : 2.1f, BRICK));
            rail.push_back(deck.at(along, side, 8));
            middle.push_back(deck.at(along, side, 4.4f));
            if (i % 5 == 0) {
                village.plant(post, Placement::moved(top + Vec3{0, 6.2f, 0}));
                shape.add(beam(top, top + Vec3{0, 6.4f, 0}, 0.7f, BRICK));
            }
        }
        shape.add(
            sweep({{-0.9f, -0.8f}, {0.9f, -0.8f}, {0.9f, 0.8f}, {-0.9f, 0.8f}}, rail).paint(BRICK).tone([](Vec3, Vec3) {
                return 0.75f;
            }));
        shape.add(sweep({{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}}, middle)
                      .paint(BRICK)
                      .tone([](Vec3, Vec3) { return 0.5f; }));
    }
    // Piles from -15 up to the planks. Their places are fixed numbers, so they must be moved by
    // hand if the ends change.
    for (float along : {30.f, 80.f}) {
        for (float side : {-8.f, 8.f}) {
            Vec3 top = deck.at(along, side, -1.5f);
            shape.add(beam({top.x, -15, top.z}, top, 2.8f));
        }
    }
    village.build(shape);
    deck.let_walk(village);
}

void add_pier(Scenery& village) {
    Dice dice("pier");
    Deck deck(plan(-408, -481), plan(-518, -521), 17, 0.4f, 0);
    Shape shape = deck.planks(dice);
    for (int i = 0; i <= 5; ++i) {
        // From 12 to one short of the end. Even pairs stand 5.5 above the deck and get a ring, odd
        // ones stop at 1.6.
        float along = 12 + (deck.length() - 13) * float(i) / 5;
        for (float side : {-8.8f, 8.8f}) {
            Vec3 top = deck.at(along, side, i % 2 ? 1.6f : 5.5f);
            shape.add(beam({top.x, -14, top.z}, top, 2.2f));
            if (i % 2 == 0) {
                shape.add(ring(1.5f, 0.35f, 8, 4).move(top - Vec3{0, 2, 0}).paint({"#a58a5e"_color, "#d8c08d"_color}));
            }
        }
    }
    village.build(shape);
    deck.let_walk(village);
    village.plant(village.add_kind("pier_lantern", lantern_post()),
                  Placement::turned(Vec3{0, 1.2f, 0}).at(deck.at(104, -6.5f, -0.4f)));
    // Nets that dry, a boat that waits.
    Vec3 moored = deck.at(70, 17);
    // The height comes from the river and not from the deck, so the boat stays with the water.
    village.build(boat(), standing({moored.x, VillagePlan::RIVER_SURFACE - 1.4f, moored.z}, 112));
    village.build(barrel(), standing(deck.at(40, -5, 0), 30, 0.8f));
    village.build(basket(dice, {"#7f98a4"_color, "#d3e0e2"_color}), standing(deck.at(50, -5.5f, 0), 30, 1.2f));
}

}  // namespace

void add_crossings(Scenery& village) {
    add_bridge(village);
    add_pier(village);
}

void add_waters(Scenery& village, const VillagePlan& plan) {
    int material = water_material(village);
    // Shared by both waters below, so that river and pond divide the points between them and never
    // overlap.
    auto in_pond = [](Vec2 at) { return distance(at, VillagePlan::POND) < VillagePlan::POND_RADIUS + 50; };
    Water river{.surface = VillagePlan::RIVER_SURFACE,
                .inside = [&](Vec2 at) { return plan.off_water(at) < 16 && !in_pond(at); }};
    river.current = [&](Vec2 at) {
        Way::Spot spot = plan.river.nearest(at);
        // Full current up to 0.4 of the width from the middle, none from 0.9. It also fades into
        // the lake: 11 in midstream well before it, 2 deep inside.
        float strong = 1 - smooth_step(spot.width * 0.4f, spot.width * 0.9f, std::abs(spot.beside));
        float before_lake = smooth_step(-100, 60, distance(at, VillagePlan::LAKE) - VillagePlan::LAKE_RADIUS);
        return spot.direction * (2 + 9 * strong * before_lake);
    };
    add_water(village, material, river);
    add_water(village, material, {.surface = VillagePlan::POND_SURFACE, .inside = in_pond});
    for (const VillagePlan::Field& field : VillagePlan::FIELDS) {
        add_pool(village, material, {field.middle.x, field.height, field.middle.y}, field.half);
    }
    std::vector<Vec3> falls;
    // Runs from 150 down to -10, 41 points in the order of the flow.
    for (float up = 150; up > -14; up -= 4) {
        Vec2 at = plan.river.nearest({plan.river.at(0).at.x, VillagePlan::FALLS - up}).at;
        // The 0.1 keeps the foot of the falls above the river's surface, where the two would lie
        // in one plane.
        falls.push_back({at.x, std::max(VillagePlan::falls_height(up), VillagePlan::RIVER_SURFACE + 0.1f),
                         VillagePlan::FALLS - up});
    }
    add_falls(village, material, falls, 34);
}

}  // namespace maps
