// What the player sold to merchants since he came online, to be bought back for the same price.
#include "core/answers.h"
#include "core/ask.h"
#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "items/coins.h"
#include "items/item_db.h"
#include "items/item_picture.h"
#include "service/net.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "windows/deeds.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <vector>

namespace velkor {
namespace {

using enum Answer::Way;

constexpr Answer BOUGHT[] = {
    {1, TOAST, "ซื้อคืนแล้ว"},       {2, TOAST, "เงินไม่พอ"},        {3, TOAST, "กระเป๋าเต็ม"},
    {4, TOAST, "ไม่มีรายการนี้แล้ว"}, {5, TOAST, "หมดเวลาซื้อคืนแล้ว"}, {TOAST, "ซื้อคืนไม่สำเร็จ (%d)"},
};

class Rebuy {
public:
    explicit Rebuy(GameHost& game) : _game(game) {
        game.own_character.anew.connect(_life, [this] { _sold.clear(); });
        game.replies.x45.on(_life, "rebuyAdd", this, &Rebuy::add);
        game.replies.x45.on(_life, "rebuyList", this, &Rebuy::take_list);
        game.replies.x45.on(_life, "rebuyFb", this, &Rebuy::take_answer);
    }

    void open() {
        net().send({{"c", "x45"}, {"op", "rebuyList"}});
        _game.winl.dialog({.name = "rebuy",
                           .title = "↩ ซื้อคืนจาก NPC",
                           .build = [this](Column& body) { build(body); },
                           .foot = [this](Column& foot) { add_note(foot); },
                           .buttons = {{"ปิด", {}, BoxKind::BTN}}});
    }

private:
    void add(const Value& m) {
        bool is_known =
            std::ranges::any_of(_sold, [&m](const Value& one) { return same(at(one, "key"), at(m, "key")); });
        if (!is_known) {
            _sold.insert(_sold.begin(), keep(m));
        }
    }

    void take_list(const Value& m) {
        _sold.clear();
        for (const Value& one : list(m, "list")) {
            _sold.push_back(keep(one));
        }
    }

    void take_answer(const Value& m) {
        constexpr int64_t DONE = 1, GONE = 4, TOO_LATE = 5;
        int64_t code = integer(m, "fb");
        say(_game.notices, BOUGHT, code);
        if (code == DONE || code == GONE || code == TOO_LATE) {
            std::erase_if(_sold, [&m](const Value& one) { return same(at(one, "key"), at(m, "key")); });
        }
    }

    void build(Column& body) {
        if (_sold.empty()) {
            return add_hero(body, "ยังไม่มีไอเทมให้ซื้อคืน", "ไอเทมที่ขายให้ NPC ระหว่างออนไลน์รอบนี้จะมาอยู่ที่นี่ ซื้อคืนได้ในราคาเท่าที่ขาย");
        }
        for (const Value& one : _sold) {
            add_row(body, one);
        }
    }

    void add_row(Column& body, const Value& one) {
        OwnedItem item = OwnedItem::from(one);
        item.n = integer(one, "turn", 1);
        int64_t price = integer(one, "price");
        ListRow row = add_list_row(body, "sold " + value_text(at(one, "key")),
                                   {.title = item_title(item),
                                    .about = item.n > 1 ? format("จำนวน %d", item.n) : std::string(),
                                    .item = cell_of(item),
                                    .title_color = rank_color(item.id)});
        auto& sum = row.row().add(UiKit::label(with_commas(price) + " ทอง", Sizes::TEXT, COINS, true));
        sum.set_fit(Fit::FILL, Fit::CENTRE);
        if (_game.bag.money() < price) {
            row.add(UiKit::btn("เงินไม่พอ", BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON)).set_disabled(true);
            return;
        }
        int64_t key = integer(one, "key");
        row.add(_deeds.btn(
            "ซื้อคืน", format("rebuy %d", key), [this, key] { return buy(_game, key); }, BoxKind::MAIN, Sizes::SMALL,
            Sizes::LOW_BUTTON));
    }

    static Task<> buy(GameHost& game, int64_t key) {
        if (!co_await ask({{"c", "x45"}, {"op", "rebuy"}, {"key", key}}, "x45/rebuyFb", "key")) {
            say_no_answer(game);
        }
    }

    void add_note(Column& foot) const {
        if (!_sold.empty()) {
            add_text(foot, "ราคาซื้อคืน = ราคาที่ขาย · รายการจะหายเมื่อออกจากเกม", Sizes::LEAST, UiKit::DIM);
        }
    }

    GameHost& _game;
    std::vector<Value> _sold;  // the latest first, as the server told it
    Deeds _deeds;
    Life _life;
};

const GamePart<Rebuy> MADE;
const MenuEntry ENTRY{"REBUY", [](GameHost& game) { game.part<Rebuy>().open(); }};

}  // namespace
}  // namespace velkor
