// A card about one piece, such as one that somebody links in the chat: how rare it is, how often it was upgraded, and
// what its tooltip says.
//
//     item_card(game, OwnedItem::from(link), sender);
//
// What can be done with it from there is added by whoever knows how:
//
//     const CardAction TRY_ON{"👕 ลองสวม", can_be_worn, [](GameHost& game, OwnedItem item) { preview(game, item.id);
//     }};
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "items/item.h"
#include "windows/game_deed.h"

#include <string>
#include <string_view>

namespace velkor {

// Nothing happens for an unknown item. It lies over what is open already.
void item_card(GameHost& game, const OwnedItem& item, std::string_view from = {});

class CardAction : public Listed<CardAction> {
public:
    using Deed = GameDeed<OwnedItem>;
    CardAction(std::string_view l, bool (*f)(const OwnedItem&), Deed d) : label(l), fits(f), deed(std::move(d)) {}

    const std::string_view label;
    bool (*const fits)(const OwnedItem&);
    const Deed deed;
};

}  // namespace velkor
