#include "play/market/visit_window.h"

#include "core/answers.h"
#include "core/ask.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "play/market/own_stall.h"
#include "service/net.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/paying.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<VisitWindow> MADE;

using enum Answer::Way;
constexpr Answer BOUGHT[] = {
    {1, TOAST, "ซื้อสำเร็จ"},       {2, TOAST, "จำนวนไม่ถูกต้อง"}, {3, TOAST, "เงินไม่พอ"},       {4, TOAST, "สินค้าถูกขายไปแล้ว"},
    {5, TOAST, "ช่องเก็บของไม่พอ"}, {6, TOAST, "ร้านปิดไปแล้ว"},   {7, TOAST, "สินค้ากำลังมีคนซื้อ"}, {TOAST, "ซื้อไม่สำเร็จ"},
};

}  // namespace

VisitWindow::VisitWindow(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "pmItem", this, &VisitWindow::take_good);
    game.dispatcher.on(_life, "pmUpd", this, &VisitWindow::take_change);
    game.dispatcher.on(_life, "pmBuyFb", this, &VisitWindow::take_result);
    // The sign over the seller is the world's business.
    game.dispatcher.watch(_life, "pmCloseBrd", this, &VisitWindow::take_end);
    game.now.left.connect(_life, [this] {
        _seller = NOBODY;
        _game.winl.leave(*this);
    });
    game.now.created.connect(_life, [this](World& world) {
        world.signals.shop_tapped.connect(_life, [this](Actor& seller) {
            if (!seller.own) {
                pm_view(seller);
            }
        });
    });
}

void VisitWindow::pm_view(const Actor& seller) {
    _seller = seller.id;
    _name = seller.known_as();
    _goods.clear();
    _game.winl.open(*this);
    net().send({{"c", "pmInfo"}, {"id", _seller}});
}

// ---- what the server says

void VisitWindow::take_good(const Value& m) {
    if (integer(m, "gaea", NOBODY) != _seller) {
        return;
    }
    OwnedItem item = OwnedItem::from(m);
    item.n = integer(m, "num", 1);
    _goods[StallSlot::from(m)] = {std::move(item), std::max<int64_t>(0, integer(m, "price")), truth(m, "sold")};
    _game.winl.soon(*this);
}

void VisitWindow::take_change(const Value& m) {
    auto good = _goods.find(StallSlot::from(m));
    if (good != _goods.end() && integer(m, "gaea", NOBODY) == _seller) {
        good->second.item.n = integer(m, "num");
        good->second.sold = truth(m, "sold");
        _game.winl.soon(*this);
    }
}

bool VisitWindow::is_own_stall(const Value& m) const {
    return _game.part<OwnStall>().is_open() && integer(m, "gaea", NOBODY) == _game.own_character.gaea();
}

void VisitWindow::take_result(const Value& m) {
    if (!is_own_stall(m)) {
        say(_game.notices, BOUGHT, integer(m, "fb"));
    }
}

void VisitWindow::take_end(const Value& m) {
    if (_seller == NOBODY || integer(m, "gaea", NOBODY) != _seller) {
        return;
    }
    _seller = NOBODY;
    _goods.clear();
    if (_game.winl.cur() == this) {
        _game.winl.close();
    }
    _game.notices.toast("ร้านค้าปิดแล้ว");
}

// ---- the window

GameWindow::Heading VisitWindow::heading() const {
    std::string title = "ร้านค้า";
    if (World* world = _game.now.shown()) {
        const auto& titles = world->actors.pm_titles;
        auto sign = titles.find(_seller);
        title = "ร้าน " + (sign == titles.end() ? _name : sign->second);
    }
    return {title, _name, _game.bag.money()};
}

void VisitWindow::build(Column& body) {
    Column& list = add_scroll_body(body);
    if (_goods.empty()) {
        return add_nothing(list, "กำลังโหลด… / ร้านนี้ไม่มีสินค้า");
    }
    for (const auto& [slot, good] : _goods) {
        std::string key = format("%s of %d %s", slot.key(), _seller, good.item.id.key());
        ListRow row = add_list_row(list, key, look_of(good.item, good.price, good.sold));
        if (!good.sold) {
            row.add(deeds.btn("ซื้อ", "buy " + key, [this, slot] { return buy(slot); }, BoxKind::MAIN));
        }
    }
}

const VisitWindow::Good* VisitWindow::good(StallSlot slot) const {
    auto found = _goods.find(slot);
    return found == _goods.end() || found->second.sold ? nullptr : &found->second;
}

// The command names no price, so what the player agreed to is compared once more before it goes out.
Task<> VisitWindow::buy(StallSlot slot) {
    const Good* offered = good(slot);
    if (!offered) {
        co_return;
    }
    Good seen = *offered;
    int64_t seller = _seller, number = 1;
    if (seen.item.n > 1) {
        std::string about = format("%s · ราคา %s / ชิ้น", item_title(seen.item), with_commas(seen.price));
        std::optional<int64_t> wished = co_await _game.winl.number(
            format("จำนวน (มี %d)", seen.item.n), {.most = seen.item.n, .about = std::move(about), .start = 1});
        if (!wished) {
            co_return;
        }
        number = std::clamp<int64_t>(*wished, 1, seen.item.n);
    }
    std::optional<int64_t> sum = sum_of(seen.price, number);
    if (!sum) {
        _game.notices.toast("ราคาเกินกำหนด");
        co_return;
    }
    OwnedItem bought = seen.item;
    bought.n = number;
    std::string price = with_commas(*sum);
    std::string question = format("ซื้อ %s x%d ราคา %s ?", item_db().name_of(bought.id), number, price);
    if (!co_await agrees_to_pay(_game, question, format("ยืนยันซื้อ (%s)", price), bought)) {
        co_return;
    }
    const Good* now_offered = good(slot);
    if (seller != _seller || !now_offered || now_offered->price != seen.price ||
        !now_offered->item.is_piece(seen.item)) {
        _game.notices.toast("สินค้านี้เปลี่ยนไปแล้ว ดูราคาอีกครั้งก่อนซื้อ");
        co_return;
    }
    // All others tell of sales in the own stall.
    auto is_mine = [this](const Value& m) { return !is_own_stall(m); };
    if (!co_await ask({{"c", "pmBuy"}, {"id", seller}, {"sx", slot.x}, {"sy", slot.y}, {"num", number}}, "pmBuyFb",
                      is_mine)) {
        say_no_answer(_game);
    }
}

}  // namespace velkor
