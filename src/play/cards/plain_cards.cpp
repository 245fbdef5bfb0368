// A card that changes the school, one that adds points for the shop, and rockets.
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "lobby/pages/lobby_text.h"
#include "play/cards/card_orders.h"
#include "play/cards/card_tables.h"
#include "play/company/about_player.h"
#include "service/net.h"
#include "windows/form.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>

namespace velkor {
namespace {

// ---- schools

std::string school_name(int64_t school) {
    return lobby_text("NEW_CHAR_SELECT_SCHOOL_NAME", size_t(std::clamp<int64_t>(school, 0, 2)));
}

void change_school(GameHost& game, const BagSpot& card) {
    int to = std::max(item_db().get_def(card.item().id).type - Item::SCHOOL_CARD, 0);
    int64_t from = game.own_character.school();
    if (to == from) {
        return game.notices.toast(format("คุณอยู่สถาบัน %s อยู่แล้ว", short_school_name(to)));
    }
    auto build = [card, way = school_name(from) + "  ➜  " + school_name(to)](Column& body) {
        add_item_head(body, card.item());
        add_hero(body, way, "ต้องออกจากคลับก่อน และใช้ได้ในเมือง · ตัวละครจะย้ายไปเมืองของสถาบันใหม่");
    };
    auto change = [&game, card, to] { game.part<CardOrders>().use("school", card, {{"school", to}}); };
    game.winl.dialog({.name = "school", .title = "🏫 เปลี่ยนสถาบัน", .build = build, .buttons = {{"เปลี่ยนสถาบัน", change}}});
}

const ItemUse SCHOOL{"x44:school", change_school};

// ---- points

Task<> use_point_card(GameHost& game, BagSpot card) {
    std::optional<BagCell> cell = card.cell();
    if (!cell) {
        say_card_is_gone(game);
        co_return;
    }
    Record command{{"c", "x42"}, {"op", "pointCard"}, {"x", cell->x}, {"y", cell->y}};
    if (!spend(game, card, std::move(command), {}, Tell::SUCCESS_TOO)) {
        co_return;
    }
    // Then the server counts the points.
    co_await seconds(0.9);
    net().send({{"c", "psOpen"}});
}

void ask_about_points(GameHost& game, const BagSpot& card) {
    auto build = [card](Column& body) {
        int64_t points = as_integer(card_extra("cure", card.item().id));
        add_item_head(body, card.item());
        add_hero(body, "เพิ่มแต้ม Point Shop" + (points != 0 ? format(" %s แต้ม", with_commas(points)) : std::string()),
                 "ใช้แล้วบัตรจะหายไป");
    };
    game.winl.dialog({.name = "points",
                      .title = "💎 บัตรเติม Point",
                      .build = build,
                      .buttons = {{"ใช้บัตร", [&game, card] { start_flow(game, use_point_card(game, card)); }}}});
}

const ItemUse POINTS{"pointcard", ask_about_points};

// ---- rockets, which go off at once, a few steps ahead

void light_rocket(GameHost& game, const BagSpot& rocket) {
    constexpr float AHEAD = 15;
    World* world = game.now.shown();
    std::optional<BagCell> cell = rocket.cell();
    if (!cell || !world || !world->actors.player) {
        return;
    }
    const Actor& player = *world->actors.player;
    Vec3 place = player.position() + normalized(player.global().z) * AHEAD;
    game.part<CardOrders>().send("firecracker", rocket,
                                 {{"hx", cell->x}, {"hy", cell->y}, {"pos", world->map.v2g(place)}});
}

const ItemUse ROCKET{"x44:fire", light_rocket};

}  // namespace
}  // namespace velkor
