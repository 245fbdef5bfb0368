/*
 * Computes rotations, inverse placements, views, ray hits and colour conversions, each from its
 * arguments alone and with no shared state. Rotations become axis columns in `composed`, which
 * expects a unit quaternion; `normalized` provides one. Both inverses find the axes first and then
 * send the old origin through them, so that order matters. Where a length, determinant or opacity
 * would lead to a division by zero, a fixed result is returned instead.
 */
#include "engine/base/math.h"

namespace engine {

Quat normalized(Quat q) {
    float l = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return l > 0 ? Quat{q.x / l, q.y / l, q.z / l, q.w / l} : Quat{};
}

Quat mix(Quat a, Quat b, float t) {
    // q and -q are the same rotation. A negative dot product means that the way to `b` is the long
    // one, so `b` is flipped: halfway between w = 1 and w = -1 the sum would otherwise be zero.
    float same = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -t : t;
    float rest = 1 - t;
    return normalized(
        Quat{a.x * rest + b.x * same, a.y * rest + b.y * same, a.z * rest + b.z * same, a.w * rest + b.w * same});
}

Quat Quat::between(Vec3 from, Vec3 to) {
    float d = dot(from, to);
    // For opposite vectors the cross product vanishes and gives no axis. Any axis at right angles
    // to `from` will do for the half turn; the choice of `side` avoids one nearly parallel to
    // `from`.
    if (d < -0.99999f) {
        Vec3 side = std::abs(from.x) < 0.9f ? Vec3{1, 0, 0} : Vec3{0, 1, 0};
        return around(cross(from, side), PI);
    }
    Vec3 c = cross(from, to);
    // Sine and 1 + cosine of an angle stand in the ratio of sine and cosine of its half, so
    // normalising gives the half angle: x to y yields (0, 0, 1, 1), a quarter turn about z.
    return normalized(Quat{c.x, c.y, c.z, 1 + d});
}

Placement Placement::inverse() const {
    Vec3 a = cross(y, z), b = cross(z, x), c = cross(x, y);
    float d = dot(x, a);
    float s = d != 0 ? 1 / d : 0;
    a *= s;
    b *= s;
    c *= s;
    // The cross products over the determinant are the rows of the inverse; here they are laid out
    // as columns.
    Placement p{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
    p.origin = -p.direction(origin);
    return p;
}

Placement Placement::orthonormalized() const {
    Vec3 nx = normalized(x);
    // Takes from y its part along x, so x keeps its direction and y gives way.
    Vec3 ny = normalized(y - nx * dot(nx, y));
    Vec3 nz = cross(nx, ny);
    // The cross product gives a right-handed z; turning it towards the old one keeps mirrored
    // placements mirrored.
    return {nx, ny, dot(nz, z) < 0 ? -nz : nz, origin};
}

Placement Placement::turned(Quat q) { return composed({}, q, {1, 1, 1}); }

Placement Placement::turned(Vec3 angles) {
    float sx = std::sin(angles.x), cx = std::cos(angles.x);
    float sy = std::sin(angles.y), cy = std::cos(angles.y);
    float sz = std::sin(angles.z), cz = std::cos(angles.z);
    Placement turn_x{{1, 0, 0}, {0, cx, sx}, {0, -sx, cx}, {}};
    Placement turn_y{{cy, 0, -sy}, {0, 1, 0}, {sy, 0, cy}, {}};
    Placement turn_z{{cz, sz, 0}, {-sz, cz, 0}, {0, 0, 1}, {}};
    return turn_y * turn_x * turn_z;
}

Placement Placement::composed(Vec3 place, Quat q, Vec3 size) {
    float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z;
    float xy = q.x * q.y, xz = q.x * q.z, yz = q.y * q.z;
    float wx = q.w * q.x, wy = q.w * q.y, wz = q.w * q.z;
    return {Vec3{1 - 2 * (yy + zz), 2 * (xy + wz), 2 * (xz - wy)} * size.x,
            Vec3{2 * (xy - wz), 1 - 2 * (xx + zz), 2 * (yz + wx)} * size.y,
            Vec3{2 * (xz + wy), 2 * (yz - wx), 1 - 2 * (xx + yy)} * size.z, place};
}

Placement Placement::looking(Vec3 eye, Vec3 target, Vec3 up) {
    Vec3 back = normalized(eye - target);
    Vec3 side = normalized(cross(up, back));
    // When `up` runs along the view the cross product is zero. Looking straight down with the
    // default `up`, x is at right angles to the view.
    if (side == Vec3{}) {
        side = {1, 0, 0};
    }
    return {side, cross(back, side), back, eye};
}

Mat4 Mat4::perspective(float vertical_angle, float aspect, float near, float far) {
    float f = 1 / std::tan(vertical_angle / 2);
    // The -1 puts the distance ahead into w. With near 1 and far 3 the last two columns hold -2
    // and -3: z = -1 gives -1 / 1 = -1, and z = -3 gives 3 / 3 = 1.
    return {{f / aspect, 0, 0, 0},
            {0, f, 0, 0},
            {0, 0, (near + far) / (near - far), -1},
            {0, 0, 2 * near * far / (near - far), 0}};
}

Placement2 Placement2::inverse() const {
    float d = cross(x, y);
    float s = d != 0 ? 1 / d : 0;
    Placement2 p{{y.y * s, -x.y * s}, {-y.x * s, x.x * s}, {}};
    p.origin = -p.direction(origin);
    return p;
}

Box Box::placed(const Placement& at) const {
    // An empty box keeps its reversed limits; zero axes would otherwise shrink it to a point,
    // which counts as not empty.
    if (empty()) {
        return *this;
    }
    Vec3 half = size() * 0.5f;
    Vec3 c = at * centre();
    // Absolute values add up the farthest corner in each direction: a unit cube turned by 45
    // degrees reaches 0.707 instead of 0.5.
    Vec3 reach{std::abs(at.x.x) * half.x + std::abs(at.y.x) * half.y + std::abs(at.z.x) * half.z,
               std::abs(at.x.y) * half.x + std::abs(at.y.y) * half.y + std::abs(at.z.y) * half.z,
               std::abs(at.x.z) * half.x + std::abs(at.y.z) * half.y + std::abs(at.z.z) * half.z};
    return {c - reach, c + reach};
}

float Box::hit(Vec3 from, Vec3 along) const {
    // Starting at 0 makes a ray from inside hit at 0 and rules out boxes behind it. The result may
    // exceed 1, which lies beyond the end of `along`.
    float enter = 0, leave = std::numeric_limits<float>::max();
    auto slab = [&](float start, float step, float a, float b) {
        // A ray parallel to these faces never crosses them: it is between them all the way or
        // misses, and dividing by zero is avoided.
        if (step == 0) {
            return start >= a && start <= b;
        }
        float t0 = (a - start) / step, t1 = (b - start) / step;
        enter = std::max(enter, std::min(t0, t1));
        leave = std::min(leave, std::max(t0, t1));
        return true;
    };
    bool inside = slab(from.x, along.x, low.x, high.x) && slab(from.y, along.y, low.y, high.y) &&
                  slab(from.z, along.z, low.z, high.z);
    return inside && enter <= leave ? enter : -1;
}

Color Color::over(Color under) const {
    float alpha = a + under.a * (1 - a);
    if (alpha <= 0) {
        return {0, 0, 0, 0};
    }
    auto blend = [&](float top, float below) { return (top * a + below * under.a * (1 - a)) / alpha; };
    return {blend(r, under.r), blend(g, under.g), blend(b, under.b), alpha};
}

Color Color::argb(uint32_t v) {
    return {float(v >> 16 & 255) / 255, float(v >> 8 & 255) / 255, float(v & 255) / 255, float(v >> 24) / 255};
}

Color Color::rgb15(uint32_t v) { return {float(v >> 10 & 31) / 31, float(v >> 5 & 31) / 31, float(v & 31) / 31, 1}; }

Color Color::hsv(float hue, float saturation, float value, float alpha) {
    auto channel = [&](float shift) {
        float k = std::fmod(shift + hue * 6, 6.f);
        // `std::fmod` keeps the sign, so negative hues are brought back onto the wheel.
        k = k < 0 ? k + 6 : k;
        return value - value * saturation * std::clamp(std::min(k, 4 - k), 0.f, 1.f);
    };
    return {channel(5), channel(3), channel(1), alpha};
}

Vec3 Color::to_hsv() const {
    float most = std::max({r, g, b}), spread = most - std::min({r, g, b});
    if (spread <= 0) {
        return {0, 0, most};
    }
    // The strongest channel picks the part of the wheel. Magenta gives (0 - 1) / 1 = -1, which
    // wraps to 5 and becomes the hue 5/6.
    float sixth = most == r ? (g - b) / spread : most == g ? (b - r) / spread + 2 : (r - g) / spread + 4;
    return {(sixth < 0 ? sixth + 6 : sixth) / 6, spread / most, most};
}

uint32_t Color::rgba8() const {
    auto channel = [](float c) { return uint32_t(std::clamp(c, 0.f, 1.f) * 255 + 0.5f); };
    return channel(r) << 24 | channel(g) << 16 | channel(b) << 8 | channel(a);
}

float to_linear(float c) { return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f); }
// The straight piece near black also takes negative input, which `std::pow` would turn into NaN.
float to_srgb(float c) { return c <= 0.0031308f ? c * 12.92f : 1.055f * std::pow(c, 1 / 2.4f) - 0.055f; }
Color to_linear(Color c) { return {to_linear(c.r), to_linear(c.g), to_linear(c.b), c.a}; }

}  // namespace engine
