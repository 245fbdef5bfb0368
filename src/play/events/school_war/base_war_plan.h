// When the schools' wars are, by the plan that the server tells on request (`sys_info.info("ctf")`). It counts when
// nothing was heard of them for long.
//
//     int phase = planned_phase(info, server_time());            // as in BaseWar
//     for (double start : planned_starts(info, server_time())) ...
#pragma once

#include "engine/base/value.h"

#include <vector>

namespace velkor {

using namespace engine;

// Those around that time, the earliest first. None without a plan.
std::vector<double> planned_starts(const Record& info, double time);
// BaseWar::UNKNOWN while the server hasn't answered.
int planned_phase(const Record& info, double time);

// The server's settings for its wars, with what counts when it leaves them out.
struct WarTimes {
    explicit WarTimes(const Record& info);
    double ready, play, reward;  // minutes
};

}  // namespace velkor
