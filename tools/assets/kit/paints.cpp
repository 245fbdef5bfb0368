/*
 * Gives each different paint a square in one shared picture, tones running across and light from
 * bottom to top. Places and pictures use the same numbering and the same number of squares in a
 * row, so add all paints before asking for places: a longer row moves them.
 */
#include "assets/kit/paints.h"

#include "assets/kit/light.h"

namespace assets {
namespace {

// Pixels. The margin keeps neighbours out of each other, also in smaller copies of the picture.
constexpr int SQUARE = 16;
constexpr int MARGIN = 3;
constexpr int RANGE = SQUARE - 2 * MARGIN - 1;

std::pair<uint32_t, uint32_t> key(const Paint& paint) { return {paint.from.rgba8(), paint.to.rgba8()}; }

}  // namespace

void Paints::add(const Paint& paint) {
    // The number is the paint's index in `_paints`; one with the same two colours in bytes adds
    // nothing.
    if (_numbers.try_emplace(key(paint), int(_paints.size())).second) {
        _paints.push_back(paint);
    }
}

int Paints::side() const {
    int side = 4;
    while (side * side < int(_paints.size())) {
        side *= 2;
    }
    return side;
}

Vec2 Paints::place(const Paint& paint, float tone, float light) const {
    int number = _numbers.at(key(paint)), row = side();
    int left = number % row * SQUARE + MARGIN, top = number / row * SQUARE + MARGIN;
    // From the centre of pixel 3 to that of pixel 12. Paint 5 in rows of 4 starts at 16 + 3 = 19;
    // tone 0.5 gives 24, and 24 / 64 = 0.375.
    float x = float(left) + 0.5f + std::clamp(tone, 0.f, 1.f) * RANGE;
    float y = float(top) + 0.5f + (1 - std::clamp(light, 0.f, 1.f)) * RANGE;
    return Vec2{x, y} / float(row * SQUARE);
}

Image Paints::squares(const std::function<Color(const Paint&, Vec2 place)>& color) const {
    int row = side();
    Image image(row * SQUARE, row * SQUARE);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            auto number = size_t(y / SQUARE * row + x / SQUARE);
            auto share = [](int pixel) { return std::clamp(float(pixel % SQUARE - MARGIN) / RANGE, 0.f, 1.f); };
            // Squares left over repeat the last paint, so there must be at least one.
            image.set(x, y, color(_paints[std::min(number, _paints.size() - 1)], {share(x), share(y)}));
        }
    }
    return image;
}

Image Paints::image() const {
    return squares([](const Paint& paint, Vec2 place) { return lit(paint.at(place.x), 1 - place.y); });
}

Image Paints::mask(const std::function<bool(const Paint&)>& wanted) const {
    constexpr float BRIGHT = 0.55f;
    return squares([&](const Paint& paint, Vec2) {
        float light = wanted(paint) ? BRIGHT : 0;
        return Color{light, light, light};
    });
}

}  // namespace assets
