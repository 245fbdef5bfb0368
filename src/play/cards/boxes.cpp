// What is in a box, and boxes of which one may take one thing.
#include "core/answers.h"
#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "play/cards/card_orders.h"
#include "play/cards/card_tables.h"
#include "style/sizes.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <memory>

namespace velkor {
namespace {

void add_thing(Grid& grid, const Value& row, std::string about, bool on, std::function<void()> pressed) {
    Id id = Id::from(row);
    grid.add(item_btn({id}, std::string(item_db().name_of(id)), std::move(about), on, std::move(pressed)));
}

std::string count_in(const Value& row) {
    int64_t count = as_integer(at(row, 2), 1);
    return count > 1 ? format("×%d", count) : "";
}

std::string chance_in(const Value& row) {
    double percent = as_real(at(row, 2));
    return format(percent >= 1 ? "%.1f%%" : "%.2f%%", percent);
}

// ---- a look into it

void show_content(GameHost& game, const BagSpot& box) {
    Id id = box.item().id;
    const List &always = as_list(card_extra("box", id)), &by_chance = as_list(card_extra("rbox", id));
    if (always.empty() && by_chance.empty()) {
        return game.notices.toast("กล่องนี้ไม่มีรายการของให้ดู");
    }
    bool is_choice = item_db().get_def(id).type == Item::CHOICE_BOX;
    auto build = [&always, &by_chance, is_choice](Column& body) {
        add_text(body,
                 !by_chance.empty() ? "สุ่มได้ 1 อย่างตามโอกาส"
                 : is_choice        ? "เลือกรับได้ 1 อย่าง"
                                    : "เปิดแล้วได้ทั้งหมด",
                 Sizes::NOTE, UiKit::DIM);
        auto& grid = body.add<Grid>(2, 6);
        for (const Value& row : always) {
            add_thing(grid, row, count_in(row), false, [] {});
        }
        for (const Value& row : by_chance) {
            add_thing(grid, row, chance_in(row), false, [] {});
        }
    };
    game.winl.dialog({.name = "box",
                      .title = format("🎁 %s", item_db().name_of(id)),
                      .build = build,
                      .buttons = {{"ปิด", {}, BoxKind::BTN}}});
}

const ItemAction CONTENT{ItemAction::CONTENT, "ดูของในกล่อง",
                         [](GameHost&, const OwnedItem& item) {
                             int type = item_db().get_def(item.id).type;
                             return type == Item::BOX || type == Item::CHANCE_BOX || type == Item::LOCKED_BOX ||
                                    type == Item::CHOICE_BOX;
                         },
                         show_content};

// ---- one of several

struct Choice {
    size_t place = NOWHERE;
    Ref<Dialog> dialog;
};

// Whether the dialog stays.
bool take(GameHost& game, const BagSpot& box, size_t place) {
    if (place == NOWHERE) {
        game.notices.toast("เลือกไอเทมก่อน");
        return true;
    }
    send_card(game, "selbox", box, {{"sel", place}});
    return false;
}

void choose(GameHost& game, const BagSpot& box) {
    const List& things = as_list(card_extra("box", box.item().id));
    if (things.empty()) {
        return game.notices.toast("กล่องนี้ไม่มีรายการให้เลือก");
    }
    auto choice = std::make_shared<Choice>();
    auto build = [&things, box, choice](Column& body) {
        add_item_head(body, box.item());
        add_text(body, "แตะเลือกไอเทมที่ต้องการ 1 อย่าง แล้วกด \"รับไอเทม\"", Sizes::NOTE, UiKit::DIM);
        auto& grid = body.add<Grid>(2, 6);
        for (size_t i = 0; i < things.size(); ++i) {
            add_thing(grid, things[i], count_in(things[i]), i == choice->place, [choice, i] {
                choice->place = i;
                choice->dialog->soon();
            });
        }
    };
    choice->dialog =
        &game.winl.dialog({.name = "box",
                           .title = "🎁 กล่องเลือกรับของ",
                           .build = build,
                           .buttons = {{"รับไอเทม", [&game, box, choice] { return take(game, box, choice->place); }}}});
}

const ItemUse CHOICE{"selbox", choose};

// ---- the answer

using enum Answer::Way;

constexpr Answer TAKEN[] = {
    {1, TOAST, "ได้รับไอเทมจากกล่องแล้ว"},
    {2, TOAST, "กระเป๋าเต็ม เปิดกล่องไม่ได้"},
    {TOAST, "เปิดกล่องไม่สำเร็จ"},
};

const CardAnswer SAID{"selbox", TAKEN};

}  // namespace
}  // namespace velkor
