#include "engine/base/calendar.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <ctime>

namespace engine {
namespace {

using namespace std::chrono;

// From the year 1 to the year 9999: what calendars and their texts can hold.
int64_t whole_seconds(double unix_seconds) {
    return std::isnan(unix_seconds) ? 0 : int64_t(std::floor(std::clamp(unix_seconds, -62135596800.0, 253402300799.0)));
}

// A part of a text that must be all digits, -1 when it isn't.
int digits(std::string_view text, size_t from, size_t count) {
    if (text.size() < from + count) {
        return -1;
    }
    const char* first = text.data() + from;
    int n = -1;
    auto [end, error] = std::from_chars(first, first + count, n);
    return end == first + count ? n : -1;
}

}  // namespace

Date date_at(double unix_seconds, int utc_offset_minutes) {
    sys_seconds moment{seconds{whole_seconds(unix_seconds + utc_offset_minutes * 60.0)}};
    sys_days midnight = floor<days>(moment);
    year_month_day date(midnight);
    hh_mm_ss clock(moment - midnight);
    return {int(date.year()),
            int(unsigned(date.month())),
            int(unsigned(date.day())),
            int(clock.hours().count()),
            int(clock.minutes().count()),
            int(clock.seconds().count()),
            int(weekday(midnight).c_encoding())};
}

Date local_date(double unix_seconds) { return date_at(unix_seconds, utc_offset_minutes(unix_seconds)); }

int utc_offset_minutes(double unix_seconds) {
    time_t moment = whole_seconds(unix_seconds);
    tm parts{};
    return localtime_r(&moment, &parts) ? int(parts.tm_gmtoff / 60) : 420;
}

std::optional<int64_t> read_utc(std::string_view text) {
    year_month_day date{year(digits(text, 0, 4)), month(unsigned(digits(text, 5, 2))),
                        day(unsigned(digits(text, 8, 2)))};
    int hour = digits(text, 11, 2), minute = digits(text, 14, 2);
    int second = text.size() > 17 && text[16] == ':' ? digits(text, 17, 2) : 0;
    if (!date.ok() || int(date.year()) < 0 || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0) {
        return {};
    }
    return sys_seconds(sys_days(date) + hours(hour) + minutes(minute) + seconds(second)).time_since_epoch().count();
}

}  // namespace engine
