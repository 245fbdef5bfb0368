/*
 * Builds two thin grown surfaces: one swept along a line with a lens for its section, and a round
 * leaf that gets its colours while it is a flat unit disc and is only then bent and scaled.
 */
#include "assets/beasts/blades.h"

namespace beasts {

Shape blade(const std::vector<Vec3>& line, const std::vector<float>& widths, float thickness, Vec3 up) {
    const std::vector<Vec2> lens{{0.5f, 0},  {0.22f, 0.42f},   {-0.22f, 0.42f},
                                 {-0.5f, 0}, {-0.22f, -0.42f}, {0.22f, -0.42f}};
    auto size = [&](float along) {
        float width = spread(widths, along);
        // Never thicker than wide, so a tip of width 0.1 is also just 0.1 thick.
        return Vec2{width, std::min(thickness, width)};
    };
    return sweep(lens, line, up, size).crease(70);
}

Shape lotus_leaf(float radius, const Paint& paint, const Paint& rim) {
    constexpr int RIBS = 22;
    Shape shape = lathe({{0, 0}, {0.2f, 0}, {0.55f, 0}, {0.93f, 0}, {1, 0}}, RIBS).flip();
    shape.tone([](Vec3 at, Vec3) {
        int rib = int(std::lround(std::atan2(at.x, at.z) / TAU * RIBS));
        float out = length(at);
        return out < 0.05f ? 1 : 0.35f + (rib % 2 ? 0 : 0.35f) + 0.2f * out;
    });
    for (Face& face : shape.faces) {
        face.paint = length(shape.middle(face)) > 0.94f ? rim : paint;
    }
    shape.form([=](Vec3 p) {
        float out = length(p), angle = std::atan2(p.x, p.z);
        // Is 1 at -z, where the angle is plus or minus PI, and pulls the rim there in to 0.55.
        float notch = std::exp(-std::pow((std::abs(angle) - PI) * 5, 2.f));
        out *= 1 - 0.45f * notch * out;
        float high = 0.11f - 0.32f * out * out + 0.06f * out * out * std::sin(angle * 5 + 1);
        return Vec3{std::sin(angle) * out, high, std::cos(angle) * out} * radius;
    });
    return shape.crease(60).thicken(0.034f * radius);
}

}  // namespace beasts
