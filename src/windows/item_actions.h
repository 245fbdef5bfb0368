// What can be done with an item of the bag. Each file adds what it knows to do, and touches no list:
//
//     const ItemUse RENAME{"look:rename", [](GameHost& game, BagSpot card) { game.part<LookCards>().ask(card); }};
//
//     const ItemAction ATTACH{ItemAction::MAIL, "แนบจดหมาย",
//                             [](GameHost& game, const OwnedItem&) { return game.part<PostBox>().writes(); },
//                             [](GameHost& game, BagSpot spot) { game.part<PostBox>().attach(spot); }};
//
// A use is what the item is there for, by the kind that ItemDB gives it: the bag's first button, or a double tap. An
// action is a further button. Either may be a flow, which takes its parameters by value:
//
//     [](GameHost& game, BagSpot spot) -> Task<> { ... co_await game.winl.sure(...) ... }
//
// The item may have gone or moved by the time that the player has answered something: ask `spot.cell()` then.
//
//     use_item(game, BagSpot(game.bag, cell));                 // whoever uses an item as the player would
//
// What uses up the item goes out by `spend`, see used_up.h.
#pragma once

#include "core/bag_spot.h"
#include "core/game_host.h"
#include "engine/base/listed.h"
#include "items/item_db.h"
#include "style/vk_theme.h"
#include "windows/game_deed.h"

#include <string_view>
#include <vector>

namespace velkor {

using ItemDeed = GameDeed<BagSpot>;

class ItemUse : public Listed<ItemUse> {
public:
    // A kind that ends in ":" stands for all that begin with it and have no use of their own.
    ItemUse(std::string_view k, ItemDeed d) : kind(k), deed(std::move(d)) {}

    const std::string_view kind;
    const ItemDeed deed;

    // Null when nobody knows what to do.
    static const ItemUse* find(std::string_view kind);
};

class ItemAction : public Listed<ItemAction> {
public:
    // From the first button to the last.
    enum Place {
        TRADE,
        COSTUME,
        USE,  // the item's own use stands here
        MAIL,
        UPGRADE,
        CONTENT,  // what is in a box, or under a costume
        PET,
        PREVIEW,
        VEHICLE,
        REBUILD,
        SPLIT,
        LINK,
        DROP,
        DESTROY,
    };
    using Fits = bool (*)(GameHost&, const OwnedItem&);
    using Names = std::string_view (*)(const OwnedItem&);
    ItemAction(Place p, std::string_view l, Fits f, ItemDeed d, BoxKind k = BoxKind::BTN, Names n = nullptr)
        : place(p), label(l), fits(f), deed(std::move(d)), kind(k), names(n) {}

    const Place place;
    const std::string_view label;
    const Fits fits;
    const ItemDeed deed;
    const BoxKind kind;
    const Names names;  // what stands behind the label, if it isn't the same for all

    // Those that an item has now, in their order.
    static std::vector<const ItemAction*> of(GameHost& game, const OwnedItem& item);
};

// What the item is for, with what the player wears at the moment.
Use use_of(GameHost& game, const OwnedItem& item);
// Uses it, or says why that can't be.
void use_item(GameHost& game, const BagSpot& spot);

}  // namespace velkor
