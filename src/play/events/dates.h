// Moments of events, as clocks in Thailand have them.
//
//     add_fact(card, "เวลาจบ", date_text(text(one, "LogDate")));          // "05/03 21:45"; "-" for what is no date
//     clock_text(status.last_start)                                     // "21:00"
#pragma once

#include "engine/base/calendar.h"
#include "engine/base/text.h"
#include "service/thai_clock.h"

#include <string>
#include <string_view>

namespace velkor {

inline std::string clock_text(int64_t unix_seconds) {
    if (unix_seconds <= 0) {
        return "-";
    }
    engine::Date date = thai_date(double(unix_seconds));
    return engine::format("%02d:%02d", date.hour, date.minute);
}

inline std::string date_text(std::string_view utc) {
    std::optional<int64_t> moment = engine::read_utc(utc);
    if (!moment) {
        return "-";
    }
    engine::Date date = thai_date(double(*moment));
    return engine::format("%02d/%02d %02d:%02d", date.day, date.month, date.hour, date.minute);
}

}  // namespace velkor
