/*
 * Paints clothes: faces that carry a marker paint from dye get the cloth colour of that number,
 * and shade places points in their gradients.
 */
#include "assets/people/colors.h"

namespace assets {

Paint cloth(Color color) { return {color * Color{0.86f, 0.78f, 0.73f}, mix(color, "#fff2cf"_color, 0.2f)}; }

// Colours that nobody else uses.
Paint dye(int number) { return Color{float(number) / 255, 1, 0}; }

void give_colors(Shape& shape, const Dyes& dyes) {
    for (Face& face : shape.faces) {
        for (size_t i = 0; i < dyes.size(); ++i) {
            if (face.paint == dye(int(i))) {
                face.paint = cloth(dyes[i]);
                break;
            }
        }
    }
}

void shade(Shape& shape) {
    // At a height of 10, facing up: 0.46 + 0.2 + 0.3 = 0.96.
    shape.tone([](Vec3 at, Vec3 normal) { return 0.46f + at.y * 0.02f + 0.3f * normal.y; });
}

}  // namespace assets
