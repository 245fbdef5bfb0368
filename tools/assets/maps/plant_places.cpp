#include "assets/maps/plant_places.h"

#include "assets/kit/forms.h"
#include "assets/maps/finds.h"
#include "assets/maps/house_parts.h"
#include "assets/maps/plants.h"
#include "assets/maps/props.h"
#include "assets/maps/site.h"
#include "assets/maps/water.h"

namespace maps {
namespace {

using namespace colors;

const Paint STEEL{"#4b5160"_color, "#a3adb5"_color}, COPPER{"#8c4f33"_color, "#eda368"_color};
const Paint SPARK{"#3fc0d8"_color, "#d2fbff"_color}, FIRE{"#ff7a2a"_color, "#ffe08a"_color};

void add_giant(Scenery& map, Dice& dice) {
    Site site(map, plan(-104, -398), 32);
    site.build(tin_giant(dice));
    site.block({0, 6}, {32, 38});
    int flower = map.add_meadow("giant_flowers", flowers(dice, PAPER, LAMP));
    for (int i = 0; i < 34; ++i) {
        Vec2 at = site.on_map({0, 14}) + dice.in_circle(42);
        if (!map.footing.blocked(at)) {
            map.plant(flower, at, dice.real(0, 360), dice.real(0.9f, 1.3f));
        }
    }
}

// A pipe still pours into it.
void add_pool(Scenery& map, Dice& dice) {
    int material = water_material(map, {.shallow = "#8fc9b2"_color, .deep = "#2f6f74"_color});
    add_water(map, material, {.surface = COOLING_SURFACE, .inside = [](Vec2 at) { return off_cooling_pool(at) < 12; }});
    Vec3 middle = map.land.place(COOLING_POOL), mouth{middle.x + 8, 13, middle.z - 27};
    Shape pipe = tube({mouth + Vec3{0, 0, -26}, mouth}, {5, 5}, 12).paint(STEEL).tone([](Vec3, Vec3 n) {
        return 0.5f + 0.4f * n.y;
    });
    pipe.add(toned(ring(5.2f, 0.9f, 12, 5).turn({90, 0, 0}).move(mouth), COPPER, 0.3f, 1));
    pipe.add(ball(1, 3).scale({4.4f, 4.4f, 0.6f}).move(mouth + Vec3{0, 0, 0.2f}).paint(INK));
    pipe.add(toned(box({14, 12, 6}, 0.6f).move({mouth.x, 4, mouth.z - 12}), STONE));
    map.build(pipe);
    map.footing.block({mouth.x, mouth.z - 14}, 11);
    add_falls(map, material,
              {mouth + Vec3{0, -3, 0.5f},
               mouth + Vec3{0, -3.6f, 3},
               mouth + Vec3{0, -7, 5.4f},
               {mouth.x, COOLING_SURFACE + 0.2f, mouth.z + 7}},
              6);
    int pads = map.add_grass("lilies", lily_pads(dice)), reed = map.add_grass("reeds", reeds(dice));
    for (int i = 0; i < 260; ++i) {
        Vec2 at = COOLING_POOL + dice.in_circle(46);
        float shore = off_cooling_pool(at);
        if (i < 14 && shore < -9 && at.y > mouth.z + 14) {
            map.plant(pads, standing({at.x, COOLING_SURFACE, at.y}, dice.real(0, 360), dice.real(0.6f, 1)));
        } else if (i % 3 == 0 && shore < 3 && shore > -6 && std::abs(at.x - mouth.x) > 9) {
            map.plant(reed, at, dice.real(0, 360), dice.real(0.8f, 1.2f));
        }
    }
}

// Whoever likes it hot sleeps here.
void add_stove(Scenery& map, Dice& dice, Vec2 front, float turn) {
    Site site(map, front, turn);
    Shape shape = toned(lathe({{0, 0}, {11, 0}, {11.6f, 2}, {11.4f, 13}, {8, 18}, {3.4f, 20}, {3, 33}, {0, 33}}, 14),
                        BRICK, 0.2f, 0.9f);
    for (float high : {3.f, 13.f}) {
        shape.add(toned(ring(11.7f, 0.8f, 14, 4).move({0, high, 0}), STEEL));
    }
    shape.add(toned(ring(4.6f, 1.1f, 12, 5).turn({90, 0, 0}).move({0, 7, 11}), STEEL, 0.2f, 0.9f));
    Thing stove(shape);
    stove.glow = ball(1, 3).scale({4.2f, 4.2f, 0.7f}).move({0, 7, 11}).paint(FIRE);
    stove.glow.tone([](Vec3 at, Vec3) { return (10 - at.y) / 8; });
    site.build(stove);
    site.block({0, 0}, {23, 23});
    site.lamp({0, 7, 20}, 62, 1);
    site.put_solid(basket(dice, PAPER), {15, 9}, 3.5f, 0, 1.6f);
    site.put_solid(log_pile(dice), {-19, 4}, 8, 70);
}

// It hums, and what comes near it glows.
void add_coil(Scenery& map) {
    Site site(map, plan(338, -18), 0);
    Thing coil(toned(lathe({{0, 0}, {13, 0}, {13, 3}, {9, 5}, {5, 7}, {4, 34}, {0, 34}}, 14), STEEL, 0.2f, 0.8f));
    for (int i = 0; i < 9; ++i) {
        coil.matte.add(toned(ring(5.2f - 0.1f * float(i), 0.75f, 14, 4).move({0, 9 + 2.6f * float(i), 0}), COPPER));
    }
    coil.matte.add(toned(ring(8, 2.4f, 16, 7).move({0, 35, 0}), COPPER, 0.3f, 1));
    coil.glow = ring(11.2f, 0.5f, 18, 4).move({0, 3.2f, 0}).paint(SPARK);
    coil.glow.add(ball(4, 3).move({0, 36, 0}).paint(SPARK));
    for (int i = 0; i < 5; ++i) {
        float angle = TAU * float(i) / 5;
        Vec3 out{std::sin(angle), 0, std::cos(angle)}, side{out.z, 0, -out.x};
        std::vector<Vec3> bolt{out * 10 + Vec3{0, 35, 0}};
        for (int k = 1; k <= 5; ++k) {
            bolt.push_back(out * (10 + 2.6f * float(k)) + side * (k % 2 ? 2.f : -1.6f) +
                           Vec3{0, 35 - 6.6f * float(k), 0});
        }
        coil.glow.add(tube(bolt, {0.6f, 0.4f, 0.1f}, 4).paint(SPARK).tone([](Vec3, Vec3) { return 0.8f; }));
    }
    site.build(coil);
    site.block({0, 0}, {27, 27});
    map.lamps.push_back({map.land.place(plan(338, -18), 26), 120, 1, true});
}

// In the ground, from the machines to the hall: some still carry something.
void add_leads(Scenery& map, Dice& dice) {
    Thing leads;
    auto lead = [&](Vec2 from, Vec2 to) {
        constexpr float PIECE = 16;
        Vec2 way = normalized(to - from);
        for (float along = 0; along < distance(from, to); along += PIECE) {
            Vec2 middle = from + way * (along + PIECE / 2);
            Placement here = standing(map.land.place(middle), degrees(std::atan2(way.x, way.y)));
            leads.matte.add(toned(box({4.6f, 0.5f, PIECE}, 0.1f).move({0, 0.1f, 0}), STEEL, 0.1f, 0.5f), here);
            if (!dice.chance(0.22f)) {
                leads.glow.add(box({1.3f, 0.4f, PIECE - 1.6f}).move({0, 0.45f, 0}).paint(SPARK).tone([](Vec3, Vec3) {
                    return 0.35f;
                }),
                               here);
            }
        }
    };
    for (float side : {-1.f, 1.f}) {
        for (float y : {-150.f, -40.f, 70.f, 180.f}) {
            lead(plan(side * 166, y), plan(side * 54, y));
        }
        lead(plan(side * 54, -152), plan(side * 54, 300));
    }
    lead(plan(322, -18), plan(212, -40));
    map.build(leads);
}

}  // namespace

float off_cooling_pool(Vec2 at) { return distance(at, COOLING_POOL) - 33 + 5 * noise(at / 14, 31); }

void add_plant_places(Scenery& map) {
    Dice dice("plant places");
    add_giant(map, dice);
    add_pool(map, dice);
    add_stove(map, dice, plan(-96, 92), 25);
    add_stove(map, dice, plan(98, 96), -25);
    add_coil(map);
    add_leads(map, dice);
}

}  // namespace maps
