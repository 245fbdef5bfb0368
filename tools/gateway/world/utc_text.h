// A moment as messages have it: "2024-05-31T23:59:00Z".
#pragma once

#include "engine/base/calendar.h"
#include "engine/base/text.h"

#include <string>

namespace gateway {

inline std::string utc_text(double unix_seconds) {
    engine::Date d = engine::date_at(unix_seconds);
    return engine::format("%04d-%02d-%02dT%02d:%02d:%02dZ", d.year, d.month, d.day, d.hour, d.minute, d.second);
}

}  // namespace gateway
