// Which piece of the bag is meant. Each shows its picture, how good it is, how many there are, and its cell, so that
// two equal cards can be told apart.
//
//     std::vector<BagSpot> foods = spots_of(game.bag, FOOD);
//     std::optional<BagSpot> food = co_await choose_item(game, "เลือกอาหาร", foods);
//     if (!food) co_return;                                   // the player left the question
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/flow.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

// Row by row. The type is that of the item table.
std::vector<BagSpot> spots_of(const Bag& bag, int type);
std::vector<BagSpot> spots_of(const Bag& bag, const std::function<bool(const OwnedItem&)>& fits);

// Asks even when there is only one.
Task<std::optional<BagSpot>> choose_item(GameHost& game, std::string title, std::vector<BagSpot> from);
// A single one is taken at once.
Task<std::optional<BagSpot>> choose_if_several(GameHost& game, std::string title, std::vector<BagSpot> from);

}  // namespace velkor
