/*
 * Keeps one clock that moves only in step_clock, so every reader except real_now sees the same
 * time until the next step. unix_time adds the stepped time to the date read at the start.
 * awake_seconds sleeps on timers, which follow now(), and measures what it has waited by
 * awake_time.
 */
#include "engine/base/time.h"

#include "engine/base/patience.h"

#include <algorithm>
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
    double awake = 0;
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
double awake_time() { return clock.awake; }
float shader_time() { return float(std::fmod(clock.now, 3600)); }

void step_clock(double seconds) {
    constexpr double LONGEST = 1;
    clock.now += seconds;
    clock.awake += std::min(seconds, LONGEST);
    clock.frame = seconds;
    ++clock.number;
}

Task<> awake_seconds(double length) {
    constexpr double ROUNDING = 1e-3;
    // A single step of 3600 s ends the timer's wait but adds only 1 s of awake time, so the loop
    // waits again for the rest. The tolerance absorbs timers that wake a trifle early.
    for (double end = awake_time() + length; end - awake_time() > ROUNDING;) {
        co_await seconds(end - awake_time());
    }
}

}  // namespace engine
