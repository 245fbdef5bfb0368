#include "play/market/stall_window.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "items/item_db.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/item_actions.h"
#include "windows/menu_entry.h"
#include "world/world.h"

namespace velkor {
namespace {

const GamePart<StallWindow> MADE;

// The last one that the bag has. Who sells already may have used it up, and must be able to stop.
void open_with_card(GameHost& game) {
    BagSpot card;
    for (const Bag::Lying& lying : game.bag.in_order()) {
        if (item_db().get_def(lying.item.id).type == Item::STALL_CARD) {
            card = BagSpot(game.bag, lying.cell);
        }
    }
    if (!card && !game.part<OwnStall>().is_open()) {
        return game.notices.toast("ต้องมีการ์ดร้านค้าส่วนตัวในกระเป๋า");
    }
    game.part<StallWindow>().pm_setup(card);
}

const MenuEntry ENTRY{"PMARKET", open_with_card};
const ItemUse CARD{"pmarket", [](GameHost& game, const BagSpot& card) { game.part<StallWindow>().pm_setup(card); }};

}  // namespace

StallWindow::StallWindow(GameHost& game) : _game(game), _stall(game.part<OwnStall>()) {
    _stall.changed.connect(_life, [this] { _game.winl.soon(*this); });
    game.now.created.connect(_life, [this](World& world) {
        world.signals.shop_tapped.connect(_life, [this](const Actor& seller) {
            if (seller.own) {
                _game.winl.open(*this);
            }
        });
    });
}

void StallWindow::pm_setup(const BagSpot& card) {
    _stall.set_up(card);
    _game.winl.open(*this);
}

GameWindow::Heading StallWindow::heading() const {
    return {"ร้านค้าส่วนตัว", _stall.is_open() ? "เปิดขายอยู่" : "", _game.bag.money()};
}

void StallWindow::build(Column& body) {
    Column& all = add_scroll_body(body);
    add_title(all);
    add_goods(add_card(all, format("สินค้า (%d)", _stall.goods().size()), "📦"));
    add_text(all, "เพิ่มไอเทมพร้อมราคา แล้วกด เปิดร้าน — ตัวละครจะนั่งขายอยู่ตรงนี้ ผู้เล่นอื่นแตะที่ตัวคุณเพื่อซื้อ", Sizes::NOTE, UiKit::DIM);
    add_line(body);
    add_ways(body);
}

void StallWindow::add_title(Column& to) {
    constexpr uint32_t LONGEST = 40;
    auto& field = add_field(add_card(to), "🏷  ชื่อร้าน", "stall title", _stall.title(), LONGEST,
                            [this](const std::string& title) { _stall.set_title(title); });
    field.set_read_only(!_stall.may_change());
}

void StallWindow::add_goods(Column& to) {
    if (_stall.goods().empty()) {
        return add_nothing(to, _stall.is_open() ? "ขายหมดแล้ว — กด ปิดร้าน เพื่อลงขายใหม่" : "ยังไม่มีสินค้า — กด เพิ่มไอเทม");
    }
    for (const auto& [slot, good] : _stall.goods()) {
        std::string key = "good " + slot.key() + " " + good.piece.item().id.key();
        ListRow row = add_list_row(to, key, look_of(good.item(), good.price));
        if (_stall.may_change()) {
            row.add(deeds.btn("เอาออก", "remove " + key, [this, slot] { return _stall.remove(slot); }, BoxKind::WARN));
        }
    }
}

void StallWindow::add_ways(Column& to) {
    auto& row = to.add<Padding>(10.f, 6.f, 10.f, 8.f).add<Row>(8);
    auto add_one = [&](std::string text, BoxKind kind, bool can, const Deeds::Deed& deed) {
        row.add(deeds.btn(text, "stall " + text, can ? deed : nullptr, kind, Sizes::TEXT, Sizes::BUTTON)).set_share(1);
    };
    bool may_change = _stall.may_change();
    bool has_goods = !_stall.goods().empty();  // which come first
    add_one("เพิ่มไอเทม", has_goods ? BoxKind::BTN : BoxKind::MAIN, may_change, [this] { return _stall.add(); });
    add_one("เปิดร้าน", has_goods ? BoxKind::MAIN : BoxKind::BTN, may_change, [this] { return _stall.open(); });
    add_one("ปิดร้าน", BoxKind::WARN, _stall.is_open(), [this] { return _stall.close(); });
}

}  // namespace velkor
