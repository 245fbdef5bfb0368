// Texts that come with the game's tables and may change with them, each with what stands there when it is missing.
//
//     game_text("PRODUCT_TYPE_STRING", type + 1)
//     filled(game_text("POINT_SHOP_FC_BUY_ITEM", 0, "ซื้อ %1% แล้ว"), {item_name})
//
// Those of the pages before the game are in lobby/pages/lobby_text.h.
#pragma once

#include "engine/base/text.h"

#include <initializer_list>
#include <string>
#include <string_view>

namespace velkor {

// Of data/gametext.json. A key has one text or several. An index beyond them gives `otherwise`, or the first text when
// nothing else is there to say.
std::string game_text(std::string_view key, size_t index = 0, std::string_view otherwise = {});

// With "%1%", "%2%" ... replaced.
inline std::string filled(std::string_view text, std::initializer_list<std::string> arguments) {
    return engine::fill_marks(text, {arguments.begin(), arguments.size()});
}

}  // namespace velkor
