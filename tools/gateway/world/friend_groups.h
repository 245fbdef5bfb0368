// How a hero sorts his friends.
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

// 0 for one who is in no group.
int64_t friend_group(Hero& hero, int64_t character);

}  // namespace gateway
