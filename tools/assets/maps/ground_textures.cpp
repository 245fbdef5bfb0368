#include "assets/maps/ground_textures.h"

#include "assets/kit/painting.h"

namespace maps {
namespace {

constexpr int SIZE = 512;

// Puts the brightness of a second picture into the opacity of the first.
Image with_grain(const Painting& colors, const Painting& grain) {
    Image image(colors.width(), colors.height());
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            image.set(x, y, colors.pixel(x, y).with_alpha(std::clamp(grain.pixel(x, y).r, 0.f, 1.f)));
        }
    }
    return image;
}

}  // namespace

Image grass_texture() {
    Painting colors(SIZE, SIZE), grain(SIZE, SIZE);
    colors.wraps = grain.wraps = true;
    colors.fill([](Vec2 at) { return mix("#7d9a55"_color, "#92ae68"_color, 0.5f + 0.8f * clouds(at * 6, 3, 1, 6)); });
    grain.fill([](Vec2 at) {
        float g = 0.45f + 0.5f * clouds(at * 10, 3, 2, 10);
        return Color{g, g, g};
    });
    Dice dice("grass");
    for (int i = 0; i < 2200; ++i) {
        Vec2 root{dice.real(), dice.real()}, tip = root + Vec2{dice.real(-0.008f, 0.008f), dice.real(-0.026f, -0.012f)};
        Color blade = dice.pick({"#73904d"_color, "#86a35c"_color, "#9cb872"_color, "#a9bf79"_color});
        colors.stroke({root, tip}, {0.006f, 0.001f}, blade.with_alpha(0.4f), 0.002f);
        float high = dice.real(0.4f, 1);
        grain.stroke({root, tip}, {0.008f, 0.002f}, {high, high, high, 0.7f}, 0.002f);
    }
    return with_grain(colors, grain);
}

Image earth_texture() {
    Painting colors(SIZE, SIZE), grain(SIZE, SIZE);
    colors.wraps = grain.wraps = true;
    colors.fill([](Vec2 at) { return mix("#b99a77"_color, "#cbb08d"_color, 0.5f + 0.8f * clouds(at * 5, 4, 3, 5)); });
    grain.fill([](Vec2 at) {
        float g = 0.45f + 0.5f * clouds(at * 12, 3, 4, 12);
        return Color{g, g, g};
    });
    Dice dice("earth");
    for (int i = 0; i < 130; ++i) {
        Vec2 at{dice.real(), dice.real()};
        float size = dice.real(0.004f, 0.012f), turn = dice.real(0, 180);
        Vec2 radii{size, size * dice.real(0.6f, 0.9f)};
        colors.oval(at + Vec2{0.002f, 0.003f}, radii * 1.15f, "#9a7a5a"_color.with_alpha(0.5f), 0.003f, turn);
        colors.oval(at, radii, dice.pick({"#d2c1a6"_color, "#c4ad8f"_color, "#d8c5a6"_color}), 0.002f, turn);
        grain.oval(at, radii * 1.2f, {1, 1, 1, 0.8f}, 0.003f, turn);
    }
    return with_grain(colors, grain);
}

}  // namespace maps
