#include "windows/item_card.h"

#include "engine/base/text.h"
#include "items/item_db.h"
#include "items/item_picture.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

Color badge_color(int grade) {
    constexpr int GREAT = 9, GOOD = 6;
    return grade >= GREAT ? "#ff6a2b"_color : grade >= GOOD ? "#c8962c"_color : "#3a3a3a"_color;
}

void add_badge(Row& to, int grade) {
    StyleBox box = UiKit::flat(badge_color(grade), {0, 0, 0, 0}, 0, Sizes::ROUND);
    box.margins = {8, 3, 8, 3};
    auto& badge = to.add<Panel>(box);
    badge.set_fit(Fit::FILL, Fit::CENTRE);
    badge.add(UiKit::label(format("+%d", grade), Sizes::TEXT, {1, 1, 1}, true));
}

void add_head(Column& to, const OwnedItem& item) {
    constexpr float TINT = 0.2f;
    Color color = rank_color(item.id);
    StyleBox box = UiKit::flat(color.faded(TINT), color.faded(2 * TINT), 1, Sizes::ROUND);
    box.margins = {10, 8, 10, 8};
    auto& row = to.add<Panel>(box).add<Row>(10);
    row.add<ItemPicture>(ItemCell{item.id});
    auto& texts = row.add<Column>();
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    add_text(texts, std::string(item_db().name_of(item.id)), Sizes::TITLE, color);
    add_text(texts, std::string(rank_name(item.id)) + (item.n > 1 ? format(" · x%d", item.n) : ""), Sizes::NOTE,
             UiKit::DIM);
    if (item.grade() > 0) {
        add_badge(row, item.grade());
    }
}

void add_body(Column& to, GameHost& game, const OwnedItem& item, const std::string& from) {
    add_item_tips(to, game, item);
    if (item.dis) {
        add_text(to, "👗 ชุดแฟชั่น: " + std::string(item_db().name_of(item.dis)), Sizes::NOTE, "#3cff96"_color);
    }
    if (!from.empty()) {
        add_text(to, "💬 ลิงก์จาก " + from, Sizes::NOTE, UiKit::DIM);
    }
}

}  // namespace

void item_card(GameHost& game, const OwnedItem& item, std::string_view from) {
    if (!item_db().get_def(item.id)) {
        return;
    }
    std::vector<DialogButton> buttons{{"ปิด", {}, BoxKind::BTN}};
    for (const CardAction* action : CardAction::all()) {
        if (action->fits(item)) {
            buttons.push_back({std::string(action->label), [&game, action, item] { action->deed(game, item); }});
        }
    }
    game.winl.dialog({
        .name = "item card",
        .title = "🔗 ไอเทม",
        .build = [&game, item, sender = std::string(from)](Column& body) { add_body(body, game, item, sender); },
        .head = [item](Column& head) { add_head(head, item); },
        .buttons = std::move(buttons),
        .width = 400,
    });
}

}  // namespace velkor
