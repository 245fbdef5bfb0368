/*
 * Holds the scenes behind the loading screen as data: a view of a map, the hour, the guests and,
 * for some, a function that draws more. The hours are input for finish, which turns them into sky,
 * light and glow. add_kites places its kites straight in the picture, while add_lanterns picks
 * points in the map and has the photo turn them into places in the picture.
 */
#include "loading_art/backdrops.h"

#include "loading_art/flying.h"

namespace loading_art {
namespace {

// Without a `disc` finish paints only the glow around the sun, here 16 % from the left and 30 %
// from the top.
const Hour GOLDEN{.sky = {"#5f93c4"_color, "#a9c4cf"_color, "#f6d6a4"_color, "#ffcf90"_color},
                  .cloud_light = "#fff3dc"_color,
                  .cloud_shade = "#d3a9a4"_color,
                  .clouds = 0.5f,
                  .sun = {0.16f, 0.3f},
                  .glow = "#ffc880"_color.faded(0.9f),
                  .light = {1.04f, 0.98f, 0.9f},
                  .dark = "#4a3560"_color.faded(0.35f),
                  .lamps = 0.35f};

const Hour DUSK{.sky = {"#2b3360"_color, "#4a5788"_color, "#6f86a0"_color, "#7f9aa6"_color},
                .cloud_light = "#8f93bd"_color,
                .cloud_shade = "#4c4f80"_color,
                .clouds = 0.4f,
                .sun = {0.5f, 0.45f},
                .glow = "#8fd0c8"_color.faded(0.4f),
                .light = {0.94f, 1, 1.08f},
                .dark = "#241f4a"_color.faded(0.5f),
                .lamps = 0.6f};

// The disc has a radius of 0.028 widths of the picture, 28 pixels at a width of 1000. White in the
// photo becomes the dim blue of `light` before `dark` is mixed in.
const Hour NIGHT{.sky = {"#0e1740"_color, "#2a3370"_color, "#6a5a96"_color, "#c98a8a"_color},
                 .cloud_light = "#7b78b4"_color,
                 .cloud_shade = "#2c3168"_color,
                 .clouds = 0.3f,
                 .sun = {0.7f, 0.2f},
                 .glow = "#a9c0ff"_color.faded(0.5f),
                 .disc = 0.028f,
                 .light = {0.38f, 0.47f, 0.78f},
                 .dark = "#10153c"_color.faded(0.6f),
                 .lamps = 0.8f,
                 .stars = 1};

void add_kites(Relief& scene, const Photo&) {
    for (const Kite& kite : {Kite{{250, 400}, 70, 32, "#a890cc"_color, "#fff0c6"_color},
                             Kite{{900, 330}, 62, 20, "#ec9150"_color, "#4c62a0"_color},
                             Kite{{800, 200}, 150, -12, "#2f928b"_color, "#fbf3e2"_color, true},
                             Kite{{420, 240}, 190, 24, "#d9523f"_color, "#ffd06a"_color}}) {
        draw_kite(scene, kite);
    }
}

// Lotus blossoms with candles swim down the river, paper lanterns rise above it.
void add_lanterns(Relief& scene, const Photo& photo) {
    Dice dice("night of the lanterns");
    // How tall something of this height in the map is in the picture: y grows downwards there, so
    // the foot minus the top is positive.
    auto size = [&](Vec3 at, float height) { return photo.place(at).y - photo.place(at + Vec3{0, height, 0}).y; };
    for (int i = 0; i < 60; ++i) {
        // The root runs from far to near, so near lanterns are drawn later, and it gathers them
        // near: i = 15 of 60 is already halfway, at z = -530.
        Vec3 at{dice.real(-700, -250), 40 + 260 * dice.real(), mix(-900.f, -160.f, std::sqrt(float(i) / 60))};
        draw_sky_lantern(scene, photo.place(at), size(at, 13));
    }
    for (float z = -340; z < 84; z += dice.real(5, 8)) {
        // The middle follows the river: -417.5 at z = -100, and -400 from z = -200 on into the
        // distance.
        float middle = z > -200 ? mix(-430.f, -405.f, -z / 200) : -400;
        // The dice are thrown before the bridge is looked at, so other limits for it leave the
        // remaining lanterns in place. Another number of sky lanterns would move them, as both
        // loops share the dice.
        Vec3 at{middle + dice.real(-22, 22), -6, z};
        bool behind_the_bridge = z > -124 && z < 2;
        if (!behind_the_bridge) {
            draw_water_lantern(scene, photo.place(at), size(at, 6));
        }
    }
}

}  // namespace

// Built at the first call, with copies of the hours above. These are globals, so the first call
// must not come while globals of other files are being set up, which may happen before them.
const std::vector<Backdrop>& backdrops() {
    static const std::vector<Backdrop> ALL{
        {.name = "village",
         .spot = {.map = "village", .from = {0.8f, 35, 118}, .to = {-14, 3, -30}, .angle = 52, .haze = "#f4d6a6"_color},
         .hour = GOLDEN,
         .guests = {{"pet_chang", "idle", 0.6f, {-17, 0, 28}, 18},
                    {"mob_puff", "walk", 0.2f, {7, 0, 32}, -30, 4},
                    {"mob_puff", "stay", 0.5f, {-42, 0, 12}, 60, 4},
                    {"mob_rooster", "stay", 0.5f, {26, 0, 22}, -50},
                    {"npc_kite_girl", "stay", 1.2f, {-5, 0, 20}, 20},
                    {"npc_headman", "stay", 1, {20, 0, 4}, -20, 6}}},
        {.name = "forest",
         .spot = {.map = "forest", .from = {-40, 38, 165}, .to = {0, 9, -60}, .angle = 52, .haze = "#4f7396"_color},
         .hour = DUSK,
         .guests = {{"mob_fox", "walk", 0.3f, {22, 0, 76}, -60, 6}, {"npc_hermit", "stay", 1, {9, 0, 62}, 10}}},
        {.name = "loading_001",
         .spot = {.map = "village", .from = {127, 78, -280}, .to = {0, 72, -60}, .angle = 50, .haze = "#f4d6a6"_color},
         .hour = GOLDEN,
         .add = add_kites},
        {.name = "loading_002",
         .spot =
             {.map = "village", .from = {-362, 46, 48}, .to = {-408, 9, -140}, .angle = 50, .haze = "#54608f"_color},
         .hour = NIGHT,
         .add = add_lanterns},
    };
    return ALL;
}

}  // namespace loading_art
