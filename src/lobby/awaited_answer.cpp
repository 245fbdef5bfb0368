#include "lobby/awaited_answer.h"

#include "engine/base/patience.h"

#include <utility>

namespace velkor {

void AwaitedAnswer::expect(Awaited answer, double patience) {
    stop();
    _awaited = answer;
    _patience.start(wait(patience));
}

Task<> AwaitedAnswer::wait(double patience) {
    co_await awake_seconds(patience);
    missing(std::exchange(_awaited, Awaited::NOTHING), std::exchange(_was_silent, true));
}

void AwaitedAnswer::came(Awaited answer) {
    _was_silent = false;
    if (is(answer)) {
        stop();
    }
}

void AwaitedAnswer::stop() {
    _awaited = Awaited::NOTHING;
    _patience.cut();
}

void AwaitedAnswer::reset() {
    stop();
    _was_silent = false;
}

}  // namespace velkor
