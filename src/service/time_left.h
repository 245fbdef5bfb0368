// How long something still lasts: an amount, and the moment when it was true.
//
//     _match = TimeLeft(real(m, "remain"));
//     ...
//     label.set_text("เหลือเวลา " + _match.text());           // "4:07", and "1:04:07" from an hour on
//     if (_match.over()) ...
//
// It also runs on while the device sleeps.
#pragma once

#include "engine/base/text.h"
#include "engine/base/time.h"

#include <algorithm>
#include <string>

namespace velkor {

class TimeLeft {
public:
    // Nothing is left.
    TimeLeft() = default;
    // So many seconds were left at that time, which is now or one of `unix_time()`.
    explicit TimeLeft(double seconds, double at = engine::unix_time()) : _end(at + seconds) {}

    // In seconds, never less than 0.
    double left() const { return std::max(0.0, _end - engine::unix_time()); }
    bool over() const { return left() <= 0; }
    std::string text() const { return text_of(left()); }

    static std::string text_of(double seconds) {
        constexpr double MOST = 1e9;
        auto whole = int64_t(std::clamp(seconds, 0.0, MOST));
        int64_t hours = whole / 3600, minutes = whole / 60 % 60;
        return hours > 0 ? engine::format("%d:%02d:%02d", hours, minutes, whole % 60)
                         : engine::format("%d:%02d", minutes, whole % 60);
    }

private:
    double _end = 0;
};

}  // namespace velkor
