// The colours of the user interface. There are three themes: "pc", flat dark greys with gold, "royal", navy with gold,
// and "sapphire", deep blue with cyan. All code names colours as they are in "pc"; `map` gives the ones to show.
//
//     VkTheme::use(text(settings.stg, "theme"));                  // before the first control is made
//     canvas.fill(row, VkTheme::map("#2c2c2c"_color));
//
// Painted boxes take another theme when they are painted next, everything else when it is built anew.
#pragma once

#include "engine/render/canvas.h"

#include <array>
#include <span>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

// What a painted box is for.
enum class BoxKind : uint8_t {
    BG,    // a panel
    BG2,   // the body of a window or card
    HD,    // a header
    BTN,   // a button
    ON,    // one that is chosen or switched on
    FLAT,  // one colour
    WARN,  // a button to think twice about: to kick, leave, delete, destroy
    MAIN,  // the one button that the player came for
};

struct Theme {
    std::string_view id, name;
    Color ink, dim, acc, acc2, line;
    Color on_ink;  // text on what is switched on

    // What the greys and the dark golds of "pc" become, from dark to light.
    std::array<Color, 2> ramp, selection;

    // From the top down; by BoxKind, as far as there is a gradient for it.
    std::array<std::vector<ColorStop>, 5> fills;
    Color sheen;  // the light on an upper edge
    Color glow;   // around what is switched on
    float box_radius = 0, button_radius = 0;
    Color veil;  // over what lies behind a window

    // Round buttons.
    std::vector<ColorStop> disc;
    Color disc_ring, disc_on;
};

class VkTheme {
public:
    // In the order in which the settings offer them.
    static std::span<const Theme> all();
    // An unknown one means "pc".
    static void use(std::string_view id);
    static const Theme& t();
    static bool is_pc();

    static std::span<const ColorStop> stops(BoxKind kind);
    // Outside "pc" what is round is rounder.
    static float radius(BoxKind kind, float radius);
    static Color map(Color color);
};

}  // namespace velkor
