// The colours in which a pet can be painted, and the dialog to choose one of them.
//
//     std::optional<int> color = co_await choose_pet_color(game, integer(pet, "color", -1));
//     add_swatches(card, pet_swatches(), place_of_pet_color(current), ...);
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"
#include "engine/base/math.h"

#include <array>
#include <optional>
#include <vector>

namespace velkor {

// As the server writes them, see `Color::rgb15`.
constexpr std::array PET_COLORS{32767, 31744, 32256, 32736, 992, 1023, 31, 19487, 31775, 25368, 16912, 8456};

std::vector<Color> pet_swatches();
// -1 when it isn't among them.
int place_of_pet_color(int64_t color);

// None when the player left it.
Task<std::optional<int>> choose_pet_color(GameHost& game, int64_t current);

}  // namespace velkor
