#include "assets/maps/overview.h"

namespace maps {

Overview::Overview(Vec2 middle, float width, int size)
    : _corner(middle - Vec2{width, width} / 2),
      _scale(float(size * FINE) / width),
      _side(size * FINE),
      _colors(size_t(_side) * size_t(_side)),
      _heights(_colors.size(), -1e9f) {}

void Overview::ground(const std::function<Color(Vec2 at)>& color, const std::function<float(Vec2 at)>& height) {
    for (int y = 0; y < _side; ++y) {
        for (int x = 0; x < _side; ++x) {
            Vec2 at = _corner + Vec2{float(x) + 0.5f, float(y) + 0.5f} / _scale;
            size_t pixel = size_t(y) * size_t(_side) + size_t(x);
            _colors[pixel] = color(at);
            _heights[pixel] = height(at);
        }
    }
}

void Overview::add(const Shape& shape) {
    for (const Face& face : shape.faces) {
        Vec3 normal = shape.normal(face);
        if (normal.y <= 0) {
            continue;
        }
        float bright = 0.55f + 0.5f * std::max(0.f, dot(normal, normalized(Vec3{-0.45f, 1, -0.35f})));
        for (int i = 1; i + 1 < face.size(); ++i) {
            std::array<Vec3, 3> corners;
            std::array<Color, 3> colors;
            size_t k = 0;
            for (int corner : {0, i, i + 1}) {
                const Point& point = shape.points[size_t(face.point(corner))];
                corners[k] = point.at;
                Color c = face.paint.at(point.tone);
                colors[k++] = {c.r * bright, c.g * bright, c.b * bright};
            }
            draw(corners, colors);
        }
    }
}

void Overview::draw(const std::array<Vec3, 3>& corners, const std::array<Color, 3>& colors) {
    std::array<Vec2, 3> at;
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (size_t i = 0; i < 3; ++i) {
        at[i] = (Vec2{corners[i].x, corners[i].z} - _corner) * _scale - Vec2{0.5f, 0.5f};
        low = {std::min(low.x, at[i].x), std::min(low.y, at[i].y)};
        high = {std::max(high.x, at[i].x), std::max(high.y, at[i].y)};
    }
    float area = cross(at[1] - at[0], at[2] - at[0]);
    auto first = [](float v) { return std::max(0, int(std::ceil(v))); };
    auto last = [&](float v) { return std::min(_side - 1, int(std::floor(v))); };
    for (int y = first(low.y); y <= last(high.y) && area != 0; ++y) {
        for (int x = first(low.x); x <= last(high.x); ++x) {
            Vec2 p{float(x), float(y)};
            float a = cross(at[1] - p, at[2] - p) / area, b = cross(at[2] - p, at[0] - p) / area, c = 1 - a - b;
            size_t pixel = size_t(y) * size_t(_side) + size_t(x);
            float height = corners[0].y * a + corners[1].y * b + corners[2].y * c;
            if (a >= 0 && b >= 0 && c >= 0 && height > _heights[pixel]) {
                _heights[pixel] = height;
                auto mixed = [&](float Color::* channel) {
                    return colors[0].*channel * a + colors[1].*channel * b + colors[2].*channel * c;
                };
                _colors[pixel] = {mixed(&Color::r), mixed(&Color::g), mixed(&Color::b)};
            }
        }
    }
}

Image Overview::image() const {
    int size = _side / FINE;
    Image image(size, size);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            Color sum{0, 0, 0};
            for (int i = 0; i < FINE * FINE; ++i) {
                const Color& c = _colors[size_t(y * FINE + i / FINE) * size_t(_side) + size_t(x * FINE + i % FINE)];
                sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b};
            }
            constexpr float SHARE = 1.f / (FINE * FINE);
            image.set(x, y, {sum.r * SHARE, sum.g * SHARE, sum.b * SHARE});
        }
    }
    return image;
}

}  // namespace maps
