/*
 * Keeps a picture as colours in floating point and changes it pixel by pixel. Shapes all take one
 * path: their places are stretched so that a unit is equally long across and down, a box is put
 * around them, and a function of distance decides how much of the colour each pixel in it gets.
 * Reading between pixels and blurring share another: colours are summed multiplied by their
 * opacity and divided again at the end.
 */
#include "assets/kit/painting.h"

#include "assets/kit/outline.h"

namespace assets {
namespace {

// `%` keeps the sign of `i`, hence the second round: for a size of 8, -1 becomes (-1 + 8) % 8 = 7.
int wrapped(int i, int size) { return (i % size + size) % size; }

// `a` is a running sum already multiplied by opacity, `b` a plain colour. This way clear pixels do
// not darken the mix: half red and half nothing stays pure red at opacity 0.5.
Color sum(Color a, Color b, float share) {
    return {a.r + b.r * b.a * share, a.g + b.g * b.a * share, a.b + b.b * b.a * share, a.a + b.a * share};
}

// Back from colours that were multiplied by their opacity.
Color divided(Color c, float by) {
    return c.a > 0 ? Color{c.r / c.a, c.g / c.a, c.b / c.a, c.a / by} : Color{0, 0, 0, 0};
}

Box around(const std::vector<Vec2>& places, float wider) {
    Box box;
    for (Vec2 p : places) {
        box.add(Vec3{p.x, p.y, 0});
    }
    return box.grown(wider);
}

}  // namespace

Painting::Painting(int width, int height, Color background)
    : _width(width), _height(height), _pixels(size_t(width) * size_t(height), background) {}

Painting::Painting(const Image& image) : Painting(image.width, image.height) {
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            const uint8_t* p = image.at(x, y);
            pixel(x, y) = {float(p[0]) / 255, float(p[1]) / 255, float(p[2]) / 255, float(p[3]) / 255};
        }
    }
}

Color Painting::at(Vec2 place) const {
    // Pixel centres lie at halves. With a width of 4, a place of 0.5 gives x = 1.5, so pixels 1
    // and 2 count half each.
    float x = place.x * float(_width) - 0.5f, y = place.y * float(_height) - 0.5f;
    int left = int(std::floor(x)), top = int(std::floor(y));
    Color all{0, 0, 0, 0};
    for (int i = 0; i < 4; ++i) {
        int px = left + (i & 1), py = top + (i >> 1);
        // Taken before `px` and `py` are wrapped or clamped, as the distance to the moved pixel
        // would be wrong. The four shares add up to 1.
        float share = (1 - std::abs(x - float(px))) * (1 - std::abs(y - float(py)));
        px = wraps ? wrapped(px, _width) : std::clamp(px, 0, _width - 1);
        py = wraps ? wrapped(py, _height) : std::clamp(py, 0, _height - 1);
        all = sum(all, pixel(px, py), share);
    }
    return divided(all, 1);
}

// ---- everywhere

Painting& Painting::fill(const std::function<Color(Vec2 at)>& color) {
    return change([&](Vec2 at, Color) { return color(at); });
}

Painting& Painting::change(const std::function<Color(Vec2 at, Color there)>& color) {
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            Vec2 at{(float(x) + 0.5f) / float(_width), (float(y) + 0.5f) / float(_height)};
            // Written in place, so a function that reads this painting itself finds earlier pixels
            // already changed.
            pixel(x, y) = color(at, pixel(x, y));
        }
    }
    return *this;
}

// Twice the mean of a square, which comes close to a round blur.
Painting& Painting::blur(float radius) {
    // In pixels to each side, measured by the width in both directions. A radius of 0.05 at a
    // width of 100 gives 3, a window of 7 pixels; a reach of 0 leaves the picture as it is.
    int reach = int(std::lround(radius * float(_width) * 0.6f));
    for (int pass = 0; pass < 4 && reach > 0; ++pass) {
        Painting before = *this;
        bool across = pass % 2 == 0;
        int length = across ? _width : _height;
        for (int line = 0; line < (across ? _height : _width); ++line) {
            auto at = [&](int i) {
                i = wraps ? wrapped(i, length) : std::clamp(i, 0, length - 1);
                return across ? before.pixel(i, line) : before.pixel(line, i);
            };
            Color all{0, 0, 0, 0};
            for (int i = -reach; i <= reach; ++i) {
                all = sum(all, at(i), 1);
            }
            for (int i = 0; i < length; ++i) {
                (across ? pixel(i, line) : pixel(line, i)) = divided(all, float(2 * reach + 1));
                // Moves the window on by one: the next pixel comes in, the last one behind goes
                // out. The work for a pixel therefore does not grow with the radius.
                all = sum(sum(all, at(i + reach + 1), 1), at(i - reach), -1);
            }
        }
    }
    return *this;
}

// ---- shapes

std::vector<Vec2> Painting::stretched(std::vector<Vec2> places) const {
    for (Vec2& place : places) {
        place = stretched(place);
    }
    return places;
}

void Painting::paint(Box around, Color color, float softness, const std::function<float(Vec2)>& distance) {
    // At least one pixel wide, which keeps edges smooth without any softness.
    float unit = float(_width), edge = std::max(softness, 1 / unit);
    around = around.grown(edge);
    auto first = [&](float at) { return int(std::floor(at * unit)); };
    for (int y = first(around.low.y); y <= first(around.high.y); ++y) {
        for (int x = first(around.low.x); x <= first(around.high.x); ++x) {
            bool inside = x >= 0 && y >= 0 && x < _width && y < _height;
            if (!inside && !wraps) {
                continue;
            }
            float far = distance(Vec2{float(x) + 0.5f, float(y) + 0.5f} / unit);
            // The fade lies half inside and half outside the edge: full at -edge / 2, half at 0,
            // nothing from edge / 2 on. A quarter of `edge` outside gives 0.25, which the curve
            // below turns into 0.16.
            float cover = std::clamp(0.5f - far / edge, 0.f, 1.f);
            if (cover > 0) {
                // The distance was asked at the place before wrapping, so the part beyond one side
                // continues on the other.
                Color& there = pixel(wrapped(x, _width), wrapped(y, _height));
                there = color.faded(cover * cover * (3 - 2 * cover)).over(there);
            }
        }
    }
}

Painting& Painting::dot(Vec2 middle, float radius, Color color, float softness) {
    Vec2 at = stretched(middle);
    paint(around({at}, radius), color, softness, [&](Vec2 p) { return distance(p, at) - radius; });
    return *this;
}

Painting& Painting::oval(Vec2 middle, Vec2 radii, Color color, float softness, float degrees) {
    Vec2 at = stretched(middle);
    Placement2 back = Placement2::turned(-radians(degrees));
    auto far = [&](Vec2 p) {
        Vec2 q = back * (p - at), r = q / radii;
        // `k` is 1 on the edge. Dividing by the slope turns it into nearly a distance, exact on
        // the axes: radii {4, 1} and q = {0, 2} give 2 * 1 / 2 = 1. In the middle the slope is 0,
        // so the smaller radius stands in.
        float k = length(r), slope = length(r / radii);
        return slope > 0 ? k * (k - 1) / slope : -std::min(radii.x, radii.y);
    };
    paint(around({at}, std::max(radii.x, radii.y)), color, softness, far);
    return *this;
}

Painting& Painting::stroke(const std::vector<Vec2>& line, const std::vector<float>& widths, Color color,
                           float softness) {
    std::vector<Vec2> places = stretched(line);
    // Needs at least one width.
    float widest = *std::max_element(widths.begin(), widths.end());
    paint(around(places, widest / 2), color, softness, [&](Vec2 p) { return stroke_distance(places, widths, p); });
    return *this;
}

Painting& Painting::area(const std::vector<Vec2>& outline, Color color, float softness) {
    std::vector<Vec2> corners = stretched(outline);
    paint(around(corners, 0), color, softness, [&](Vec2 p) { return outline_distance(corners, p); });
    return *this;
}

Painting& Painting::lay(const Painting& other, Rect place, float opacity) {
    return change([&](Vec2 at, Color there) {
        // Brings the place into the other picture's own 0 to 1: with a position and size of 0.5,
        // 0.75 becomes 0.5.
        return place.contains(at) ? other.at((at - place.position()) / place.size()).faded(opacity).over(there) : there;
    });
}

Image Painting::image() const {
    Image image(_width, _height);
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            image.set(x, y, pixel(x, y));
        }
    }
    return image;
}

}  // namespace assets
