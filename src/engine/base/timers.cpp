#include "engine/base/timers.h"

#include "engine/base/time.h"

#include <algorithm>

namespace engine {

Timers& Timers::main() {
    // Never destroyed: objects that wait may die later than any static.
    static auto* timers = new Timers;
    return *timers;
}

void Timers::add(Waiter& waiter, double length) {
    // A trifle early, so that sixty frames of 1/60 s make a second in spite of rounding; but never in this frame.
    constexpr double trifle = 1e-6;
    waiter.enter_before(_by_time[now() + std::max(trifle, length - trifle)]);
}

void Timers::add_frames(Waiter& waiter, int count) { waiter.enter_before(_by_frame[frame_number() + uint64_t(count)]); }

template <class Key>
void Timers::collect(Schedule<Key>& schedule, Key now, Link& due) {
    while (!schedule.empty() && schedule.begin()->first <= now) {
        Link& ring = schedule.begin()->second;
        while (!ring.alone()) {
            ring.next->enter_before(due);
        }
        schedule.erase(schedule.begin());
    }
}

void Timers::run() {
    Link due;
    collect(_by_frame, frame_number(), due);
    collect(_by_time, now(), due);
    while (!due.alone()) {
        static_cast<Waiter*>(due.next)->wake();
    }
}

namespace {

Task<> call_after(double length, std::function<void()> function) {
    co_await seconds(length);
    function();
}

}  // namespace

void after(double length, std::function<void()> function) {
    static auto* forever = new Life;
    forever->start(call_after(length, std::move(function)));
}

void after(Life& life, double length, std::function<void()> function) {
    life.start(call_after(length, std::move(function)));
}

}  // namespace engine
