/*
 * Paints a square picture for a shape by walking over its triangles in the picture and asking a
 * function for the colour of each pixel they touch. Place, normal, tone and light are mixed from
 * the corners by the pixel's weights. A table with one number per pixel goes along: it settles
 * which triangle wins a pixel, and afterwards tells the filling of gaps which pixels are still
 * empty. The variant with light cuts the shape apart first, then paints at double size and scales
 * down.
 */
#include "assets/kit/paint_on.h"

#include "assets/kit/light.h"

namespace assets {
namespace {

// What the corners of a triangle say about a place between them.
struct Weights {
    float a, b, c;

    template <class T>
    T operator()(const T& x, const T& y, const T& z) const {
        return x * a + y * b + z * c;
    }
};

// Calls `visit(x, y, weights)` for each pixel that a triangle touches, a bit beyond its edges too.
template <class Visit>
void each_pixel(Vec2 a, Vec2 b, Vec2 c, int size, Visit&& visit) {
    constexpr float BEYOND = 0.75f;
    // Twice the area, with a sign for the direction of the corners. The weights are divided by it,
    // so they are positive inside whichever way the triangle runs; one without area is skipped, as
    // it would divide by zero.
    float area = cross(b - a, c - a);
    if (std::abs(area) < 1e-9f) {
        return;
    }
    auto first = [&](float x, float y, float z) {
        return std::clamp(int(std::floor(std::min({x, y, z}) - BEYOND)), 0, size - 1);
    };
    auto last = [&](float x, float y, float z) {
        return std::clamp(int(std::ceil(std::max({x, y, z}) + BEYOND)), 0, size - 1);
    };
    // How far outside of each edge still counts.
    Vec3 slack = Vec3{distance(b, c), distance(c, a), distance(a, b)} * (BEYOND / std::abs(area));
    for (int y = first(a.y, b.y, c.y); y <= last(a.y, b.y, c.y); ++y) {
        for (int x = first(a.x, b.x, c.x); x <= last(a.x, b.x, c.x); ++x) {
            Vec2 p{float(x) + 0.5f, float(y) + 0.5f};
            Weights w{cross(c - b, p - b) / area, cross(a - c, p - c) / area, cross(b - a, p - a) / area};
            // A weight falls by edge length / `area` for each pixel outward. With an edge of 10
            // and an `area` of 100 that is 0.1 a pixel, so 0.75 pixels allow -0.075.
            if (w.a >= -slack.x && w.b >= -slack.y && w.c >= -slack.z) {
                visit(x, y, w);
            }
        }
    }
}

// Gives empty pixels the colour of their neighbours, so that smaller copies of the picture have no dark seams.
void fill_gaps(Image& image, std::vector<float>& known) {
    int size = image.width;
    for (int pass = 0; pass < 12; ++pass) {
        // Reads from copies, so that each pass grows the painted part by one pixel only. Without
        // them, colours would run on to the right and down within a single pass.
        Image before = image;
        std::vector<float> was = known;
        for (int i = 0; i < size * size; ++i) {
            if (was[size_t(i)] > -1e8f) {
                continue;
            }
            Color sum{0, 0, 0, 0};
            float count = 0;
            for (auto [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
                int x = i % size + dx, y = i / size + dy;
                if (x >= 0 && y >= 0 && x < size && y < size && was[size_t(y * size + x)] > -1e8f) {
                    const uint8_t* p = before.at(x, y);
                    sum = {sum.r + p[0], sum.g + p[1], sum.b + p[2], sum.a + p[3]};
                    ++count;
                }
            }
            if (count > 0) {
                // The mean, brought from bytes to 0 to 1: neighbours of 100 and 200 give 300 / (2
                // * 255) = 0.588, which is 150 again.
                float share = 1 / (count * 255);
                image.set(i % size, i / size, {sum.r * share, sum.g * share, sum.b * share, sum.a * share});
                known[size_t(i)] = 0;
            }
        }
    }
}

}  // namespace

Image paint_spots(const Shape& shape, int size, const std::function<Color(const Spot&)>& color, bool second) {
    Image image(size, size);
    // How deep within its triangle each pixel lies; where two want the same one, the deeper one has it.
    std::vector<float> known(size_t(size) * size_t(size), -1e9f);
    auto normals = shape.corner_normals();
    for (size_t f = 0; f < shape.faces.size(); ++f) {
        const Face& face = shape.faces[f];
        // Splits a face into a fan around its first corner: four corners give 0, 1, 2 and 0, 2, 3.
        for (size_t b = 1, c = 2; int(c) < face.size(); ++b, ++c) {
            const Corner &x = face.corners[0], &y = face.corners[b], &z = face.corners[c];
            const Point &p = shape.points[size_t(x.point)], &q = shape.points[size_t(y.point)],
                        &r = shape.points[size_t(z.point)];
            Vec2 Corner::* uv = second ? &Corner::uv2 : &Corner::uv;
            auto scale = float(size);
            each_pixel(x.*uv * scale, y.*uv * scale, z.*uv * scale, size, [&](int column, int row, Weights w) {
                float& best = known[size_t(row * size + column)];
                // Inside a triangle the depth is capped at 0, so the first one there keeps the
                // pixel. Beyond an edge it is negative and gives way to a triangle that really
                // covers the pixel. `color` may thus be asked more than once for the same pixel.
                if (float depth = std::min({w.a, w.b, w.c, 0.f}); depth > best) {
                    best = depth;
                    image.set(column, row,
                              color({.at = w(p.at, q.at, r.at),
                                     .normal = normalized(w(normals[f][0], normals[f][b], normals[f][c])),
                                     .color = face.paint.at(std::clamp(w(p.tone, q.tone, r.tone), 0.f, 1.f)),
                                     .light = w(x.light, y.light, z.light),
                                     .face = int(f),
                                     .uv = w(x.*uv, y.*uv, z.*uv)}));
                }
            });
        }
    }
    fill_gaps(image, known);
    return image;
}

// Four pixels for one make smooth edges.
Image paint_on(Shape& shape, int size, const std::function<Color(const Spot&)>& color) {
    // Has to come first, since the painting reads the places that this writes into the shape. The
    // margin is meant for the final size and is twice as many pixels in the fine picture.
    unwrap(shape, {.size = size});
    Image fine = paint_spots(shape, size * 2, [&](const Spot& spot) { return lit(color(spot), spot.light); });
    return scaled(fine, size, size);
}

}  // namespace assets
