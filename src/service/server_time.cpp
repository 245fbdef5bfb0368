#include "service/server_time.h"

#include "engine/base/calendar.h"
#include "engine/net/http_request.h"

#include <optional>

namespace velkor {
namespace {

std::optional<double> ahead;  // of the device

}  // namespace

double server_time(double at) { return at + ahead.value_or(0); }

void hear_server_time(double unix_seconds) {
    constexpr double LATE = 60;
    double heard = unix_seconds - engine::unix_time();
    if (unix_seconds > 0 && (!ahead || heard > *ahead - LATE)) {
        ahead = heard;
    }
}

void forget_server_time() { ahead.reset(); }

void begin_server_time(const engine::HttpAnswer& sign_in) {
    if (std::optional<int64_t> date = engine::read_web_date(sign_in.header("Date"))) {
        forget_server_time();
        hear_server_time(double(*date));
    }
}

}  // namespace velkor
