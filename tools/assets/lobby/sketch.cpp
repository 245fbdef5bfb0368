/*
 * Collects shapes as SVG text and turns them into a Painting. Each drawing call appends to
 * _shapes, and its gradient, if it has one, to _gradients; end_sheet wraps both into a complete
 * SVG once they grow long. `paint` closes the last sheet, draws them all and lays them over each
 * other in the order they were made. Each `push` needs its `pop` before `paint`.
 */
#include "assets/lobby/sketch.h"

#include "assets/kit/workshop.h"
#include "engine/base/text.h"

#include <cmath>

namespace lobby {
namespace {

std::string color_words(const char* name, Color color) {
    return format("%s=\"#%s\" %s-opacity=\"%.3f\"", name, color_digits(color), name, color.a);
}

std::string point_words(Vec2 p) { return format("%.1f %.1f ", p.x, p.y); }

// A curve through all points, made of pieces whose ends run on smoothly into the next.
std::string curve(const std::vector<Vec2>& points, bool closed) {
    auto count = int(points.size());
    // Neighbours beyond the ends: a closed curve wraps around, an open one repeats its end points.
    // `points` must not be empty.
    auto at = [&](int i) { return points[size_t(closed ? (i + count) % count : std::clamp(i, 0, count - 1))]; };
    std::string path = "M" + point_words(points.front());
    for (int i = 0; i < count - (closed ? 0 : 1); ++i) {
        // The handles are a sixth of the way between the neighbours of a point, so both pieces
        // meet there in one direction. For an open line through (0, 0), (60, 0), (60, 60) the
        // first piece has handles (10, 0) and (50, -10), and the second starts with (70, 10),
        // straight on through (60, 0).
        Vec2 from = at(i), to = at(i + 1);
        path +=
            "C" + point_words(from + (to - at(i - 1)) / 6) + point_words(to - (at(i + 2) - from) / 6) + point_words(to);
    }
    return closed ? path + "Z" : path;
}

}  // namespace

std::string Sketch::fill_words(const Fill& fill) {
    if (fill.direction == Vec2{}) {
        return color_words("fill", fill.first);
    }
    // The number is not reset with a new sheet, so no two gradients of a Sketch share an id.
    int number = _count++;
    _gradients += format("<linearGradient id=\"g%d\" x1=\"0\" y1=\"0\" x2=\"%.2f\" y2=\"%.2f\">", number,
                         fill.direction.x, fill.direction.y);
    for (auto [place, color] : {std::pair(0, fill.first), std::pair(1, fill.second)}) {
        _gradients += format("<stop offset=\"%d\" stop-color=\"#%s\" stop-opacity=\"%.3f\"/>", place,
                             color_digits(color), color.a);
    }
    _gradients += "</linearGradient>";
    return format("fill=\"url(#g%d)\"", number);
}

Sketch& Sketch::shape(const std::vector<Vec2>& corners, const Fill& fill) {
    std::string path = "M";
    for (Vec2 corner : corners) {
        path += point_words(corner);
    }
    _shapes += format("<path d=\"%sZ\" %s/>", path, fill_words(fill));
    end_shape();
    return *this;
}

Sketch& Sketch::blob(const std::vector<Vec2>& points, const Fill& fill) {
    _shapes += format("<path d=\"%s\" %s/>", curve(points, true), fill_words(fill));
    end_shape();
    return *this;
}

Sketch& Sketch::oval(Vec2 centre, Vec2 radii, const Fill& fill, float degrees) {
    _shapes +=
        format("<ellipse cx=\"%.1f\" cy=\"%.1f\" rx=\"%.1f\" ry=\"%.1f\" transform=\"rotate(%.1f %.1f %.1f)\" %s/>",
               centre.x, centre.y, radii.x, radii.y, degrees, centre.x, centre.y, fill_words(fill));
    end_shape();
    return *this;
}

Sketch& Sketch::box(Rect rect, const Fill& fill, float radius) {
    _shapes += format("<rect x=\"%.1f\" y=\"%.1f\" width=\"%.1f\" height=\"%.1f\" rx=\"%.1f\" %s/>", rect.x, rect.y,
                      rect.w, rect.h, radius, fill_words(fill));
    end_shape();
    return *this;
}

Sketch& Sketch::line(const std::vector<Vec2>& points, Color color, float width) {
    _shapes += format(
        "<path d=\"%s\" fill=\"none\" %s stroke-width=\"%.2f\" stroke-linecap=\"round\" "
        "stroke-linejoin=\"round\"/>",
        curve(points, false), color_words("stroke", color), width);
    end_shape();
    return *this;
}

Sketch& Sketch::push(Vec2 origin, float scale, float degrees, bool mirrored) {
    // SVG applies these from right to left: scale, then turn, then move. `origin` is therefore not
    // scaled, except by an outer `push`.
    _shapes += format("<g transform=\"translate(%.1f %.1f) rotate(%.1f) scale(%.4f %.4f)\">", origin.x, origin.y,
                      degrees, mirrored ? -scale : scale, scale);
    ++_depth;
    return *this;
}

Sketch& Sketch::pop() {
    _shapes += "</g>";
    --_depth;
    // Checked again here, as a sheet may have grown too long while the group was open.
    end_shape();
    return *this;
}

// Drawings may only be so long.
void Sketch::end_shape() {
    constexpr size_t LONGEST = 200'000;
    // Only outside all groups: a cut within one would leave its tag open and the shapes after it
    // without their place and size.
    if (_depth == 0 && _gradients.size() + _shapes.size() > LONGEST) {
        end_sheet();
    }
}

void Sketch::end_sheet() {
    _sheets.push_back(
        format("<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 %.0f %.0f\" width=\"%.0f\" "
               "height=\"%.0f\"><defs>%s</defs>%s</svg>",
               _size.x, _size.y, _size.x, _size.y, _gradients, _shapes));
    _gradients.clear();
    _shapes.clear();
}

Painting Sketch::paint() {
    // What was drawn since the last full sheet would be missing otherwise.
    end_sheet();
    Painting all(int(_size.x), int(_size.y));
    for (const std::string& sheet : _sheets) {
        std::optional<Image> image = draw_svg(sheet, all.width(), all.height());
        if (!image) {
            // `fail` doesn't return, so `image` holds a picture below.
            fail("a drawing can't be drawn");
        }
        Painting drawn(*image);
        for (int y = 0; y < all.height(); ++y) {
            for (int x = 0; x < all.width(); ++x) {
                all.pixel(x, y) = drawn.pixel(x, y).over(all.pixel(x, y));
            }
        }
    }
    return all;
}

}  // namespace lobby
