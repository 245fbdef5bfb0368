/*
 * Paints the pictures that cover the ground, made to repeat without a seam. Five of them are
 * painted twice, once as colours and once as grey grain, and with_grain() then packs both into one
 * image; the slabs are a single picture without grain. Places and sizes are parts of the picture
 * from 0 to 1, with y growing downwards. Later strokes cover earlier ones, so shadows come first
 * and highlights last. Each picture has its own dice, so changing one leaves the others as they
 * are.
 */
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
            // Only red is read, which is why the grain is painted in greys. Both paintings must
            // have the same size, as the loops go by the first alone.
            image.set(x, y, colors.pixel(x, y).with_alpha(std::clamp(grain.pixel(x, y).r, 0.f, 1.f)));
        }
    }
    return image;
}

}  // namespace

Image grass_texture() {
    Painting colors(SIZE, SIZE), grain(SIZE, SIZE);
    // Has to be set before anything is painted, so that strokes over one edge come in again at the
    // opposite one.
    colors.wraps = grain.wraps = true;
    // The last number repeats the factor on at, here and in the other calls of clouds(), so that
    // the pattern closes at the edges; change both together. The third number differs in each
    // call, or two layers would show the same pattern.
    colors.fill([](Vec2 at) { return mix("#7c9c50"_color, "#91b062"_color, 0.5f + 0.8f * clouds(at * 6, 3, 1, 6)); });
    grain.fill([](Vec2 at) {
        float g = 0.45f + 0.5f * clouds(at * 10, 3, 2, 10);
        return Color{g, g, g};
    });
    Dice dice("grass");
    // Clumps first, their blades on top.
    for (int i = 0; i < 150; ++i) {
        Vec2 foot{dice.real(), dice.real()};
        Color color = dice.pick({"#6d8f45"_color, "#84a555"_color, "#9cb765"_color});
        for (int k = 0; k < 9; ++k) {
            // Tips lean away from the foot, so the clump fans out: a root 0.01 to its right gets a
            // tip another 0.014 to the right.
            Vec2 root = foot + dice.in_circle(0.014f),
                 tip = root + Vec2{(root.x - foot.x) * 1.4f, dice.real(-0.045f, -0.022f)};
            colors.stroke({root, mix(root, tip, 0.6f), tip}, {0.011f, 0.007f, 0.001f},
                          color.lightened(0.05f * float(k % 3)).with_alpha(0.5f), 0.002f);
        }
    }
    for (int i = 0; i < 2200; ++i) {
        // Each blade goes into both paintings along the same line, so that the grain rises where a
        // blade can be seen. The clumps above change the colours only.
        Vec2 root{dice.real(), dice.real()}, tip = root + Vec2{dice.real(-0.008f, 0.008f), dice.real(-0.026f, -0.012f)};
        Color blade = dice.pick({"#719248"_color, "#85a556"_color, "#9bba6c"_color, "#a9c173"_color});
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
        // The shadow comes first, slightly larger and moved down and right, so that only its rim
        // shows past the pebble. All three ovals share one turn to stay in line.
        colors.oval(at + Vec2{0.002f, 0.003f}, radii * 1.15f, "#9a7a5a"_color.with_alpha(0.5f), 0.003f, turn);
        colors.oval(at, radii, dice.pick({"#d2c1a6"_color, "#c4ad8f"_color, "#d8c5a6"_color}), 0.002f, turn);
        grain.oval(at, radii * 1.2f, {1, 1, 1, 0.8f}, 0.003f, turn);
    }
    return with_grain(colors, grain);
}

Image moss_texture() {
    Painting colors(SIZE, SIZE), grain(SIZE, SIZE);
    colors.wraps = grain.wraps = true;
    colors.fill([](Vec2 at) { return mix("#56806a"_color, "#7ea081"_color, 0.5f + 0.9f * clouds(at * 7, 3, 21, 7)); });
    grain.fill([](Vec2 at) {
        float g = 0.45f + 0.5f * clouds(at * 10, 3, 22, 10);
        return Color{g, g, g};
    });
    Dice dice("moss");
    for (int i = 0; i < 420; ++i) {
        // Cushions, lit from above.
        Vec2 at{dice.real(), dice.real()};
        float size = dice.real(0.008f, 0.026f);
        // The dark dot lies lower by a third of the size and the lighter one covers most of it,
        // which leaves shade along the lower edge.
        colors.dot(at + Vec2{0, size * 0.35f}, size, "#4a7262"_color.with_alpha(0.3f), size * 0.5f);
        colors.dot(at, size * 0.8f, dice.pick({"#7fa585"_color, "#8fb38a"_color, "#6f9a7c"_color}).with_alpha(0.45f),
                   size * 0.6f);
        float high = dice.real(0.5f, 1);
        grain.dot(at, size, {high, high, high, 0.6f}, size * 0.4f);
    }
    for (int i = 0; i < 500; ++i) {
        // These blades are left out of the grain, which keeps to the round cushions.
        Vec2 root{dice.real(), dice.real()}, tip = root + Vec2{dice.real(-0.01f, 0.01f), dice.real(-0.03f, -0.012f)};
        colors.stroke({root, tip}, {0.006f, 0.001f}, dice.pick({"#9abf94"_color, "#6a9479"_color}).with_alpha(0.45f),
                      0.002f);
    }
    return with_grain(colors, grain);
}

Image leaf_path_texture() {
    Painting colors(SIZE, SIZE), grain(SIZE, SIZE);
    colors.wraps = grain.wraps = true;
    colors.fill([](Vec2 at) { return mix("#7d6f74"_color, "#9b8a88"_color, 0.5f + 0.8f * clouds(at * 5, 4, 23, 5)); });
    grain.fill([](Vec2 at) {
        float g = 0.45f + 0.5f * clouds(at * 12, 3, 24, 12);
        return Color{g, g, g};
    });
    Dice dice("fallen leaves");
    for (int i = 0; i < 190; ++i) {
        Vec2 at{dice.real(), dice.real()}, way = dice.in_circle(0.022f);
        Color color = dice.pick({"#b08a5e"_color, "#a8745a"_color, "#8d8a66"_color, "#6f7f6e"_color, "#c29c66"_color});
        // Three widths, thin, broad and thin, turn a stroke into a leaf. Its shadow is moved at
        // the stalk and the middle but shares the tip, so the leaf seems to touch the ground
        // there.
        colors.stroke({at + Vec2{0.002f, 0.004f}, at + way * 0.5f + Vec2{0.002f, 0.004f}, at + way},
                      {0.002f, 0.016f, 0.001f}, "#5d5058"_color.with_alpha(0.5f), 0.003f);
        colors.stroke({at, at + way * 0.5f, at + way}, {0.002f, 0.015f, 0.001f}, color.with_alpha(0.85f), 0.002f);
    }
    return with_grain(colors, grain);
}

Image concrete_texture() {
    Painting colors(SIZE, SIZE), grain(SIZE, SIZE);
    colors.wraps = grain.wraps = true;
    colors.fill([](Vec2 at) { return mix("#a59d93"_color, "#c2b8a9"_color, 0.5f + 0.7f * clouds(at * 5, 4, 31, 5)); });
    grain.fill([](Vec2 at) {
        float g = 0.5f + 0.4f * clouds(at * 12, 3, 32, 12);
        return Color{g, g, g};
    });
    Dice dice("concrete");
    // Stains are faint and change the colours only, as they have no height.
    for (int i = 0; i < 26; ++i) {
        colors.dot({dice.real(), dice.real()}, dice.real(0.02f, 0.07f),
                   dice.pick({"#8b8078"_color, "#cdbfa8"_color, "#b0805c"_color}).with_alpha(0.14f), 0.03f);
    }
    // Joints lie half a picture apart, so the plates come out equally large across the repeat as
    // well: from 0.51 the next one is at 1.01.
    for (float joint : {0.01f, 0.51f}) {
        for (bool across : {false, true}) {
            auto at = [&](float along, float beside) { return across ? Vec2{along, beside} : Vec2{beside, along}; };
            // The light line goes down first and the dark joint covers part of it, leaving a
            // bright edge on one side.
            colors.stroke({at(0, joint + 0.005f), at(1, joint + 0.005f)}, {0.006f, 0.006f}, "#ddd2bf"_color, 0.002f);
            colors.stroke({at(0, joint), at(1, joint)}, {0.007f, 0.007f}, "#6f675f"_color, 0.002f);
            // Nearly black and wider than the painted joint, so the grain drops to almost nothing
            // along it.
            grain.stroke({at(0, joint), at(1, joint)}, {0.02f, 0.02f}, {0, 0, 0, 0.9f}, 0.004f);
        }
    }
    return with_grain(colors, grain);
}

Image slabs_texture() {
    // Four times as wide as high, so the same number means four times as many pixels across as
    // down. The corners below therefore use cut across and cut * 4 down: about 10 pixels each way.
    Painting picture(512, 128);
    picture.wraps = true;
    picture.fill(
        [](Vec2 at) { return mix("#8d8168"_color, "#a2977a"_color, 0.5f + 0.6f * clouds(at * 12, 2, 5, 12)); });
    Dice dice("slabs");
    const float ends[] = {0, 0.27f, 0.5f, 0.74f, 1};
    const Color colors[] = {"#c9bba2"_color, "#bcae98"_color, "#d2c4a8"_color, "#c3b39f"_color};
    for (int i = 0; i < 4; ++i) {
        // Each slab gives up 0.008 at both ends, so joints are 0.016 wide, about 8 pixels. The
        // ends at 0 and 1 make the same joint between two repeats.
        float left = ends[i] + 0.008f, right = ends[i + 1] - 0.008f, low = 0.045f, high = 0.955f, cut = 0.02f;
        std::vector<Vec2> slab{
            {left + cut, low},   {right - cut, low + 0.01f},  {right, low + cut * 4}, {right - 0.002f, high - cut * 4},
            {right - cut, high}, {left + cut, high - 0.012f}, {left, high - cut * 4}, {left + 0.003f, low + cut * 4}};
        auto moved = [&](Vec2 by) {
            std::vector<Vec2> result = slab;
            for (Vec2& p : result) {
                p += by;
            }
            return result;
        };
        // From the bottom up: a shadow moved down, the slab, a highlight moved up, and the slab's
        // colour again at half strength, which tones the highlight down.
        picture.area(moved({0.002f, 0.016f}), "#7d705c"_color.with_alpha(0.6f), 0.006f);
        picture.area(slab, colors[i], 0.004f);
        picture.area(moved({-0.0015f, -0.01f}), colors[i].lightened(0.25f).with_alpha(0.35f), 0.02f);
        picture.area(moved({0, 0}), colors[i].with_alpha(0.5f), 0.03f);
    }
    // Comes after all the slabs, so that the same faint patches run over stones and joints alike.
    picture.change([](Vec2 at, Color there) { return there.darkened(0.06f * clouds(at * 9, 3, 6, 9)); });
    return picture.image();
}

}  // namespace maps
