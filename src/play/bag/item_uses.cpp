// The uses that are one command to the server.
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "service/net.h"
#include "windows/item_actions.h"
#include "windows/used_up.h"
#include "world/actors.h"
#include "world/world.h"
#include "world/world_map.h"

namespace velkor {
namespace {

// A command about the item's cell. Nothing is sent once the item is gone.
Record about(const BagSpot& spot, Record command) {
    BagCell cell = spot.cell().value_or(BagCell{});
    set(command, "x", cell.x);
    set(command, "y", cell.y);
    return command;
}

void put_on(GameHost& game, const BagSpot& spot) {
    spend(game, spot, about(spot, {{"c", "equip"}, {"slot", int(use_of(game, spot.item()).slot)}}), {}, Tell::NOTHING);
}

void drink(GameHost& game, const BagSpot& spot) {
    const Item& item = item_db().get_def(spot.item().id);
    Record command = about(spot, {{"c", "drug"}});
    if (!item) {
        spend(game, spot, std::move(command));  // nobody knows what it is, or what it cost
        return;
    }
    const List& hp = list(game.own_character.me, "hp");
    bool full = hp.size() > 1 && as_real(hp[0]) >= as_real(hp[1]);
    if (full && item.type == Item::POTION && contains_letters(item.name, {"HP", "ขนม", "ยา"})) {
        game.notices.say_sys(item.name + ": HP เต็มอยู่แล้ว");
    }
    if (spot) {
        net().send(std::move(command));
    }
}

// It opens when it is thrown.
void throw_box(GameHost& game, const BagSpot& spot) {
    World* world = game.now.shown();
    if (world && world->actors.player) {
        List here = world->map.v2g(world->actors.player->position());
        spend(game, spot, about(spot, {{"c", "invDrop"}, {"pos", std::move(here)}, {"id", spot.item().id.pair()}}));
    }
}

void use_card(GameHost& game, const BagSpot& card) { use_up(game, card, Tell::SUCCESS_TOO); }

void use(GameHost& game, const BagSpot& spot) { use_up(game, spot); }

const ItemUse SIMPLE[]{{"lunchbox", use},  {"skill", use},         {"recall", use},         {"teleport", use},
                       {"unwrap", use},    {"charcard", use_card}, {"invenline", use_card}, {"premium", use_card},
                       {"bikeboost", use}, {"expcard", use_card},  {"storagecard", use}};
const ItemUse EQUIP{"equip", put_on};
const ItemUse DRUG{"drug", drink};
const ItemUse QBOX{"qbox", throw_box};
const ItemUse BOOK{"prodbook", [](GameHost& game, const BagSpot& spot) {
                       spend(game, spot, about(spot, {{"c", "productLearn"}, {"id", spot.item().id.packed()}}),
                             "productLearnFb");
                   }};

// Where the server says how it went, also when it refuses. About the others only the bag tells.
std::string answer_to(std::string_view kind) {
    constexpr std::pair<std::string_view, std::string_view> ANSWERS[] = {{"skill", "invFb"},
                                                                         {"storagecard", "storageCardFb"},
                                                                         {"bikeboost", "boostLearn"},
                                                                         {"lockbox", "x44/lockbox"},
                                                                         {"unwrap", "x44/unwrap"}};
    auto answer = std::ranges::find(ANSWERS, kind, [](const auto& one) { return one.first; });
    return answer == std::end(ANSWERS) ? "" : std::string(answer->second);
}

}  // namespace

bool use_up(GameHost& game, const BagSpot& thing, Tell tell) {
    std::string_view kind = use_of(game, thing.item()).kind;
    return spend(game, thing, about(thing, {{"c", "invUse"}, {"kind", kind}}), answer_to(kind), tell);
}

}  // namespace velkor
