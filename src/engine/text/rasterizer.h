// Bitmaps of single glyphs, at the size in pixels at which they are shown.
//
//     PixelPlace at = pixel_place(glyph, run.size, origin, scale);
//     GlyphBitmap picture;
//     if (rasterize(font, glyph.face, glyph.glyph, quarters(run.size * scale), 0, picture, at.shift)) {
//         copy picture.pixels to (at.x + picture.x, at.y + picture.y)
//     }
//
// They depend on the arguments alone, so whoever draws keeps them in an atlas under exactly these numbers.
// Sizes come in quarters of a pixel, which is finer than the eye and keeps their number small.
#pragma once

#include "engine/base/math.h"
#include "engine/text/font.h"
#include "engine/text/layout.h"

#include <cmath>
#include <cstdint>
#include <vector>

namespace engine {

struct GlyphBitmap {
    int width = 0, height = 0;
    int x = 0, y = 0;             // of the top left corner, from the pen, downwards
    bool colored = false;         // 4 bytes a pixel, red first, premultiplied; otherwise one byte of coverage
    std::vector<uint8_t> pixels;  // rows from the top, without gaps
};

// The largest size in pixels; whoever wants more stretches the bitmap.
constexpr int MAX_GLYPH_PIXELS = 256;

// `outline` above 0 gives the glyph grown by that much on all sides, to lie under the plain one. `shift` moves the
// outline of the letter to the right by 0 to 3 quarters of a pixel, for even distances in small text.
// False when there is nothing to draw (a blank, the outline of a coloured emoji) or the numbers name no glyph.
bool rasterize(const Font& font, int face, int glyph, int size_quarters, int outline_quarters, GlyphBitmap& out,
               int shift = 0);

inline int quarters(float pixels) { return int(std::lround(pixels * 4)); }

// Where the pen of a glyph stands on the screen: always on a whole pixel, so that baselines are even, and in small
// text with a shift. Beyond this size nobody sees a quarter of a pixel, and four times the bitmaps would be wasted.
constexpr float SHIFTED_BELOW = 24;

struct PixelPlace {
    int x = 0, y = 0;
    int shift = 0;
};

// `origin` is the layout's top left corner in pixels, `size` that of the glyph's run in design units.
inline PixelPlace pixel_place(const PlacedGlyph& g, float size, Vec2 origin, float scale) {
    float x = origin.x + g.x * scale;
    int y = int(std::floor(origin.y + g.y * scale + 0.5f)) - int(std::floor(g.raised * scale + 0.5f));
    if (g.colored || size * scale >= SHIFTED_BELOW) {
        return {int(std::floor(x + 0.5f)), y, 0};
    }
    int quarter = int(std::floor(x * 4 + 0.5f));
    return {quarter >> 2, y, quarter & 3};
}

}  // namespace engine
