#include "play/events/school_war/base_war_plan.h"

#include "engine/base/calendar.h"
#include "play/events/school_war/base_war.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

constexpr double A_MINUTE = 60, AN_HOUR = 3600, A_DAY = 86'400;

const Record& settings(const Record& info) { return record(info, "cfg"); }

// At the same times of each day.
std::vector<double> daily_starts(const Record& info, double time) {
    constexpr double THAI = 420;
    double midnight = std::floor(time / A_DAY) * A_DAY, ahead = real(info, "tz", THAI);
    std::vector<double> starts;
    for (double day : {-A_DAY, 0.0, A_DAY}) {
        for (const Value& hour : list(settings(info), "bt")) {
            double minutes = as_real(at(hour, size_t(0))) * 60 + as_real(at(hour, 1));
            starts.push_back(midnight + day + (minutes - ahead) * A_MINUTE);
        }
    }
    return starts;
}

// One after the other, counted from one that there was.
std::vector<double> repeated_starts(const Record& info, double time) {
    constexpr double USUAL = 3, SHORTEST = AN_HOUR / 60;
    double cycle = real(settings(info), "cycle", USUAL) * AN_HOUR;
    std::vector<double> starts;
    if (cycle < SHORTEST) {
        return starts;
    }
    for (const Value& entry : list(info, "stat")) {
        std::optional<int64_t> known = read_utc(text(entry, "LogDate"));
        if (integer(entry, "State") != BaseWar::RUNS || !known) {
            continue;
        }
        // However long ago that was, only those around now count.
        double cycles = std::max(-1.0, std::floor((time - double(*known)) / cycle) - 1);
        for (double t = double(*known) + cycles * cycle; t < time + 2 * cycle; t += cycle) {
            starts.push_back(t);
        }
        return starts;
    }
    return starts;
}

}  // namespace

WarTimes::WarTimes(const Record& info)
    : ready(real(settings(info), "ready", 15)),
      play(real(settings(info), "play", 45)),
      reward(real(settings(info), "reward", 1)) {}

std::vector<double> planned_starts(const Record& info, double time) {
    bool daily = truth(settings(info), "fixed") && !list(settings(info), "bt").empty();
    std::vector<double> starts = daily ? daily_starts(info, time) : repeated_starts(info, time);
    std::ranges::sort(starts);
    return starts;
}

int planned_phase(const Record& info, double time) {
    if (!at(info, "cfg").is_object()) {
        return BaseWar::UNKNOWN;
    }
    WarTimes times(info);
    for (double start : planned_starts(info, time)) {
        double since = (time - start) / A_MINUTE;
        if (since >= -times.ready && since < times.play + times.reward) {
            return since < 0 ? BaseWar::OPEN : since < times.play ? BaseWar::RUNS : BaseWar::REWARDS;
        }
    }
    return BaseWar::CLOSED;
}

}  // namespace velkor
