/*
 * Draws repeatable chance values from a seed and works out smooth noise and scattered cells over
 * space. Dice moves a 64-bit state on with each draw, so the order of calls decides what each one
 * gets. Noise, clouds and cells keep no state: they hash the whole-number coordinates around a
 * place together with a seed, and clouds adds up layers of noise.
 */
#include "assets/kit/chance.h"

namespace assets {
namespace {

// Mixes all bits into each other.
uint64_t scramble(uint64_t x) {
    x = (x ^ x >> 30) * 0xbf58476d1ce4e5b9u;
    x = (x ^ x >> 27) * 0x94d049bb133111ebu;
    return x ^ x >> 31;
}

uint32_t hash(int x, int y, int z, uint32_t seed) {
    // Through uint32_t first, or the sign bits of a negative x would spill into the half that
    // belongs to y.
    uint64_t low = uint64_t(uint32_t(x)) | uint64_t(uint32_t(y)) << 32;
    uint64_t high = uint64_t(uint32_t(z)) | uint64_t(seed) << 32;
    return uint32_t(scramble(low + scramble(high + 0x9e3779b97f4a7c15u)) >> 32);
}

// The second remainder brings negative numbers into range: with a wrap of 4, -1 becomes (-1 + 4) %
// 4 = 3.
int wrapped(int i, int wrap) { return wrap > 0 ? (i % wrap + wrap) % wrap : i; }

// Towards one of the twelve edges of a cube.
float slope(uint32_t h, Vec3 d) {
    float a = h % 12 < 8 ? d.x : d.y;
    float b = h % 12 < 4 ? d.y : d.z;
    return (h >> 8 & 1 ? -a : a) + (h >> 9 & 1 ? -b : b);
}

float eased(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

Dice::Dice(std::string_view seed) : _state(0x243f6a8885a308d3u) {
    for (char c : seed) {
        _state = scramble(_state + uint8_t(c) + 1);
    }
}

uint64_t Dice::bits() {
    _state += 0x9e3779b97f4a7c15u;
    return scramble(_state);
}

float Dice::real(float low, float high) { return low + (high - low) * (float(bits() >> 40) / float(1 << 24)); }

// The shift leaves 31 bits, so the int cannot be negative. A high of low - 1 would divide by zero,
// which is why pick needs at least one thing to pick from.
int Dice::integer(int low, int high) { return low + int(bits() >> 33) % (high - low + 1); }

Vec3 Dice::direction() {
    // Slices of a ball with equal height have equal surface, so an even y spreads the directions
    // evenly.
    float y = real(-1, 1), angle = real(0, TAU), across = std::sqrt(std::max(0.f, 1 - y * y));
    return {std::sin(angle) * across, y, std::cos(angle) * across};
}

Vec2 Dice::in_circle(float radius) {
    float angle = real(0, TAU), away = radius * std::sqrt(real());
    return {std::sin(angle) * away, std::cos(angle) * away};
}

float noise(Vec3 at, uint32_t seed, int wrap) {
    Vec3 low{std::floor(at.x), std::floor(at.y), std::floor(at.z)};
    Vec3 in = at - low;
    int x = int(low.x), y = int(low.y), z = int(low.z);
    auto corner = [&](int i, int j, int k) {
        uint32_t h = hash(wrapped(x + i, wrap), wrapped(y + j, wrap), wrapped(z + k, wrap), seed);
        return slope(h, in - Vec3{float(i), float(j), float(k)});
    };
    float u = eased(in.x), v = eased(in.y), w = eased(in.z);
    auto layer = [&](int k) {
        return mix(mix(corner(0, 0, k), corner(1, 0, k), u), mix(corner(0, 1, k), corner(1, 1, k), u), v);
    };
    return std::clamp(mix(layer(0), layer(1), w), -1.f, 1.f);
}

// Not through a layer of whole numbers, where the noise is weak.
float noise(Vec2 at, uint32_t seed, int wrap) { return noise(Vec3{at.x, at.y, 0.5f}, seed, wrap); }

namespace {

template <class Place>
float layered(Place at, int layers, uint32_t seed, int wrap) {
    float sum = 0, strength = 1, all = 0;
    for (int i = 0; i < layers; ++i) {
        sum += noise(at, seed + uint32_t(i), wrap) * strength;
        all += strength;
        strength /= 2;
        at = at * 2;
        // Grows along with the place, so that finer layers repeat over the same stretch as the
        // first.
        wrap *= 2;
    }
    return sum / all;
}

}  // namespace

float clouds(Vec3 at, int layers, uint32_t seed, int wrap) { return layered(at, layers, seed, wrap); }
float clouds(Vec2 at, int layers, uint32_t seed, int wrap) { return layered(at, layers, seed, wrap); }

Cell cells(Vec2 at, uint32_t seed, int wrap) {
    int x = int(std::floor(at.x)), y = int(std::floor(at.y));
    Cell result{1e9f, 1e9f, 0};
    Vec2 nearest;
    auto point = [&](int i, int j, uint32_t& id) {
        id = hash(wrapped(x + i, wrap), wrapped(y + j, wrap), 7, seed);
        Vec2 within{float(id & 0xffff) / 65536, float(id >> 16) / 65536};
        return Vec2{float(x + i), float(y + j)} + Vec2{0.1f, 0.1f} + within * 0.8f;
    };
    uint32_t id = 0;
    // The nearest point must be known before the borders with the others can be measured, hence
    // two rounds.
    for (int j = -1; j <= 1; ++j) {
        for (int i = -1; i <= 1; ++i) {
            Vec2 p = point(i, j, id);
            if (float far = distance(p, at); far < result.middle) {
                result = {far, 1e9f, id};
                nearest = p;
            }
        }
    }
    for (int j = -2; j <= 2; ++j) {
        for (int i = -2; i <= 2; ++i) {
            Vec2 p = point(i, j, id);
            if (id != result.id) {
                // Distance to the line halfway between both points: with them at 0 and 1 and the
                // place at 0.2, it is 0.5 - 0.2 = 0.3.
                result.edge = std::min(result.edge, dot((nearest + p) / 2 - at, normalized(p - nearest)));
            }
        }
    }
    return result;
}

float smooth_step(float from, float to, float x) {
    // With from above to, both differences change sign: from 1 to 0, an x of 0.25 gives -0.75 / -1
    // = 0.75.
    float t = std::clamp((x - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

}  // namespace assets
