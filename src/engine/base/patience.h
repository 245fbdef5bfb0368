// For whoever gives up when somebody else doesn't answer: time in which this program slept or was stopped doesn't
// count, as no answer could be read.
//
//     std::optional<Value> answer = co_await patiently(answered, 8);            // as `within` (event.h)
//     co_await patiently_until(bag.changed, 8, [&bag] { return bag.inv.empty(); });
#pragma once

#include "engine/base/event.h"

#include <optional>

namespace engine {

// Seconds, of which a frame adds no more than one.
double awake_time();

Task<> awake_seconds(double length);

template <class... A>
Task<std::optional<typename Event<A...>::Heard>> patiently(Event<A...>& event, double length) {
    constexpr double ROUNDING = 1e-3;
    double end = awake_time() + length;
    for (;;) {
        auto heard = co_await within(event, end - awake_time());
        if (heard || end - awake_time() < ROUNDING) {
            co_return heard;
        }
    }
}

// Looks at each news, and first of all, whether it is done.
template <class... A, class Done>
Task<> patiently_until(Event<A...>& news, double length, Done is_done) {
    for (double end = awake_time() + length; !is_done() && awake_time() < end;) {
        co_await within(news, end - awake_time());
    }
}

}  // namespace engine
