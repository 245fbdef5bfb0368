// The one place where time enters the program. Every clock, timer, tween and input stamp reads it from here.
//
// Within a frame `now()` stands still. With a display a frame lasts what it lasted, and be it that the device slept for
// an hour; headless every frame lasts the same, however long the machine takes, so that runs can be repeated.
// `real_now()` is the machine's own clock: for work budgets within a frame, the profiler, round-trip times and
// benchmarks.
#pragma once

#include <cstdint>

namespace engine {

// Seconds since the program started.
double now();
// The same for shaders, whose numbers can't hold days: it begins again every hour.
float shader_time();
// How long the last frame took, uncapped, and the number of this one.
double frame_seconds();
uint64_t frame_number();

double real_now();

// Seconds since 1970, with their fraction, by the date that the device had at the start. It never jumps, also when
// somebody puts the device's clock right meanwhile: good for how long ago something was. The clock that the player sees
// is `device_date()` (calendar.h).
double unix_time();

// Called by the main loop at the start of each frame.
void step_clock(double seconds);

}  // namespace engine
