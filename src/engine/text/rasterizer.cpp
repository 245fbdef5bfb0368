/*
 * Draws one glyph into a bitmap of its own, placed relative to the pen. `rasterize` checks the
 * numbers, sets the size and has FreeType load the glyph into the face's slot, from which
 * `draw_letter` or `draw_emoji` then reads. Letters become coverage, filled by FreeType and, for
 * an outline, grown by distance to the nearest edge. Emojis are pictures of a fixed size that get
 * scaled in two passes. Each call that gets as far as loading overwrites the size and slot of the
 * shared face, so two calls on one face must not overlap.
 */
#include "engine/text/rasterizer.h"

#include "engine/text/faces.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

// In pixels, whereas `rasterize` receives quarters.
constexpr int MOST_OUTLINE = 64;
// FreeType counts in 64ths of a pixel.
constexpr int QUARTER = 16;

// FreeType counts rows upwards from the baseline, the bitmap downwards from its top. With `out.y`
// = -10, row 9 becomes 0 and row 0 becomes 9. The spans are clipped here because direct drawing
// knows nothing of the bitmap's size.
void add_spans(int y, int count, const FT_Span* spans, void* user) {
    GlyphBitmap& out = *static_cast<GlyphBitmap*>(user);
    int row = -1 - y - out.y;
    if (row < 0 || row >= out.height) {
        return;
    }
    uint8_t* line = out.pixels.data() + size_t(row) * size_t(out.width);
    for (const FT_Span& span : std::span(spans, size_t(count))) {
        int begin = std::max(span.x - out.x, 0);
        int end = std::min(span.x + span.len - out.x, out.width);
        std::fill(line + begin, line + std::max(begin, end), span.coverage);
    }
}

// In direct mode FreeType hands over finished spans instead of writing to a bitmap of its own, so
// no target is set.
void fill(FT_Library library, FT_Outline& shape, GlyphBitmap& out) {
    FT_Raster_Params how{};
    how.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT;
    how.gray_spans = add_spans;
    how.user = &out;
    FT_Outline_Render(library, &shape, &how);
}

// The edges of a glyph as straight pieces, in pixels.
class Edges {
public:
    explicit Edges(FT_Outline& shape) {
        FT_Outline_Funcs steps{};
        steps.move_to = [](const FT_Vector* to, void* me) { return static_cast<Edges*>(me)->move(point(*to)); };
        steps.line_to = [](const FT_Vector* to, void* me) { return static_cast<Edges*>(me)->line(point(*to)); };
        // A curve with one control point is turned into one with two, each two thirds of the way
        // from an end to the old point: 0, 3, 6 becomes 0, 2, 4, 6.
        steps.conic_to = [](const FT_Vector* a, const FT_Vector* to, void* me) {
            Edges& edges = *static_cast<Edges*>(me);
            Vec2 from = edges._pen;
            return edges.curve(from, mix(from, point(*a), 2 / 3.f), mix(point(*to), point(*a), 2 / 3.f), point(*to));
        };
        steps.cubic_to = [](const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* me) {
            Edges& edges = *static_cast<Edges*>(me);
            return edges.curve(edges._pen, point(*a), point(*b), point(*to));
        };
        FT_Outline_Decompose(&shape, &steps, this);
        // Closes the last contour; `move` does so for those before it.
        line(_start);
    }

    struct Edge {
        Vec2 from, to;
    };
    std::vector<Edge> all;

private:
    static Vec2 point(const FT_Vector& v) { return {float(v.x) / 64, float(v.y) / 64}; }

    int move(Vec2 to) {
        line(_start);
        _start = _pen = to;
        return 0;
    }
    int line(Vec2 to) {
        // Pieces without length are left out, because `grow` divides by the squared length.
        if (to != _pen) {
            all.push_back({_pen, to});
        }
        _pen = to;
        return 0;
    }
    // More pieces for longer curves, between 2 and 12: 25 pixels along the control points give 5.
    // `from` has to be a copy, since `line` moves the pen with every piece.
    int curve(Vec2 from, Vec2 a, Vec2 b, Vec2 to) {
        int steps = std::clamp(int(std::sqrt(distance(from, a) + distance(a, b) + distance(b, to))), 2, 12);
        for (int i = 1; i <= steps; ++i) {
            float t = float(i) / float(steps);
            Vec2 middle = mix(a, b, t);
            line(mix(mix(mix(from, a, t), middle, t), mix(middle, mix(b, to, t), t), t));
        }
        return 0;
    }

    Vec2 _start, _pen;
};

// Grows what is drawn by `radius` on all sides: each pixel asks how far it lies from the nearest edge. (Outlines drawn
// with a wide pen instead have holes where they cross themselves.)
void grow(FT_Outline& shape, float radius, GlyphBitmap& out) {
    // Pixels that no edge comes near keep this distance. It is far enough to give no coverage
    // outside and full coverage inside, so each edge needs to visit only its surroundings.
    float reach = radius + 1;
    std::vector<float> squares(out.pixels.size(), reach * reach);
    // The loop binds to a member of the temporary, which keeps the whole object alive until the
    // loop ends.
    for (const Edges::Edge& edge : Edges(shape).all) {
        // Flips y and moves the origin to the centre of the first pixel, so that whole numbers x
        // and y below are pixel centres.
        Vec2 from{edge.from.x - float(out.x) - 0.5f, -edge.from.y - float(out.y) - 0.5f};
        Vec2 along{edge.to.x - edge.from.x, edge.from.y - edge.to.y};
        float per_length = 1 / dot(along, along);
        int left = std::max(0, int(std::min(from.x, from.x + along.x) - reach));
        int right = std::min(out.width, int(std::max(from.x, from.x + along.x) + reach) + 1);
        int top = std::max(0, int(std::min(from.y, from.y + along.y) - reach));
        int bottom = std::min(out.height, int(std::max(from.y, from.y + along.y) + reach) + 1);
        for (int y = top; y < bottom; ++y) {
            float* row = squares.data() + size_t(y) * size_t(out.width);
            for (int x = left; x < right; ++x) {
                Vec2 away{float(x) - from.x, float(y) - from.y};
                // The nearest point of the edge; the clamp keeps it between the two ends.
                Vec2 rest = away - along * std::clamp(dot(away, along) * per_length, 0.f, 1.f);
                row[x] = std::min(row[x], dot(rest, rest));
            }
        }
    }
    for (size_t i = 0; i < squares.size(); ++i) {
        // The filled glyph tells on which side of the edge a pixel lies, so `fill` must have run
        // before. Inside, the distance is negative.
        float outside = out.pixels[i] < 128 ? std::sqrt(squares[i]) : -std::sqrt(squares[i]);
        // The rim is one pixel wide. For a radius of 2, coverage is full up to a distance of 1.5,
        // 128 at 2, and none from 2.5 on.
        float cover = std::clamp(radius + 0.5f - outside, 0.f, 1.f);
        out.pixels[i] = std::max(out.pixels[i], uint8_t(cover * 255 + 0.5f));
    }
}

bool draw_letter(FT_Face face, int outline, int shift, GlyphBitmap& out) {
    FT_Outline& shape = face->glyph->outline;
    if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE || shape.n_contours == 0) {
        return false;
    }
    // Comes before the box is measured, so that the box has room for the shift. It changes the
    // outline in the slot itself, which is why each call loads the glyph anew.
    FT_Outline_Translate(&shape, shift * QUARTER, 0);
    FT_BBox box;
    FT_Outline_Get_CBox(&shape, &box);
    int radius = outline * QUARTER;
    // The shift by 6 rounds down, also below zero, and the added 63 makes it round up. Without an
    // outline, -10 to 70 becomes -1 to 2, three pixels.
    int left = int((box.xMin - radius) >> 6);
    int right = int((box.xMax + radius + 63) >> 6);
    int bottom = int((box.yMin - radius) >> 6);
    int top = int((box.yMax + radius + 63) >> 6);
    out.x = left;
    out.y = -top;
    out.width = right - left;
    out.height = top - bottom;
    out.pixels.assign(size_t(out.width) * size_t(out.height), 0);
    fill(face->glyph->library, shape, out);
    if (outline > 0) {
        grow(shape, float(outline) / 4, out);
    }
    return true;
}

// How much each pixel of a row or column takes from the pixels of a larger or smaller one.
struct Weights {
    // The old pixel that the first of `parts` belongs to; the others follow it one by one.
    int first = 0;
    std::vector<float> parts;
};

// `scale` is new size by old size, `from` where the new pixels begin, in old ones.
std::vector<Weights> weights(int new_size, int old_size, float scale, float from) {
    float reach = std::max(1.f, 1 / scale);
    std::vector<Weights> out(static_cast<size_t>(new_size));
    for (int i = 0; i < new_size; ++i) {
        float centre = from + (float(i) + 0.5f) / scale;
        int first = int(std::floor(centre - reach));
        int last = int(std::ceil(centre + reach));
        Weights& w = out[size_t(i)];
        w.first = std::clamp(first, 0, old_size);
        float sum = 0;
        for (int j = first; j < last; ++j) {
            float part = std::max(0.f, 1 - std::abs(float(j) + 0.5f - centre) / reach);
            // Parts beyond the picture count in the sum but are not kept, so its borders fade into
            // transparency.
            sum += part;
            if (j >= 0 && j < old_size) {
                w.parts.push_back(part);
            }
        }
        for (float& part : w.parts) {
            part /= sum;
        }
    }
    return out;
}

// Scales each row and writes it as a column, so that two calls scale a picture in both directions.
std::vector<float> scale_rows(const std::vector<float>& in, int width, int height,
                              const std::vector<Weights>& columns) {
    std::vector<float> out(columns.size() * size_t(height) * 4);
    for (int y = 0; y < height; ++y) {
        for (size_t x = 0; x < columns.size(); ++x) {
            const float* from = in.data() + (size_t(y) * size_t(width) + size_t(columns[x].first)) * 4;
            // Rows and columns change places here, so the next call has to pass this height as its
            // width.
            float* to = &out[(x * size_t(height) + size_t(y)) * 4];
            for (float part : columns[x].parts) {
                for (int c = 0; c < 4; ++c) {
                    to[c] += part * *from++;
                }
            }
        }
    }
    return out;
}

bool draw_emoji(FT_Face face, float size, GlyphBitmap& out) {
    const FT_Bitmap& picture = face->glyph->bitmap;
    if (picture.pixel_mode != FT_PIXEL_MODE_BGRA || picture.width == 0 || picture.rows == 0) {
        return false;
    }
    int width = int(picture.width);
    int height = int(picture.rows);
    std::vector<float> pixels;
    pixels.reserve(size_t(width) * size_t(height) * 4);
    for (int y = 0; y < height; ++y) {
        // Rows may be padded, so each starts at a multiple of `pitch`, not of the width.
        const uint8_t* row = picture.buffer + y * picture.pitch;
        for (int x = 0; x < width; ++x, row += 4) {
            // FreeType delivers blue first; the bitmap wants red first. Both are premultiplied, so
            // the channels can be averaged separately.
            pixels.insert(pixels.end(), {float(row[2]), float(row[1]), float(row[0]), float(row[3])});
        }
    }
    float scale = size / float(face->size->metrics.y_ppem);
    float left = float(face->glyph->bitmap_left) * scale;
    float top = float(-face->glyph->bitmap_top) * scale;
    out.x = int(std::floor(left));
    out.y = int(std::floor(top));
    out.width = int(std::ceil(left + float(width) * scale)) - out.x;
    out.height = int(std::ceil(top + float(height) * scale)) - out.y;
    out.colored = true;
    // The box is widened to whole pixels, so it can begin before the picture. At scale 0.25 a left
    // edge of 1.5 gives x = 1, and the weights start at (1 - 1.5) / 0.25 = -2 old pixels.
    std::vector<float> turned =
        scale_rows(pixels, width, height, weights(out.width, width, scale, (float(out.x) - left) / scale));
    std::vector<float> scaled =
        scale_rows(turned, height, out.width, weights(out.height, height, scale, (float(out.y) - top) / scale));
    out.pixels.resize(scaled.size());
    std::ranges::transform(scaled, out.pixels.begin(), [](float v) { return uint8_t(std::min(v + 0.5f, 255.f)); });
    return true;
}

}  // namespace

bool rasterize(const Font& font, int face, int glyph, int size_quarters, int outline_quarters, GlyphBitmap& out,
               int shift) {
    // Cleared first, and the drawing functions refuse before they write, so `out` is empty
    // whenever the result is false.
    out = {};
    const std::vector<Face>& faces = font.faces().all;
    if (face < 0 || size_t(face) >= faces.size() || glyph < 0 || size_quarters <= 0 ||
        size_quarters > MAX_GLYPH_PIXELS * 4) {
        return false;
    }
    FT_Face shapes = faces[size_t(face)].outlines;
    if (faces[size_t(face)].colored) {
        // Picks the first size that the font has pictures in; `draw_emoji` scales from there.
        // `shift` has no effect on emojis.
        return outline_quarters <= 0 && FT_Select_Size(shapes, 0) == 0 &&
               FT_Load_Glyph(shapes, FT_UInt(glyph), FT_LOAD_COLOR) == 0 &&
               draw_emoji(shapes, float(size_quarters) / 4, out);
    }
    // At 72 dots per inch a point is a pixel, so 54 quarters become 864 64ths, which is 13.5
    // pixels. Without hinting, the letters keep their shape at every shift.
    return FT_Set_Char_Size(shapes, 0, size_quarters * QUARTER, 72, 72) == 0 &&
           FT_Load_Glyph(shapes, FT_UInt(glyph), FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) == 0 &&
           draw_letter(shapes, std::clamp(outline_quarters, 0, MOST_OUTLINE * 4), std::clamp(shift, 0, 3), out);
}

}  // namespace engine
