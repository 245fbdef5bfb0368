// A moment of the server as clocks in Thailand show it, on any device.
//
//     thai_date_text(letter.sent)                                     // "15/11 05:13"; nothing for none
#pragma once

#include "engine/base/calendar.h"
#include "engine/base/text.h"

#include <cmath>
#include <cstdint>
#include <string>

namespace velkor {

constexpr int THAI_MINUTES = 7 * 60;  // ahead of UTC

inline engine::Date thai_date(double unix_seconds) { return engine::date_at(unix_seconds, THAI_MINUTES); }

// The next one, in seconds since 1970.
inline double thai_midnight(double after) {
    constexpr double A_DAY = 86'400, AHEAD = THAI_MINUTES * 60;
    return (std::floor((after + AHEAD) / A_DAY) + 1) * A_DAY - AHEAD;
}

inline std::string thai_date_text(int64_t unix_seconds) {
    if (unix_seconds <= 0) {
        return "";
    }
    engine::Date date = thai_date(double(unix_seconds));
    return engine::format("%d/%d %02d:%02d", date.day, date.month, date.hour, date.minute);
}

}  // namespace velkor
