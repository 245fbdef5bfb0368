#include "assets/kit/forms.h"
#include "assets/maps/village.h"
#include "assets/maps/water.h"

namespace maps {

void add_crossings(Scenery& village) {
    auto deck = [&](Vec2 from, Vec2 to, float width, float rise, float low) {
        Vec2 way = normalized(to - from), side = Vec2{-way.y, way.x} * (width / 2);
        float length = distance(from, to);
        auto height = [=](Vec2 at) {
            float along = std::clamp(dot(at - from, way) / length, 0.f, 1.f);
            return low + rise * std::sin(along * PI);
        };
        std::vector<Vec2> outline;
        std::vector<Vec3> line;
        for (int i = 0; i <= 8; ++i) {
            outline.push_back(mix(from, to, float(i) / 8) + side);
            Vec2 p = mix(from, to, float(i) / 8);
            line.push_back({p.x, height(p) - 1, p.y});
        }
        for (int i = 8; i >= 0; --i) {
            outline.push_back(mix(from, to, float(i) / 8) - side);
        }
        village.build(
            sweep({{-width / 2, -1}, {width / 2, -1}, {width / 2, 1}, {-width / 2, 1}}, line).paint("#a87549"_color));
        village.footing.floor(outline, height);
    };
    deck(maps::plan(-376, 30), maps::plan(-482, 30), 22, 9, 0.5f);
    deck(maps::plan(-410, -482), maps::plan(-520, -521), 16, 0, 0.2f);
}

void add_waters(Scenery& village, const VillagePlan& plan) {
    int material = water_material(village);
    auto in_pond = [](Vec2 at) { return distance(at, VillagePlan::POND) < VillagePlan::POND_RADIUS + 50; };
    Water river{.surface = VillagePlan::RIVER_SURFACE,
                .inside = [&](Vec2 at) { return plan.off_water(at) < 16 && !in_pond(at); }};
    river.current = [&](Vec2 at) {
        Way::Spot spot = plan.river.nearest(at);
        float strong = 1 - smooth_step(spot.width * 0.4f, spot.width * 0.9f, std::abs(spot.beside));
        return spot.direction *
               (2 + 9 * strong * smooth_step(-100, 60, distance(at, VillagePlan::LAKE) - VillagePlan::LAKE_RADIUS));
    };
    add_water(village, material, river);
    add_water(village, material, {.surface = VillagePlan::POND_SURFACE, .inside = in_pond});
}

}  // namespace maps
