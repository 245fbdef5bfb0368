// The competitions of the practice world.
#pragma once

#include "gateway/world/match_maker.h"

#include <memory>

namespace gateway {

void add_flag_match(World& world, const std::shared_ptr<MatchMaker>& maker);
void add_arena_match(World& world, const std::shared_ptr<MatchMaker>& maker);

}  // namespace gateway
