// Chance that comes out the same in every build: dice with a seed, and noise over space.
//
//     Dice dice("village trees");
//     float size = dice.real(0.8f, 1.3f);
//     Color leaf = dice.pick({"#7fae4a"_color, "#93bd55"_color});
//     float height = 2 * clouds(place * 0.05f);           // hills
//
// Noise is smooth, from -1 to 1, with a period of about one unit. With `wrap` it repeats after so many units in every
// direction, for pictures that tile.
#pragma once

#include "engine/base/math.h"

#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <vector>

namespace assets {

using namespace engine;
using engine::mix;  // beside those of this kit

class Dice {
public:
    explicit Dice(std::string_view seed);

    uint64_t bits();
    float real(float low = 0, float high = 1);
    int integer(int low, int high);  // both ends can come up
    bool chance(float probability) { return real() < probability; }
    Vec3 direction();
    // Evenly over the circle of this radius.
    Vec2 in_circle(float radius = 1);

    template <class T>
    const T& pick(const std::vector<T>& from) {
        return from[size_t(integer(0, int(from.size()) - 1))];
    }
    template <class T>
    T pick(std::initializer_list<T> from) {
        return from.begin()[integer(0, int(from.size()) - 1)];
    }

private:
    uint64_t _state;
};

float noise(Vec3 at, uint32_t seed = 0, int wrap = 0);
float noise(Vec2 at, uint32_t seed = 0, int wrap = 0);

// Noise over noise, each layer half as wide and half as strong as the one before.
float clouds(Vec3 at, int layers = 4, uint32_t seed = 0, int wrap = 0);
float clouds(Vec2 at, int layers = 4, uint32_t seed = 0, int wrap = 0);

// One scattered point in each square: cobbles, scales, leaves, cracks.
struct Cell {
    float middle = 0;  // distance to the nearest point
    float edge = 0;    // distance to the border with the next one
    uint32_t id = 0;   // differs from point to point
};
Cell cells(Vec2 at, uint32_t seed = 0, int wrap = 0);

// 0 below `from`, 1 above `to`, smooth in between; `from` may be the larger one.
float smooth_step(float from, float to, float x);

}  // namespace assets
