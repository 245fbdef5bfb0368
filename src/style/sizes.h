// Sizes that all windows share, in units of the HUD: on a phone a unit is 0.15 mm.
#pragma once

namespace velkor {

struct Sizes {
    // ---- text
    static constexpr float TITLE = 15, TEXT = 14, SMALL = 13, NOTE = 12;
    static constexpr float LEAST = 11;  // nobody reads smaller ones

    // ---- for the thumb
    static constexpr float BUTTON = 44;
    static constexpr float LOW_BUTTON = 40;  // where many stand below each other

    static constexpr float GAP = 5;           // between the rows of a list
    static constexpr float LIST_WIDTH = 660;  // wider ones tear name and value apart

    // ---- corners
    static constexpr float SHARP = 3, ROUND = 6, ROUNDER = 8;
};

}  // namespace velkor
