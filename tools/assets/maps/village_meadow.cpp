// The meadow behind the arch, up to the gate that leads into the forest.
#include "assets/kit/forms.h"
#include "assets/maps/finds.h"
#include "assets/maps/mist.h"
#include "assets/maps/plants.h"
#include "assets/maps/props.h"
#include "assets/maps/rows.h"
#include "assets/maps/trees.h"
#include "assets/maps/village.h"

namespace maps {
namespace {

using namespace colors;

// Makes 60 tries, not 60 haystacks: a spot that fails a test is dropped and not drawn again.
void add_hay(Scenery& village, const VillagePlan& plan, Dice& dice) {
    int kind = village.add_kind("haystack", haystack(dice));
    for (int i = 0; i < 60; ++i) {
        // The parameter named plan hides the function, so the function needs its namespace in
        // front.
        Vec2 at = maps::plan(dice.real(480, 1000), dice.real(-800, 300));
        // The noise gathers the stacks in loose groups. A room of 30 is above 6, so is_taken()
        // also refuses the protected views.
        if (noise(at / 120, 41) > 0.15f && plan.off_paths(at) > 25 && plan.off_water(at) > 50 &&
            !plan.is_taken(at, 30) && !village.footing.blocked(at)) {
            village.plant(kind, at, dice.real(0, 360), dice.real(0.8f, 1.25f));
            village.footing.block(at, 10);
        }
    }
}

void add_boulders(Scenery& village, const VillagePlan& plan, Dice& dice) {
    int kinds[] = {village.add_kind("rock_1", rock(dice, STONE)), village.add_kind("rock_2", rock(dice, STONE)),
                   village.add_kind("rock_3", rock(dice, STONE))};
    // The margins grow with the rock: size 4.2 gives room 21, which asks for 24 beside paths and
    // 28 around people. Kind and turn are drawn only for a spot that passes, so a change to the
    // plan also shifts the draws that follow.
    auto put = [&](Vec2 at, float size, float room) {
        if (plan.off_paths(at) > room + 3 && !plan.is_taken(at, room + 7) && !village.footing.blocked(at)) {
            village.plant(kinds[dice.integer(0, 2)], at, dice.real(0, 360), size);
            village.footing.block(at, room);
        }
    };
    for (int i = 0; i < 26; ++i) {
        float size = dice.real(1, 4.2f);
        put(VillagePlan::BOULDERS + dice.in_circle(115), size, size * 5);
    }
    for (int i = 0; i < 150; ++i) {
        float size = dice.real(0.4f, 1.5f);
        Vec2 at{dice.real(-1030, 1030), dice.real(-1030, 1030)};
        if (length(at) > 230 && noise(at / 160, 42) > 0) {
            put(at, size, size * 5);
        }
    }
    // Along the falls.
    for (int i = 0; i < 16; ++i) {
        // Two rocks share a height, one on each side: i = 6 and i = 7 both give pair 3 and up 35.
        int pair = i / 2;
        float up = float(pair) * 13 - 4, side = i % 2 ? 1.f : -1.f;
        // Only x is taken from the river, since its middle drifts sideways further up; y stays at
        // the pair's own distance from the falls.
        Vec2 middle = plan.river.nearest({plan.river.at(0).at.x, VillagePlan::FALLS - up}).at;
        Vec2 at{middle.x + side * dice.real(18, 24), VillagePlan::FALLS - up};
        // The height comes from falls_height(), the same steps that height() cuts into the land,
        // and 2 less sinks the rock a little. These rocks skip put(), so neither the plan nor the
        // footing is asked.
        village.plant(kinds[i % 3], standing({at.x, VillagePlan::falls_height(up) - 2, at.y}, dice.real(0, 360),
                                             dice.real(1.6f, 2.8f)));
    }
}

void add_pond(Scenery& village, const VillagePlan& plan, Dice& dice) {
    int pads = village.add_grass("lilies", lily_pads(dice)), reed = village.add_grass("reeds", reeds(dice));
    for (int i = 0; i < 60; ++i) {
        Vec2 at = VillagePlan::POND + dice.in_circle(VillagePlan::POND_RADIUS);
        if (plan.off_water(at) < -16) {
            village.plant(pads,
                          standing({at.x, VillagePlan::POND_SURFACE, at.y}, dice.real(0, 360), dice.real(0.8f, 1.4f)));
        }
    }
    for (int i = 0; i < 900; ++i) {
        Vec2 at{dice.real(-900, 980), dice.real(-1000, 800)};
        float shore = plan.off_water(at);
        // A strip from 7 inside the water to 3 outside it. off_water() covers river and lake as
        // well, so reeds can grow along all three.
        if (shore < 3 && shore > -7 && noise(at / 70, 43) > -0.1f && plan.off_paths(at) > 14) {
            village.plant(reed, at, dice.real(0, 360), dice.real(0.8f, 1.3f));
        }
    }
}

void add_look_out(Scenery& village, const VillagePlan& plan, Dice& dice, int fence_piece) {
    int kind = village.add_kind("jacaranda", jacaranda(dice));
    // Takes the path by its place in village_paths(): the seventh, which ends at plan(415, 640). A
    // path inserted before it would send the trees elsewhere.
    const Way& path = plan.paths[6];
    int number = 0;
    for (float along = path.length() * 0.48f; along < path.length() - 40; along += 27) {
        Way::Spot spot = path.at(along);
        // Turns the direction by a quarter and swaps the side each time; the first tree, number 1,
        // gets +21.
        Vec2 side = Vec2{-spot.direction.y, spot.direction.x} * (++number % 2 ? 21.f : -21.f);
        village.plant(kind, spot.at + side, dice.real(0, 360), dice.real(0.9f, 1.15f));
        village.footing.block(spot.at + side, 4);
    }
    std::vector<Vec2> edge;
    for (int i = 0; i <= 8; ++i) {
        // Nine points from -20 to 180 degrees, 25 apart, where 0 points along +y. The railing
        // stays open towards -x.
        float angle = radians(-20 + 25 * float(i));
        edge.push_back(VillagePlan::LOOK_OUT + Vec2{std::sin(angle), std::cos(angle)} * 34);
    }
    add_fence(village, fence_piece, edge);
    village.build(bench(18), standing(village.land.place(VillagePlan::LOOK_OUT + Vec2{12, 16}), 215));
    village.footing.block(VillagePlan::LOOK_OUT + Vec2{12, 16}, 6);
}

void add_gate(Scenery& village, Dice& dice) {
    Placement at = standing(village.land.place(VillagePlan::GATE));
    plant_gates(village, dice, {at});
    village.block_gate(at, 30);
    for (float side : {-1.f, 1.f}) {
        village.lamps.push_back({at * Vec3{side * 24, 16, 8}, 60, 0.8f});
    }
    int mist = mist_material(village, "#ffcf86"_color, 0.75f);
    for (int i = 0; i < 3; ++i) {
        add_mist(village, mist, at * Placement::moved({0, 24, -4 - 7 * float(i)}), {66, 58});
    }
}

void add_kites(Scenery& village, Dice& dice) {
    const Paint pairs[][2] = {{{"#bb4a3b"_color, "#ff9a6a"_color}, PAPER},
                              {{"#2f928b"_color, "#8fd8c8"_color}, {"#dfa63d"_color, "#ffe08a"_color}},
                              {{"#814c78"_color, "#d09ac6"_color}, PAPER}};
    // So high that their tails pass above the camera.
    const Vec3 places[] = {{62, 150, -96}, {-120, 170, -260}, {250, 160, -160}, {560, 150, 40}, {640, 165, -230}};
    for (size_t i = 0; i < std::size(places); ++i) {
        Shape one = kite(pairs[i % 3][0], pairs[i % 3][1]).turn({-28, dice.real(-30, 30), dice.real(-14, 14)});
        village.hang(one.scale(1.25f).move(places[i]));
    }
}

}  // namespace

void add_meadow(Scenery& village, const VillagePlan& plan) {
    // The same dice go through every step, so a step that is added, moved or draws more changes
    // what comes after it. Gate and look-out go first because boulders and hay ask for blocked
    // ground.
    Dice dice("meadow");
    add_gate(village, dice);
    add_look_out(village, plan, dice, village.add_kind("railing", fence()));
    add_boulders(village, plan, dice);
    add_hay(village, plan, dice);
    add_pond(village, plan, dice);
    add_kites(village, dice);
    strew_finds(village, dice, meadow_finds(dice), 960, 112, [&](Vec2 at, float room) {
        return length(at) > 250 && plan.off_paths(at) > room + 2 && plan.off_water(at) > room + 8 &&
               VillagePlan::rim(at) < 6 && !plan.is_taken(at, room + 9) &&
               std::ranges::none_of(
                   VillagePlan::FIELDS,
                   [&](const VillagePlan::Field& field) {
                       // Keeps finds off the fields and their dams: height() has returned to the
                       // plain land 13 from the border, and 14 stays clear of that.
                       return std::abs(at.x - field.middle.x) < field.half.x + 14 &&
                              std::abs(at.y - field.middle.y) < field.half.y + 14;
                   });
    });
    int flies = firefly_material(village, "#ffe08a"_color);
    add_fireflies(village, flies, dice, VillagePlan::POND, 130, 50);
    add_fireflies(village, flies, dice, VillagePlan::GATE, 60, 30, 45);
}

}  // namespace maps
