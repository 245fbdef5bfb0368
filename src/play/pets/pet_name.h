// The dialog in which the player writes another name for his pet.
//
//     std::optional<std::string> name = co_await choose_pet_name(game, card, text(pet, "name"));
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/flow.h"

#include <optional>
#include <string>

namespace velkor {

// With the card for it. None when the player left it; otherwise one that the server may accept.
Task<std::optional<std::string>> choose_pet_name(GameHost& game, BagSpot card, std::string current);

}  // namespace velkor
