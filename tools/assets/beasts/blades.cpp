#include "assets/beasts/blades.h"

namespace beasts {

Shape blade(const std::vector<Vec3>& line, const std::vector<float>& widths, float thickness, Vec3 up) {
    const std::vector<Vec2> lens{{0.5f, 0},  {0.22f, 0.42f},   {-0.22f, 0.42f},
                                 {-0.5f, 0}, {-0.22f, -0.42f}, {0.22f, -0.42f}};
    auto size = [&](float along) {
        float width = spread(widths, along);
        return Vec2{width, std::min(thickness, width)};
    };
    return sweep(lens, line, up, size).crease(70);
}

}  // namespace beasts
