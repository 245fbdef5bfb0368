// Dates: what a moment in seconds since 1970 is called on a calendar.
//
//     Date date = date_at(ends, 7 * 60);                          // the clock of one country, on any device
//     label.set_text(format("%d/%d %02d:%02d", date.day, date.month, date.hour, date.minute));
//     bool night = device_date().hour < 6;                        // the clock of this device, as its owner sees it
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Date {
    int year = 1970, month = 1, day = 1;
    int hour = 0, minute = 0, second = 0;
    int weekday = 4;  // 0 is Sunday

    bool operator==(const Date&) const = default;
};

Date date_at(double unix_seconds, int utc_offset_minutes = 0);
Date local_date(double unix_seconds);
// What the device's own clock shows at this moment.
Date device_date();
// And the day, such as "2024-05-31", to tell it from others.
std::string device_day();

// How far this device's clock is ahead of UTC; 420 when the system doesn't know.
int utc_offset_minutes(double unix_seconds);

// "2024-05-31T23:59:00Z" as seconds since 1970. A blank may stand for the T; seconds and Z may be missing.
std::optional<int64_t> read_utc(std::string_view text);

// The same for dates as web servers write them: "Fri, 31 May 2024 23:59:00 GMT".
std::optional<int64_t> read_web_date(std::string_view text);
std::string web_date(double unix_seconds);

}  // namespace engine
