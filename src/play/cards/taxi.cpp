// A card that calls a taxi to one of its stops.
#include "core/answers.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "play/cards/card_orders.h"
#include "style/sizes.h"
#include "windows/choose_item.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/menu_entry.h"
#include "windows/win_layer.h"
#include "world/world.h"

#include <memory>

namespace velkor {
namespace {

struct Stop {
    int map, stop;  // their places in the table
    std::string name, map_name;
    int64_t fare;
};

const List& taxi_maps() { return list(engine::tables().record("data/itemextra.json"), "taxi"); }

std::vector<Stop> stops_on(const GameHost& game, int place) {
    const Value& map = at(taxi_maps(), size_t(place));
    Id id{uint16_t(integer(map, "map")), 0};
    bool known = !game.tables.map_for(id).is_null();
    std::string map_name = known ? game.tables.map_name(id) : std::string(text(map, "name"));
    std::vector<Stop> stops;
    const List& rows = list(map, "st");
    for (size_t i = 0; i < rows.size(); ++i) {
        const Value& in_service = at(rows[i], 5);
        if (as_truth(in_service) || as_integer(in_service) != 0) {
            std::string_view name = as_text(at(rows[i], 4));
            stops.push_back({place, int(i), name.empty() ? format("ป้าย %d", i + 1) : std::string(name), map_name,
                             as_integer(at(rows[i], 3))});
        }
    }
    return stops;
}

// Whoever leaves the question is back among the stops.
void ask(GameHost& game, const BagSpot& card, const Stop& stop, const Ref<Dialog>& stops) {
    game.winl.confirm(format("นั่งแท็กซี่ไป %s · %s", stop.map_name, stop.name),
                      {{"ยืนยันเรียกแท็กซี่", [&game, card, map = stop.map, place = stop.stop, stops] {
                            send_card(game, "taxi", card, {{"map", map}, {"stop", place}});
                            if (stops) {
                                stops->close();
                            }
                        }}});
}

void add_map(Column& body, GameHost& game, const BagSpot& card, int place, const std::shared_ptr<Ref<Dialog>>& dialog) {
    std::vector<Stop> stops = stops_on(game, place);
    if (stops.empty()) {
        return;
    }
    int64_t here = game.own_character.map().main;
    bool is_here = game.now.shown() && here == integer(at(taxi_maps(), size_t(place)), "map", -1);
    body.add(UiKit::label(stops.front().map_name + (is_here ? "  · อยู่ที่นี่" : ""), Sizes::SMALL,
                          is_here ? UiKit::GOLD : Color{1, 1, 1}, true));
    auto& grid = body.add<Grid>(2, 6);
    for (const Stop& stop : stops) {
        auto& button = grid.add(UiKit::btn(
            format("🚏 %s · %s", stop.name, with_commas(stop.fare)),
            [&game, card, stop, dialog] { ask(game, card, stop, *dialog); }, BoxKind::BTN, Sizes::SMALL,
            Sizes::BUTTON));
        button.name = format("stop %d %d", stop.map, stop.stop);
        button.set_share(1);
    }
}

void open(GameHost& game, const BagSpot& card) {
    if (taxi_maps().empty()) {
        return game.notices.toast("ไม่มีข้อมูลสถานีแท็กซี่");
    }
    auto dialog = std::make_shared<Ref<Dialog>>();
    auto build = [&game, card, dialog](Column& body) {
        add_item_head(body, card.item(), "ค่าบริการตามระยะทาง หักจากเงินในตัว");
        for (int i = 0; i < int(taxi_maps().size()); ++i) {
            add_map(body, game, card, i, dialog);
        }
    };
    *dialog = &game.winl.dialog(
        {.name = "taxi", .title = "🚕 แท็กซี่ — เลือกจุดหมาย", .build = build, .buttons = {{"ปิด", {}, BoxKind::BTN}}});
}

const ItemUse CARD{"taxi", open};
const MenuEntry ENTRY{"TAXI", [](GameHost& game) {
                          std::vector<BagSpot> cards = spots_of(game.bag, Item::TAXI_CARD);
                          if (cards.empty() && !taxi_maps().empty()) {
                              return game.notices.toast("ต้องมีบัตรแท็กซี่ในกระเป๋า");
                          }
                          open(game, cards.empty() ? BagSpot() : cards.front());
                      }};

// ---- the answer

using enum Answer::Way;

constexpr Answer CALLED[] = {
    {1, TOAST, "แท็กซี่กำลังพาไป…"},    {2, TOAST, "ไม่มีบัตรแท็กซี่"},
    {3, TOAST, "เงินไม่พอจ่ายค่าแท็กซี่"}, {4, TOAST, "ตอนนี้ใช้แท็กซี่ไม่ได้ (ต่อสู้/เทรด/ขี่รถ)"},
    {5, TOAST, "ไปแผนที่นั้นไม่ได้"},     {6, TOAST, "ป้ายแท็กซี่ไม่ถูกต้อง"},
    {7, TOAST, "หาจุดจอดไม่พบ"},      {TOAST, "เรียกแท็กซี่ไม่สำเร็จ"},
};

const CardAnswer SAID{"taxi", CALLED};

}  // namespace
}  // namespace velkor
