// A moment of the server as clocks in Thailand show it, on any device.
//
//     thai_date_text(letter.sent)                                     // "15/11 05:13"; nothing for none
#pragma once

#include "engine/base/calendar.h"
#include "engine/base/text.h"

#include <cstdint>
#include <string>

namespace velkor {

inline std::string thai_date_text(int64_t unix_seconds) {
    constexpr int THAILAND = 7 * 60;
    if (unix_seconds <= 0) {
        return "";
    }
    engine::Date date = engine::date_at(double(unix_seconds), THAILAND);
    return engine::format("%d/%d %02d:%02d", date.day, date.month, date.hour, date.minute);
}

}  // namespace velkor
