#include "engine/base/time.h"

#include <cmath>
#include <ctime>

namespace engine {
namespace {

// Where there is one that goes on while the device sleeps.
#ifdef CLOCK_BOOTTIME
constexpr clockid_t MACHINE = CLOCK_BOOTTIME;
#else
constexpr clockid_t MACHINE = CLOCK_MONOTONIC;
#endif

double seconds_of(clockid_t which) {
    timespec time{};
    clock_gettime(which, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

struct Clock {
    double real_start = seconds_of(MACHINE);
    double unix_start = seconds_of(CLOCK_REALTIME);
    double now = 0;
    double frame = 0;
    uint64_t number = 0;
};

Clock clock;

}  // namespace

double now() { return clock.now; }
double frame_seconds() { return clock.frame; }
uint64_t frame_number() { return clock.number; }
double real_now() { return seconds_of(MACHINE) - clock.real_start; }
double unix_time() { return clock.unix_start + clock.now; }
float shader_time() { return float(std::fmod(clock.now, 3600)); }

void step_clock(double seconds) {
    clock.now += seconds;
    clock.frame = seconds;
    ++clock.number;
}

}  // namespace engine
