#include "windows/item_actions.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "windows/kept_cell.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const ItemAction USE_IT{
    ItemAction::USE, "",
    [](GameHost& game, const OwnedItem& item) { return ItemUse::find(use_of(game, item).kind) != nullptr; },
    [](GameHost& game, BagSpot spot) { use_item(game, spot); }};

}  // namespace

const ItemUse* ItemUse::find(std::string_view kind) {
    const ItemUse* family = nullptr;
    for (const ItemUse* use : all()) {
        if (use->kind == kind) {
            return use;
        }
        if (use->kind.ends_with(':') && kind.starts_with(use->kind)) {
            family = use;
        }
    }
    return family;
}

std::vector<const ItemAction*> ItemAction::of(GameHost& game, const OwnedItem& item) {
    std::vector<const ItemAction*> actions;
    for (const ItemAction* action : all()) {
        if (action->fits(game, item)) {
            actions.push_back(action);
        }
    }
    std::ranges::sort(actions, {}, [](const ItemAction* action) { return std::pair(action->place, action->label); });
    return actions;
}

Use use_of(GameHost& game, const OwnedItem& item) { return item_db().use_kind(item.id, game.own_character.worn()); }

void use_item(GameHost& game, const BagSpot& spot) {
    if (!spot) {
        return;
    }
    const Item& item = item_db().get_def(spot.item().id);
    std::string name = item ? item.name : "ไอเทม";
    if (World* world = game.now.shown(); world && world->actors.dead()) {
        return game.notices.say_sys("ตัวละครเสียชีวิตอยู่ ใช้ไอเทมไม่ได้");
    }
    if (item.level > game.own_character.level()) {
        return game.notices.say_sys(format("%s: ต้องการเลเวล %d", name, item.level));
    }
    Use use = use_of(game, spot.item());
    if (!use) {
        return game.notices.say_sys(name + ": ไอเทมนี้ใช้งานจากช่องเก็บของโดยตรงไม่ได้");
    }
    if (use.kind == "equip" && !item.fits(uint32_t(integer(game.own_character.me, "cls")))) {
        return game.notices.say_sys(name + ": อาชีพของคุณใช้ไม่ได้");
    }
    if (const ItemUse* known = ItemUse::find(use.kind)) {
        if (BagSpot piece = free_one(game, spot)) {
            return known->deed(game, piece);
        }
        may_move(game, spot);  // says why not
        return;
    }
    game.notices.say_sys(name + ": ใช้ผ่านหน้าต่างนี้ได้ในเวอร์ชันถัดไป");
}

}  // namespace velkor
