// The question before the player pays: what for, with its picture and all that is known of it, and the sum on the
// button that pays it.
//
//     if (!co_await agrees_to_pay(game, "ซื้อ น้ำแดง x3 ราคา 90 ?", "ยืนยันซื้อ (90)", item)) co_return;
//
// While he reads, somebody may change the price: compare it again before the command goes out.
#pragma once

#include "app_core/game_host.h"
#include "engine/base/flow.h"
#include "ui_toolkit/item.h"

#include <string>

namespace velkor {

Task<bool> agrees_to_pay(GameHost& game, std::string title, std::string yes, OwnedItem item);

// No answer came. It may have been done all the same, and whoever believes in a failure pays twice.
void say_no_answer(GameHost& game);

}  // namespace velkor
