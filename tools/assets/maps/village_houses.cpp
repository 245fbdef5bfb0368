#include "assets/maps/house_parts.h"
#include "assets/maps/village.h"

namespace maps {
namespace {

struct Plot {
    const char* name;
    Vec2 at;
    float turn;  // 0 has its front to the south, 90 to the east
    Vec2 size;   // along the front, and to the back
    float height;
};

const Plot PLOTS[] = {
    {"hall", plan(0, 205), 0, {100, 62}, 64},           {"smithy", plan(165, 112), -90, {64, 48}, 34},
    {"tailor", plan(178, -40), -90, {56, 44}, 34},      {"herbalist", plan(106, -182), 180, {56, 42}, 34},
    {"kitchen", plan(-62, -204), 180, {64, 40}, 32},    {"home_west", plan(-182, -95), 90, {52, 40}, 34},
    {"home_south", plan(-20, -334), 180, {52, 40}, 34}, {"store", plan(-194, 55), 90, {60, 46}, 36},
    {"post", plan(-112, 187), 45, {50, 40}, 36},
};

}  // namespace

void add_houses(Scenery& village, const VillagePlan& plan) {
    Dice dice("houses");
    for (const Plot& plot : PLOTS) {
        Placement at = standing(plan.land.place(plot.at), plot.turn);
        village.build(cottage({.size = plot.size}, dice), at);
        village.block(at, {plot.size.x + 4, plot.size.y + 4});
    }
}

}  // namespace maps
