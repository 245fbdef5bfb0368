#include "play/help/fitting_room.h"

#include "core/own_character.h"
#include "items/item_db.h"
#include "models/model_view.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/item_actions.h"
#include "windows/item_card.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

Slot slot_for(Id item, const Worn& worn) {
    Use use = item_db().use_kind(item, worn);
    return use.kind == "equip" ? use.slot : Slot::NONE;
}

bool can_be_worn(const OwnedItem& item) { return slot_for(item.id, {}) != Slot::NONE; }

const CardAction FROM_A_CARD{"👕 ลองสวม", can_be_worn,
                             [](GameHost& game, const OwnedItem& item) { game.part<FittingRoom>().open(item.id); }};
const ItemAction FROM_THE_BAG{
    ItemAction::PREVIEW, "👁 ดูตัวอย่าง (ลองสวม)", [](GameHost&, const OwnedItem& item) { return can_be_worn(item); },
    [](GameHost& game, const BagSpot& spot) { game.part<FittingRoom>().open(spot.item().id); }};

}  // namespace

void FittingRoom::open(Id item) {
    _item = item;
    _slot = slot_for(item, _game.own_character.worn());
    _wears_it = true;
    _dialog = &_game.winl.dialog({.name = "fitting room",
                                  .title = "👁 ดูตัวอย่าง · " + std::string(item_db().name_of(item)),
                                  .build = [this](Column& body) { build(body); },
                                  .buttons = {{"ปิด", {}, BoxKind::BTN}}});
}

Look FittingRoom::look() const {
    Look look = Look::from(_game.own_character.me);
    if (_wears_it && _slot != Slot::NONE) {
        look.puton[_slot] = _item;
        look.grade[size_t(_slot)] = 0;
    }
    return look;
}

// The figure stands beside the buttons: on a phone nothing has to scroll, and the finger only turns.
void FittingRoom::build(Column& body) {
    constexpr Vec2 FIGURE{260, 230};
    auto& row = body.add<Row>(12);
    auto& figure = row.add<ModelView>(FIGURE);
    figure.name = "fitting room figure";
    figure.show_char(look());
    auto& beside = row.add<Column>(8);
    beside.set_share(1);
    beside.set_fit(Fit::FILL, Fit::CENTRE);
    if (_slot == Slot::NONE) {
        add_text(beside, "ไอเทมนี้สวมใส่ไม่ได้ — แสดงชุดปัจจุบัน", Sizes::SMALL);
    } else {
        add_choice(beside, "ใส่ไอเทมนี้", true);
        add_choice(beside, "ชุดปัจจุบัน", false);
    }
    add_text(beside, "ลากเพื่อหมุน", Sizes::NOTE, UiKit::DIM);
}

void FittingRoom::add_choice(Column& to, std::string label, bool wears_it) {
    auto choose = [this, wears_it] {
        _wears_it = wears_it;
        _dialog->soon();
    };
    to.add(UiKit::btn(std::move(label), choose, _wears_it == wears_it ? BoxKind::ON : BoxKind::BTN, Sizes::SMALL,
                      Sizes::BUTTON));
}

}  // namespace velkor
