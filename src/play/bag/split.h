// Makes two stacks of one.
//
//     std::optional<int64_t> n = co_await ask_split(game.winl, stack);        // how many go to the new one
#pragma once

#include "engine/base/flow.h"
#include "items/item.h"

#include <optional>

namespace velkor {

using namespace engine;

class WinLayer;

// None when the player leaves the question. There must be two of them at least.
Task<std::optional<int64_t>> ask_split(WinLayer& winl, OwnedItem stack);

}  // namespace velkor
