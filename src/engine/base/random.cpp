#include "engine/base/random.h"

#include <random>

namespace engine {
namespace {

uint64_t fresh_seed() {
    std::random_device device;
    return uint64_t(device()) << 32 | device();
}

}  // namespace

// SplitMix64: a counter in steps of the golden ratio, well stirred.
uint64_t random_bits() {
    thread_local uint64_t counter = fresh_seed();
    counter += 0x9E3779B97F4A7C15;
    uint64_t n = counter;
    n = (n ^ n >> 30) * 0xBF58476D1CE4E5B9;
    n = (n ^ n >> 27) * 0x94D049BB133111EB;
    return n ^ n >> 31;
}

int64_t random_integer(int64_t low, int64_t high) {
    if (high <= low) {
        return low;
    }
    uint64_t count = uint64_t(high) - uint64_t(low) + 1;
    // The whole range of 64 bits has a count that wrapped to 0.
    uint64_t n = count == 0 ? random_bits() : random_bits() % count;
    return int64_t(uint64_t(low) + n);
}

double random_real(double low, double high) {
    double part = double(random_bits() >> 11) * 0x1p-53;
    return low + (high - low) * part;
}

}  // namespace engine
