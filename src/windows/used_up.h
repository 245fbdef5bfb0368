// All that uses up a thing of the bag goes out here, whoever asked for it: the bag, a potion slot, a dialog or the bot.
//
//     spend(game, card, {{"c", "x42"}, {"op", "taxi"}, {"x", cell->x}, {"y", cell->y}}, "x42/taxi");
//
// Until the thing's cell has changed, the answer has come, or the server goes on without one, nothing more goes out for
// it: on a slow line the player believes that nothing has happened, and would use up another one, or put his old weapon
// on again. Only potions go out as often as he likes.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/flow.h"
#include "engine/base/value.h"

#include <optional>
#include <string>

namespace velkor {

// What the player is told here, where only the bag shows what came of it. Some cards change what can't be seen, and the
// server says nothing about them: then he hears also that it was used.
enum class Tell { FAILURE, SUCCESS_TOO, NOTHING };

// False when nothing was sent: the thing isn't there any more, or the last command is still on its way, which the
// player is told. Without the type of an answer only the bag shows what came.
bool spend(GameHost& game, const BagSpot& thing, Value command, const std::string& answer = {},
           Tell tell = Tell::FAILURE);
// For flows that go on with the answer. None when nothing was sent or nobody answered; the player knows of it.
Task<std::optional<Value>> spend_and_hear(GameHost& game, BagSpot thing, Value command, std::string answer);
// Something was sent for it, and nothing has come yet.
bool is_being_spent(GameHost& game, const BagSpot& thing);

// To those who chose a thing that has left the bag since.
void say_card_is_gone(GameHost& game);

// What most uses come to.
bool use_up(GameHost& game, const BagSpot& thing, Tell tell = Tell::FAILURE);

}  // namespace velkor
