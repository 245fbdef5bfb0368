#include "engine/base/time.h"

#include <chrono>

namespace engine {
namespace {

double machine_seconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double calendar_seconds() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

struct Clock {
    double real_start = machine_seconds();
    double unix_start = calendar_seconds();
    double now = 0;
    double frame = 0;
    uint64_t number = 0;
};

Clock clock;

}  // namespace

double now() { return clock.now; }
double frame_seconds() { return clock.frame; }
uint64_t frame_number() { return clock.number; }
double real_now() { return machine_seconds() - clock.real_start; }
double unix_time() { return clock.unix_start + clock.now; }

void correct_unix_time() { clock.unix_start = calendar_seconds() - clock.now; }

void step_clock(double seconds) {
    clock.now += seconds;
    clock.frame = seconds;
    ++clock.number;
}

}  // namespace engine
