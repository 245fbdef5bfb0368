/*
 * Turns forms into shaded colour. `push` and `pop` keep a stack of places, and `measure` samples a
 * placed form as distances in units of the picture, negative inside. `add` uses these distances
 * for the shadow, for a height map that gives each pixel its slope and light, and for the rim;
 * `tint` and `lay` only need them for a soft edge. Everything is painted straight into one large
 * picture, so later calls cover earlier ones, and `picture(width)` finally averages it down.
 */
#include "assets/icons/relief.h"

#include <cmath>

namespace assets {
namespace {

// Points towards the light: left, up (y grows downwards) and out of the picture. Its z is about
// 0.67, which `lit` takes as the light on a flat surface.
const Vec3 SUN = normalized(Vec3{-0.5f, -0.62f, 0.72f});
constexpr Color SUNLIGHT = "#fff3cf"_color;

// Deeper in its own hue, never grey.
Color deepened(Color color, float by) {
    // Squaring lowers weak channels more than strong ones, which keeps the hue. A channel of 0.5
    // goes to 0.25 before the factors, one of 0.9 only to 0.81. Alpha stays as it is.
    Color deep = color * color;
    return mix(color, Color{deep.r * 0.72f, deep.g * 0.6f, deep.b * 0.74f, color.a}, by);
}

}  // namespace

// Distances to a form, a value for each pixel of a part of the picture.
struct Relief::Field {
    // Position and size are in pixels of the picture. Values are stored row by row.
    int left = 0, top = 0, width = 0, height = 0;
    std::vector<float> values;

    float& at(int x, int y) { return values[size_t(y) * size_t(width) + size_t(x)]; }
    // Also beyond its edges.
    float near(int x, int y) const {
        return values[size_t(std::clamp(y, 0, height - 1)) * size_t(width) + size_t(std::clamp(x, 0, width - 1))];
    }
    void smooth(int passes) {
        for (int pass = 0; pass < passes; ++pass) {
            // Each pass reads from a copy, otherwise pixels already smoothed would leak into their
            // neighbours. The weights add up to 1: a lone 8 among zeros becomes 4, with 1 on each
            // of its four sides.
            Field before = *this;
            for (int y = 0; y < height; ++y) {
                for (int x = 0; x < width; ++x) {
                    at(x, y) = before.near(x, y) / 2 + (before.near(x - 1, y) + before.near(x + 1, y) +
                                                        before.near(x, y - 1) + before.near(x, y + 1)) /
                                                           8;
                }
            }
        }
    }
};

Relief::Relief(Vec2 size, float pixels)
    : _size(size), _pixels(pixels), _picture(int(std::lround(size.x * pixels)), int(std::lround(size.y * pixels))) {}

// `_size` is read before the picture is moved away, because it is declared before `_picture`. That
// order of the members has to stay.
Relief::Relief(Painting picture)
    : _size{float(picture.width()), float(picture.height())}, _pixels(1), _picture(std::move(picture)) {}

Relief& Relief::push(Vec2 moved, float degrees, float size, bool mirrored) {
    // A point is first sized and mirrored, then turned, then moved, and all that within the place
    // that was current before.
    _places.push_back(_places.back() * Placement2::moved(moved) * Placement2::turned(radians(degrees)) *
                      Placement2::sized({mirrored ? -size : size, size}));
    return *this;
}

Relief& Relief::pop() {
    // The first place belongs to the picture itself and must stay, since `scale` and `measure`
    // read the last one without asking. So each `pop` needs its own `push`.
    _places.pop_back();
    return *this;
}

Relief::Field Relief::measure(const Form& form, float margin) const {
    Form placed = form.placed(_places.back());
    Rect part = placed.bounds().grown(margin).cut({0, 0, _size.x, _size.y});
    Field field;
    field.left = int(std::floor(part.x * _pixels));
    field.top = int(std::floor(part.y * _pixels));
    // The picture was rounded to whole pixels, so rounding up may point past it: 10.1 units at 2
    // pixels make it 20 wide, but here give 21. A form outside the picture ends up with no values
    // at all.
    field.width = std::min(int(std::ceil(part.right() * _pixels)), _picture.width()) - field.left;
    field.height = std::min(int(std::ceil(part.bottom() * _pixels)), _picture.height()) - field.top;
    field.values.resize(size_t(std::max(field.width, 0)) * size_t(std::max(field.height, 0)));
    for (int y = 0; y < field.height; ++y) {
        for (int x = 0; x < field.width; ++x) {
            // Measured at the centre of each pixel and converted back from pixels to units.
            field.at(x, y) = placed(Vec2{float(field.left + x) + 0.5f, float(field.top + y) + 0.5f} / _pixels);
        }
    }
    return field;
}

void Relief::shade_below(const Field& depth, float strength) {
    float soft = 5 * scale();
    int away = int(std::lround(2.4f * scale() * _pixels));
    for (int y = 0; y < depth.height; ++y) {
        for (int x = 0; x < depth.width; ++x) {
            // Looks up and to the left, so the shadow falls to the lower right, by 2.4 units. It
            // fades over 5 units to either side of the shifted edge. Pixels keep their alpha, so
            // no shadow appears on empty ground.
            float dark = strength * 0.55f * smooth_step(soft, -soft, depth.near(x - away, y - away));
            Color& there = _picture.pixel(depth.left + x, depth.top + y);
            there = deepened(there, dark);
        }
    }
}

// Heights, which rise from the edge like a quarter of a circle.
Relief::Field Relief::surface(const Field& depth, float round) const {
    // Needs at least one value, which `add` has made sure of.
    float deepest = -*std::ranges::min_element(depth.values);
    // A form thinner than `round` still bends up to its middle instead of being cut off halfway.
    // The lower limit keeps the division below sound.
    round = std::max(std::min(round, deepest), 0.5f);
    Field heights = depth;
    for (float& value : heights.values) {
        // Outside the form the height is 0. With a round of 14, a point 7 units inside rises to 14
        // * sin(45 degrees), about 9.9.
        float up = std::clamp(-value / round, 0.f, 1.f);
        value = round * std::sin(up * PI / 2);
    }
    // Softens the ridges where slopes from two edges meet. A round of 12 or more at 2.04 pixels a
    // unit takes 8 passes; the limit keeps large forms from taking ever more.
    heights.smooth(int(std::ceil(std::min(round, 12.f) * _pixels * 0.3f)));
    return heights;
}

Color Relief::lit(Color color, Vec3 normal, float gloss) const {
    // Exactly 0 on a flat surface, which therefore keeps its own colour. Only slopes get lighter
    // or deeper.
    float light = dot(normal, SUN) - SUN.z;
    color = light > 0 ? mix(color, SUNLIGHT.with_alpha(color.a), light * 0.9f) : deepened(color, -light * 0.85f);
    if (gloss > 0) {
        // Compares the slope with the direction halfway between sun and viewer; the high power
        // makes the shine small and sharp.
        float mirrored = std::pow(std::max(dot(normal, normalized(SUN + Vec3{0, 0, 1})), 0.f), 40.f);
        // Fades the shine out on nearly flat surfaces, which would otherwise get a pale veil.
        float bent = std::min(length(Vec2{normal.x, normal.y}) * 5, 1.f);
        color = mix(color, Color{1, 1, 1, color.a}, mirrored * bent * gloss * 0.8f);
    }
    return color;
}

Relief& Relief::add(const Form& form, const Look& look) {
    // The shadow reaches 5 + 2.4 units beyond the form, so a smaller margin would cut it off.
    Field depth = measure(form, 8 * scale());
    if (depth.values.empty()) {
        return *this;
    }
    // Must come before the form itself is painted, or it would darken that as well.
    if (look.shadow > 0) {
        shade_below(depth, look.shadow);
    }
    Field heights = surface(depth, look.round * scale());
    Color low = look.low.a > 0 ? look.low : deepened(look.color, 0.22f);
    float rim = look.rim * scale();
    for (int y = 0; y < depth.height; ++y) {
        for (int x = 0; x < depth.width; ++x) {
            // Smooths the edge over one pixel: half covered right on it, fully covered half a
            // pixel further in.
            float cover = std::clamp(0.5f - depth.at(x, y) * _pixels, 0.f, 1.f);
            if (cover <= 0) {
                continue;
            }
            float right = heights.near(x + 1, y) - heights.near(x - 1, y);
            float down = heights.near(x, y + 1) - heights.near(x, y - 1);
            // The differences span two pixels; times `_pixels` / 2 they become a rise per unit,
            // the same at any resolution. The minus makes ground that rises to the right face
            // left.
            Vec3 normal = normalized(Vec3{-right * _pixels / 2, -down * _pixels / 2, 1});
            // The blend to `low` runs down the measured part, margin included, so both ends of a
            // form are a little short of the pure colours. It goes down the picture even if the
            // form is turned.
            Color color = lit(mix(look.color, low, float(y) / float(depth.height)), normal, look.gloss);
            if (rim > 0) {
                // Strongest in the outer 0.4 of the rim, then fading inwards until nothing is left
                // at its full width.
                color = deepened(color, 0.75f * smooth_step(-rim, -rim * 0.4f, depth.at(x, y)));
            }
            Color& there = _picture.pixel(depth.left + x, depth.top + y);
            there = color.faded(cover).over(there);
        }
    }
    return *this;
}

Relief& Relief::tint(const Form& form, Color color, float softness) {
    Field field = measure(form, softness * scale());
    // At least one pixel wide, so that hard edges are still smoothed.
    float edge = std::max(softness * scale(), 1 / _pixels);
    for (int y = 0; y < field.height; ++y) {
        for (int x = 0; x < field.width; ++x) {
            Color& there = _picture.pixel(field.left + x, field.top + y);
            float cover = color.a * smooth_step(edge / 2, -edge / 2, field.at(x, y));
            // Alpha stays what it was, so a tint on empty ground remains invisible.
            there = mix(there, color.with_alpha(there.a), cover);
        }
    }
    return *this;
}

Relief& Relief::lay(const Form& form, Color color, float softness) {
    Field field = measure(form, softness * scale());
    float edge = std::max(softness * scale(), 1 / _pixels);
    for (int y = 0; y < field.height; ++y) {
        for (int x = 0; x < field.width; ++x) {
            Color& there = _picture.pixel(field.left + x, field.top + y);
            // Unlike `tint`, this raises the alpha and so also shows where nothing was drawn.
            there = color.faded(smooth_step(edge / 2, -edge / 2, field.at(x, y))).over(there);
        }
    }
    return *this;
}

Relief& Relief::glow(Vec2 middle, float radius, Color color) {
    // Each oval has half its share of the radius and is soft over all of it, so it fades from its
    // middle out to that share. The three overlap in the middle, which makes it brightest there.
    for (float share : {1.f, 0.75f, 0.5f}) {
        lay(Form::oval(middle, Vec2{radius, radius} * share * 0.5f), color.faded(0.4f), radius * share);
    }
    return *this;
}

Painting Relief::picture(int width) const {
    // `width` must not exceed that of the painting and should divide it evenly: 204 / 68 = 3. Any
    // remainder is left out at the right and bottom.
    int times = _picture.width() / width;
    Painting small(width, _picture.height() / times);
    for (int y = 0; y < small.height(); ++y) {
        for (int x = 0; x < width; ++x) {
            Color sum{0, 0, 0, 0};
            for (int i = 0; i < times * times; ++i) {
                Color c = _picture.pixel(x * times + i % times, y * times + i / times);
                // Colours count by their alpha, otherwise empty pixels would bleed into the edges
                // of the icon. The alpha itself is averaged over the whole block.
                sum = {sum.r + c.r * c.a, sum.g + c.g * c.a, sum.b + c.b * c.a, sum.a + c.a};
            }
            if (sum.a > 0) {
                small.pixel(x, y) = {sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / float(times * times)};
            }
        }
    }
    return small;
}

}  // namespace assets
