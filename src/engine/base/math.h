// Plain geometry: points, rotations, placements, boxes and colours, with nothing hidden in them.
//
//     Placement seat = host * Placement::moved({0, 4, -2});
//     Vec3 hand = seat * Vec3{0, 1, 0};
//
// Right-handed, y up. A placement is three columns and an origin; it is never split into rotation and scale,
// so mirrored, uneven and flat axes pass through unchanged.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {

constexpr float PI = 3.14159265358979f;
constexpr float TAU = 2 * PI;

constexpr float radians(float degrees) { return degrees * (PI / 180); }
constexpr float degrees(float radians) { return radians * (180 / PI); }
constexpr float mix(float a, float b, float t) { return a + (b - a) * t; }

struct Vec2 {
    float x = 0, y = 0;

    constexpr bool operator==(const Vec2&) const = default;
    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(Vec2 o) const { return {x / o.x, y / o.y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float s) { return *this = *this * s; }
};

constexpr float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float length(Vec2 v) { return std::sqrt(dot(v, v)); }
inline float distance(Vec2 a, Vec2 b) { return length(a - b); }
inline Vec2 normalized(Vec2 v) {
    float l = length(v);
    return l > 0 ? v / l : Vec2{};
}
constexpr Vec2 mix(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr bool operator==(const Vec3&) const = default;
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
};

constexpr float dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float length(Vec3 v) { return std::sqrt(dot(v, v)); }
inline float distance(Vec3 a, Vec3 b) { return length(a - b); }
// Zero stays zero.
inline Vec3 normalized(Vec3 v) {
    float l = length(v);
    return l > 0 ? v / l : Vec3{};
}
constexpr Vec3 mix(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
constexpr Vec3 lower(Vec3 a, Vec3 b) { return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}; }
constexpr Vec3 upper(Vec3 a, Vec3 b) { return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)}; }

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr bool operator==(const Vec4&) const = default;
    constexpr Vec4 operator+(Vec4 o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
    constexpr Vec4 operator-(Vec4 o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
    constexpr Vec4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
};

constexpr float dot(Vec4 a, Vec4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

// A rotation, as clips store it.
struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    constexpr bool operator==(const Quat&) const = default;
    constexpr Quat operator*(Quat o) const {
        return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
                w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
    }
    constexpr Quat inverse() const { return {-x, -y, -z, w}; }

    static Quat around(Vec3 axis, float angle) {
        Vec3 a = normalized(axis) * std::sin(angle / 2);
        return {a.x, a.y, a.z, std::cos(angle / 2)};
    }
    // The shortest turn that takes one unit vector to another.
    static Quat between(Vec3 from, Vec3 to);
};

Quat normalized(Quat q);
// Normalised linear mix along the shorter way: for neighbouring keys of a clip it can't be told from a slerp.
Quat mix(Quat a, Quat b, float t);

// Where something stands: three axis columns and an origin.
struct Placement {
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

    constexpr bool operator==(const Placement&) const = default;
    constexpr Vec3 operator*(Vec3 p) const { return x * p.x + y * p.y + z * p.z + origin; }
    // Turns and stretches, but does not move.
    constexpr Vec3 direction(Vec3 d) const { return x * d.x + y * d.y + z * d.z; }
    constexpr Placement operator*(const Placement& o) const {
        return {direction(o.x), direction(o.y), direction(o.z), *this * o.origin};
    }
    constexpr float determinant() const { return dot(x, cross(y, z)); }

    // The affine inverse; a placement with a flat axis gives zero axes.
    Placement inverse() const;
    // The same orientation with right-angled axes of length one.
    Placement orthonormalized() const;
    Placement scaled(Vec3 s) const { return {x * s.x, y * s.y, z * s.z, origin}; }
    Placement at(Vec3 place) const { return {x, y, z, place}; }

    static constexpr Placement moved(Vec3 by) { return {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, by}; }
    static constexpr Placement sized(Vec3 s) { return {{s.x, 0, 0}, {0, s.y, 0}, {0, 0, s.z}, {}}; }
    static Placement turned(Quat q);
    // Angles in radians, applied in the order z, x, y (the matrices are multiplied Y * X * Z).
    static Placement turned(Vec3 angles);
    static Placement composed(Vec3 place, Quat turn, Vec3 size);
    // Stands at `eye` with -z towards `target`.
    static Placement looking(Vec3 eye, Vec3 target, Vec3 up = {0, 1, 0});
};

// A full 4 x 4 matrix in columns; only projections need one.
struct Mat4 {
    Vec4 x{1, 0, 0, 0}, y{0, 1, 0, 0}, z{0, 0, 1, 0}, w{0, 0, 0, 1};

    constexpr bool operator==(const Mat4&) const = default;
    constexpr Vec4 operator*(Vec4 p) const { return x * p.x + y * p.y + z * p.z + w * p.w; }
    constexpr Mat4 operator*(const Mat4& o) const { return {*this * o.x, *this * o.y, *this * o.z, *this * o.w}; }

    static constexpr Mat4 from(const Placement& p) {
        return {{p.x.x, p.x.y, p.x.z, 0},
                {p.y.x, p.y.y, p.y.z, 0},
                {p.z.x, p.z.y, p.z.z, 0},
                {p.origin.x, p.origin.y, p.origin.z, 1}};
    }
    // OpenGL's clip space; the vertical angle in radians.
    static Mat4 perspective(float vertical_angle, float aspect, float near, float far);
};

struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    constexpr bool operator==(const Rect&) const = default;
    constexpr float right() const { return x + w; }
    constexpr float bottom() const { return y + h; }
    constexpr Vec2 position() const { return {x, y}; }
    constexpr Vec2 size() const { return {w, h}; }
    constexpr Vec2 centre() const { return {x + w / 2, y + h / 2}; }
    constexpr bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
    constexpr bool overlaps(const Rect& o) const {
        return x < o.right() && o.x < right() && y < o.bottom() && o.y < bottom();
    }
    constexpr Rect grown(float by) const { return {x - by, y - by, w + 2 * by, h + 2 * by}; }
    constexpr Rect moved(Vec2 by) const { return {x + by.x, y + by.y, w, h}; }
    constexpr Rect cut(const Rect& o) const {
        float l = std::max(x, o.x), t = std::max(y, o.y);
        return {l, t, std::max(0.f, std::min(right(), o.right()) - l),
                std::max(0.f, std::min(bottom(), o.bottom()) - t)};
    }
};

// Where something stands on the screen: two axes and an origin.
struct Placement2 {
    Vec2 x{1, 0}, y{0, 1}, origin;

    constexpr bool operator==(const Placement2&) const = default;
    constexpr Vec2 operator*(Vec2 p) const { return x * p.x + y * p.y + origin; }
    constexpr Vec2 direction(Vec2 d) const { return x * d.x + y * d.y; }
    constexpr Placement2 operator*(const Placement2& o) const {
        return {direction(o.x), direction(o.y), *this * o.origin};
    }
    // A flat placement gives zero axes.
    Placement2 inverse() const;
    // Only moved and evenly scaled: rectangles stay rectangles.
    constexpr bool upright() const { return x.y == 0 && y.x == 0 && x.x > 0 && y.y > 0; }

    static constexpr Placement2 moved(Vec2 by) { return {{1, 0}, {0, 1}, by}; }
    static constexpr Placement2 sized(Vec2 s) { return {{s.x, 0}, {0, s.y}, {}}; }
    static Placement2 turned(float angle) {
        float s = std::sin(angle), c = std::cos(angle);
        return {{c, s}, {-s, c}, {}};
    }
};

// An axis-aligned box in space; a new one is empty and grows with what it is given.
struct Box {
    Vec3 low{1e30f, 1e30f, 1e30f}, high{-1e30f, -1e30f, -1e30f};

    constexpr bool operator==(const Box&) const = default;
    constexpr bool empty() const { return low.x > high.x; }
    constexpr Vec3 centre() const { return (low + high) * 0.5f; }
    constexpr Vec3 size() const { return high - low; }
    constexpr void add(Vec3 p) {
        low = lower(low, p);
        high = upper(high, p);
    }
    constexpr void add(const Box& o) {
        low = lower(low, o.low);
        high = upper(high, o.high);
    }
    constexpr Box grown(float by) const { return {low - Vec3{by, by, by}, high + Vec3{by, by, by}}; }
    // The box around this one after it was placed.
    Box placed(const Placement& at) const;
    // Where a ray enters the box, as a multiple of `along`; negative when it misses.
    float hit(Vec3 from, Vec3 along) const;
};

// Red, green, blue as people pick them (sRGB), and opacity; factors above 1 brighten.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color faded(float opacity) const { return {r, g, b, a * opacity}; }
    constexpr Color with_alpha(float opacity) const { return {r, g, b, opacity}; }
    Color lightened(float by) const { return {mix(r, 1, by), mix(g, 1, by), mix(b, 1, by), a}; }
    Color darkened(float by) const { return {r * (1 - by), g * (1 - by), b * (1 - by), a}; }
    // Lies over `under`, as paint does.
    Color over(Color under) const;

    // 0xAARRGGBB, and 15 bits with red on top.
    static Color argb(uint32_t bits);
    static Color rgb15(uint32_t bits);
    // Hue, saturation and value from 0 to 1.
    static Color hsv(float hue, float saturation, float value, float alpha = 1);
    // The way back; greys have the hue 0.
    Vec3 to_hsv() const;
    // 0xRRGGBBAA, each channel rounded to 8 bits.
    uint32_t rgba8() const;
};

constexpr Color mix(Color a, Color b, float t) {
    return {mix(a.r, b.r, t), mix(a.g, b.g, t), mix(a.b, b.b, t), mix(a.a, b.a, t)};
}
float to_linear(float srgb);
float to_srgb(float linear);
Color to_linear(Color c);

// "#rrggbb" or "#rrggbbaa" at compile time: `"#8a6a2a"_color`. Texts from tables go through `color_of` (text.h).
constexpr Color operator""_color(const char* text, size_t length) {
    auto digit = [](char c) { return c <= '9' ? c - '0' : (c | 32) - 'a' + 10; };
    auto channel = [&](size_t i) { return float(digit(text[i]) * 16 + digit(text[i + 1])) / 255; };
    return {channel(1), channel(3), channel(5), length > 7 ? channel(7) : 1};
}

}  // namespace engine
