// For what may be done so often a day.
#pragma once

#include "engine/base/calendar.h"
#include "engine/base/time.h"

namespace gateway {

// Days since 1970, by the clock on this wall.
inline int64_t today() {
    constexpr double A_DAY = 86'400, A_MINUTE = 60;
    double now = engine::unix_time();
    return int64_t((now + engine::utc_offset_minutes(now) * A_MINUTE) / A_DAY);
}

}  // namespace gateway
