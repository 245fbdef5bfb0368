// The question before the player pays: what for, with its picture and all that is known of it, and the sum on the
// button that pays it.
//
//     if (!co_await agrees_to_pay(game, "ซื้อ น้ำแดง x3 ราคา 90 ?", "ยืนยันซื้อ (90)", item)) co_return;
//
// While he reads, somebody may change the price: compare it again before the command goes out.
#pragma once

#include "core/game_host.h"
#include "engine/base/flow.h"
#include "engine/base/value.h"
#include "items/item.h"

#include <string>
#include <string_view>

namespace velkor {

// Sends what was agreed to, and says so when no answer comes. False, after the player was told, while the last answer
// is still awaited: on a slow line he believes that nothing has happened, and pays again. Only the same thing waits,
// where `about` says which one it is. What uses up a thing of the bag goes out by `spend`, see used_up.h.
//     order(game, {{"c", "clubRankUp"}, {"npc", villager.id()}}, "clubRankFb");
bool order(GameHost& game, Value command, const std::string& answer, const std::string& about = {});
void say_still_waiting(GameHost& game);

Task<bool> agrees_to_pay(GameHost& game, std::string title, std::string yes, OwnedItem item);

// No answer came. It may have been done all the same, and whoever believes in a failure pays twice: so nobody says more
// than this, and what to do first.
constexpr std::string_view SEE_THE_BAG = "ดูในกระเป๋าก่อนลองอีกครั้ง";
void say_no_answer(GameHost& game, std::string_view advice = SEE_THE_BAG);

}  // namespace velkor
