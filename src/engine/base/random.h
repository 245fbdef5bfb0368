// Dice: uniform numbers that are different in every run. Cheap, good enough for games, useless as secrets.
//
//     int64_t roll = random_integer(1, 6);               // both ends can come up
//     float speed = random_real(2, 3.5);
//     std::shuffle(cards.begin(), cards.end(), RandomBits());
#pragma once

#include <cstdint>

namespace engine {

uint64_t random_bits();
int64_t random_integer(int64_t low, int64_t high);
double random_real(double low = 0, double high = 1);

// For the algorithms of the standard library.
struct RandomBits {
    using result_type = uint64_t;
    static constexpr uint64_t min() { return 0; }
    static constexpr uint64_t max() { return UINT64_MAX; }
    uint64_t operator()() const { return random_bits(); }
};

}  // namespace engine
