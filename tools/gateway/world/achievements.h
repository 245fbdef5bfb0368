// What heroes achieve, by data/activity.json, and the titles that they get for it.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

// So much more of what an achievement counts, or all of it so far.
void achieve(Hero& hero, int64_t achievement, int64_t more = 1);
void achieve_all(Hero& hero, int64_t achievement, int64_t so_far);

}  // namespace gateway
