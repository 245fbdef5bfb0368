// What houses are put together from. Walls and what hangs on them look along +z; feet stand at y = 0.
#pragma once

#include "assets/maps/roofs.h"
#include "assets/maps/scenery.h"

namespace maps {

namespace colors {
constexpr Color CREAM = "#f4e6c9"_color, CREAM_SHADE = "#d3b48c"_color;
const Paint PLASTER{CREAM_SHADE, CREAM};
const Paint OLD_WOOD{"#5f3f30"_color, "#9a6a45"_color};
const Paint WOOD{"#7d5238"_color, "#bb8757"_color};
const Paint TILES{"#b04a33"_color, "#f09a60"_color};
const Paint TEAL_TILES{"#35726f"_color, "#78b3a3"_color};
const Paint THATCH{"#a5854d"_color, "#e3c87c"_color};
const Paint TEAL{"#356d6a"_color, "#62a59a"_color};
const Paint STONE{"#8b7f70"_color, "#cdc1ab"_color};
const Paint LAMP{"#f58a2e"_color, "#ffdf9a"_color};
const Paint PAPER{"#e4cfae"_color, "#fff6e4"_color};
const Paint BRICK{"#9a3d33"_color, "#cf6650"_color};
const Paint INK{"#3b2a30"_color, "#5b4648"_color};
}  // namespace colors

// Painted from dark below to bright above, not quite evenly.
Shape toned(Shape shape, Paint paint, float low = 0.2f, float high = 0.9f);
// A beam from here to there.
Shape beam(Vec3 from, Vec3 to, float thick, Paint paint = colors::OLD_WOOD);
// Darker below and towards its edges, with beams at its corners.
Shape walls(Vec3 size, Paint paint = colors::PLASTER);

Thing window(float width, float height, Paint shutters = colors::TEAL, bool open = true);
Thing door(Paint paint = colors::TEAL);
Shape stairs(float width, int steps);
Shape chimney(float height);
// A round paper lantern that hangs from the origin.
Thing lantern(float size = 3, Paint paint = colors::LAMP);
// With the rope that it hangs from. Planted as a thing of its own it gives way when it comes close to the camera.
Thing hanging_lantern(float size, float rope);
// One on an arm that sticks out of a wall.
Thing wall_lantern();
// Cloth over an opening, striped.
Shape awning(float width, float depth, Paint one, Paint other);

// The floor of a house, and the inner side of its walls.
Shape bare_room(Vec2 size, Dice& dice, Paint floor);
// The same with what lies on it, low enough to be left when the roof is lifted off.
Shape room(Vec2 size, Dice dice);

struct Cottage {
    Vec2 size{56, 42};  // along the front, and to the back
    float wall = 30;
    float rise = 24;
    float overhang = 8;
    Paint tiles = colors::TILES;
    Paint shutters = colors::TEAL;
    bool gable_front = false;
    float door = 0;  // how far from the middle of the front
    std::vector<float> front_windows{-17, 17};
    bool finials = true;
};
Thing cottage(const Cottage& form, Dice& dice);
// The roof with the walls of its gables, on walls of this height.
Shape roof_on(const Cottage& form, Dice& dice);

}  // namespace maps
