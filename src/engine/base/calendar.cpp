#include "engine/base/calendar.h"

#include "engine/base/text.h"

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

// None for what no calendar has.
std::optional<int64_t> moment_of(const year_month_day& date, int hour, int minute, int second) {
    if (!date.ok() || int(date.year()) < 0 || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0) {
        return {};
    }
    return sys_seconds(sys_days(date) + hours(hour) + minutes(minute) + seconds(second)).time_since_epoch().count();
}

constexpr std::string_view WEEKDAYS = "SunMonTueWedThuFriSat", MONTHS = "JanFebMarAprMayJunJulAugSepOctNovDec";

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

Date device_date() { return local_date(double(std::time(nullptr))); }

std::string device_day() {
    Date date = device_date();
    return format("%04d-%02d-%02d", date.year, date.month, date.day);
}

int utc_offset_minutes(double unix_seconds) {
    time_t moment = whole_seconds(unix_seconds);
    tm parts{};
    return localtime_r(&moment, &parts) ? int(parts.tm_gmtoff / 60) : 420;
}

std::optional<int64_t> read_utc(std::string_view text) {
    year_month_day date{year(digits(text, 0, 4)), month(unsigned(digits(text, 5, 2))),
                        day(unsigned(digits(text, 8, 2)))};
    int second = text.size() > 17 && text[16] == ':' ? digits(text, 17, 2) : 0;
    return moment_of(date, digits(text, 11, 2), digits(text, 14, 2), second);
}

std::optional<int64_t> read_web_date(std::string_view text) {
    constexpr size_t MONTH = 8;
    size_t found = text.size() > MONTH ? MONTHS.find(text.substr(MONTH, 3)) : MONTHS.npos;
    if (found == MONTHS.npos || found % 3 != 0) {
        return {};
    }
    year_month_day date{year(digits(text, 12, 4)), month(unsigned(found / 3 + 1)), day(unsigned(digits(text, 5, 2)))};
    return moment_of(date, digits(text, 17, 2), digits(text, 20, 2), digits(text, 23, 2));
}

std::string web_date(double unix_seconds) {
    Date d = date_at(unix_seconds);
    return format("%s, %02d %s %04d %02d:%02d:%02d GMT", WEEKDAYS.substr(size_t(d.weekday) * 3, 3), d.day,
                  MONTHS.substr(size_t(d.month - 1) * 3, 3), d.year, d.hour, d.minute, d.second);
}

}  // namespace engine
