// The uses that are one command to the server.
#include "app_core/bag.h"
#include "app_core/current_world.h"
#include "app_core/net.h"
#include "app_core/own_character.h"
#include "engine/base/text.h"
#include "hud/notices.h"
#include "windows/bag/item_actions.h"
#include "windows/bag/used_up.h"
#include "world/world.h"

namespace velkor {
namespace {

// A command about the item's cell, unless the item is gone.
void send_about(const BagSpot& spot, Record command) {
    if (std::optional<BagCell> cell = spot.cell()) {
        set(command, "x", cell->x);
        set(command, "y", cell->y);
        net().send(std::move(command));
    }
}

void put_on(GameHost& game, const BagSpot& spot) {
    send_about(spot, {{"c", "equip"}, {"slot", int(use_of(game, spot.item()).slot)}});
}

void drink(GameHost& game, const BagSpot& spot) {
    constexpr int DRUG = 2;
    const Item& item = item_db().get_def(spot.item().id);
    const List& hp = list(game.own_character.me, "hp");
    bool full = hp.size() > 1 && as_real(hp[0]) >= as_real(hp[1]);
    if (full && item.type == DRUG && contains_letters(item.name, {"HP", "ขนม", "ยา"})) {
        game.notices.say_sys(item.name + ": HP เต็มอยู่แล้ว");
    }
    send_about(spot, {{"c", "drug"}});
}

// It opens when it is thrown.
void throw_box(GameHost& game, const BagSpot& spot) {
    World* world = game.now.shown();
    if (world && world->actors.player) {
        List here = world->map.v2g(world->actors.player->position());
        send_about(spot, {{"c", "invDrop"}, {"pos", std::move(here)}, {"id", spot.item().id.pair()}});
    }
}

void use_card(GameHost& game, const BagSpot& card) {
    tell_once_used(game, card.item().id);
    use_up(game, card);
}

const ItemUse SIMPLE[]{{"lunchbox", use_up},  {"skill", use_up},      {"recall", use_up},      {"teleport", use_up},
                       {"unwrap", use_up},    {"charcard", use_card}, {"invenline", use_card}, {"premium", use_card},
                       {"bikeboost", use_up}, {"expcard", use_card},  {"storagecard", use_up}};
const ItemUse EQUIP{"equip", put_on};
const ItemUse DRUG{"drug", drink};
const ItemUse QBOX{"qbox", throw_box};
const ItemUse BOOK{"prodbook", [](GameHost&, const BagSpot& spot) {
                       send_about(spot, {{"c", "productLearn"}, {"id", spot.item().id.packed()}});
                   }};

}  // namespace

void use_up(GameHost& game, const BagSpot& spot) {
    send_about(spot, {{"c", "invUse"}, {"kind", use_of(game, spot.item()).kind}});
}

}  // namespace velkor
