/*
 * Holds the hours of the day with their colours and paints one picture for each. An Hour passes
 * unchanged through all painters: paint_sky makes the picture, and the others change it in place,
 * from far to near.
 */
#include "assets/lobby/keyart.h"

#include "assets/kit/webp.h"

namespace lobby {

const std::vector<Hour>& hours() {
    // Static, because the jobs in main keep references to these hours and may run at the same
    // time: nothing may change or move them. The places in each `sky` must rise from 0 to 1 for
    // sky_color, and paint_valley reads entries 1 and 2, so at least three are needed.
    static const std::vector<Hour> ALL{
        // An hour before sunset.
        {.theme = "pc",
         .sky = {{0, "#5d78b0"_color}, {0.3f, "#9a93bd"_color}, {0.62f, "#eeae9a"_color}, {1, "#ffdf9e"_color}},
         .sun = {985, 522},
         .sun_color = "#fff6d8"_color,
         .glow = "#ffe0a0"_color,
         .sun_size = 0.03f,
         .cloud_light = "#ffe3bd"_color,
         .cloud_shade = "#c58fa6"_color,
         .haze = "#fbd0a0"_color,
         .light = {1.06f, 1, 0.9f},
         .shade = {0.82f, 0.78f, 0.86f},
         .lanterns = 0.6f},
        // The evening on which they let lanterns fly.
        {.theme = "royal",
         .sky = {{0, "#161b3d"_color}, {0.35f, "#3b3568"_color}, {0.7f, "#9a5273"_color}, {1, "#ee9a5c"_color}},
         .sun = {985, 600},
         .sun_color = "#ffd890"_color,
         .glow = "#ffb35e"_color,
         .sun_size = 0.012f,
         .cloud_light = "#c77a86"_color,
         .cloud_shade = "#4a3d6d"_color,
         .haze = "#b8707a"_color,
         .light = {0.62f, 0.52f, 0.62f},
         .shade = {0.42f, 0.4f, 0.6f},
         .lanterns = 1.1f,
         .stars = 0.7f,
         .sky_lanterns = 130},
        // A night with a full moon.
        {.theme = "sapphire",
         .sky = {{0, "#071230"_color}, {0.4f, "#10305f"_color}, {0.75f, "#2a6690"_color}, {1, "#7cc0cf"_color}},
         .sun = {1000, 330},
         .sun_color = "#f4fbff"_color,
         .glow = "#9fe0f0"_color,
         .sun_size = 0.034f,
         .moon = true,
         .cloud_light = "#9fd2e2"_color,
         .cloud_shade = "#2c5480"_color,
         .haze = "#5fa3b8"_color,
         .light = {0.46f, 0.62f, 0.78f},
         .shade = {0.3f, 0.42f, 0.64f},
         .lanterns = 1,
         .stars = 1,
         .sky_lanterns = 14},
    };
    return ALL;
}

void make_keyart(const std::filesystem::path& folder, const Hour& hour) {
    Painting art = paint_sky(hour);
    paint_hills(art, hour);
    paint_valley(art, hour);
    paint_village(art, hour);
    paint_front(art, hour);
    // The theme becomes part of the file name: "pc" gives ui/lobby/keyart_pc.webp.
    save_webp(folder / "ui/lobby" / ("keyart_" + std::string(hour.theme) + ".webp"), art.image());
}

}  // namespace lobby
