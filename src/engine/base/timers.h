// Everything that waits for time or frames, woken once a frame in the order in which it is due.
// Flows use it through `co_await seconds(...)` and `frames(...)`; plain callbacks through `after`.
#pragma once

#include "engine/base/flow.h"

#include <cstdint>
#include <functional>
#include <map>

namespace engine {

class Timers {
public:
    static Timers& main();

    void add(Waiter& waiter, double length);
    void add_frames(Waiter& waiter, int count);
    // Called by the main loop after the clock was moved. What is started here waits for the next frame at least.
    void run();

private:
    template <class Key>
    using Schedule = std::map<Key, Link>;

    template <class Key>
    static void collect(Schedule<Key>& schedule, Key now, Link& due);

    Schedule<double> _by_time;
    Schedule<uint64_t> _by_frame;
};

// Calls a function later. It is never cancelled, so it must look for itself whether it is still wanted...
void after(double length, std::function<void()> function);
// ... unless it belongs to a life.
void after(Life& life, double length, std::function<void()> function);

}  // namespace engine
