#include "play/trade/trade_window.h"

#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "hud/overlay_of.h"
#include "hud/upper_edge.h"
#include "items/item_db.h"
#include "items/item_grid.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/bag_grid.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const GamePart<TradeWindow> MADE;

std::string_view state_of(const Trade::Side& side) { return side.agrees ? "ตกลงแล้ว" : side.is_locked ? "ล็อกแล้ว" : ""; }

}  // namespace

TradeWindow::TradeWindow(GameHost& game) : _game(game), _trade(game.part<Trade>()) {
    _trade.opened.connect(_life, [this] { begin(); });
    _trade.wanted.connect(_life, [this] {
        if (_game.winl.cur() != this) {
            _game.winl.open(*this);
        }
    });
    _trade.ended.connect(_life, [this] {
        _game.winl.leave(*this);
        if (_way_back) {
            _way_back->free();
        }
    });
    _trade.changed.connect(_life, [this] { _game.winl.soon(*this); });
    game.bag.changed.connect(_life, [this] { _game.winl.soon(*this); });
}

void TradeWindow::begin() {
    show_way_back();
    _game.winl.open_when_free(*this);
    if (_game.winl.cur() != this) {
        _game.notices.toast(format("เริ่มเทรดกับ %s แล้ว", _trade.partner()));
    }
}

void TradeWindow::opened() { _trade.stay(); }

void TradeWindow::show_way_back() {
    HudOverlay* overlay = overlay_of(_game);
    if (!overlay) {
        return;
    }
    auto& button = overlay->add(UiKit::btn(
        "🤝 เทรดกับ " + _trade.partner(), [this] { _game.winl.open(*this); }, BoxKind::MAIN, Sizes::SMALL,
        Sizes::LOW_BUTTON));
    button.name = "back to trade";
    button.shrink_to_content();
    _way_back = &button;
    overlay->edge().add(UpperEdge::TRADE, button, [](Vec2 screen, Vec2 size) {
        constexpr float DOWN = 0.22f;
        return Vec2{(screen.x - size.x) / 2, DOWN * screen.y};
    });
}

GameWindow::Heading TradeWindow::heading() const { return {"เทรดกับ " + _trade.partner(), "", _game.bag.money()}; }

void TradeWindow::build(Column& body) {
    auto& row = body.add<Row>();
    row.set_share(1);
    auto& table = row.add<Padding>(8.f, 6.f, 8.f, 6.f);
    table.set_share(1);
    auto& column = table.add<Column>(4);
    add_side(column, _trade.theirs(), _trade.partner());
    add_side(column, _trade.mine(), "ของฉัน");
    add_deeds(column);
    add_line(row);
    auto& bag = row.add<Column>();
    bag.set_share(1);
    add_bag(bag);
}

// ---- the table

void TradeWindow::add_side(Column& to, const Trade::Side& side, const std::string& whose) {
    std::string_view state = state_of(side);
    Color color = state.empty() ? UiKit::INK : "#7dff8a"_color;
    auto& line = to.add<Row>(8);
    auto& name = line.add(UiKit::label(format("%s  %s", whose, state), Sizes::NOTE, color, true));
    name.set_overflow(Overflow::ELLIPSIS);
    name.set_share(1);
    // As the frame of a cell that has changed.
    StyleBox frame = UiKit::flat({0, 0, 0, 0}, side.is_money_new ? UiKit::GOLD : Color{0, 0, 0, 0}, 1, Sizes::SHARP);
    frame.margins = {4, 0, 4, 0};
    line.add<Panel>(frame).add(
        UiKit::label("เงิน " + with_commas(side.money), Sizes::NOTE, side.is_money_new ? UiKit::GOLD : color, true));

    std::vector<ItemCell> cells(size_t(Trade::ROWS * BagCell::COLUMNS));
    for (const auto& [cell, piece] : side.pieces) {
        cells[size_t(cell.index())] = cell_of(piece.item);
    }
    auto& grid = to.add<ItemGrid>();
    grid.name = &side == &_trade.mine() ? "trade mine" : "trade theirs";
    grid.set_share(1);
    grid.set_columns(BagCell::COLUMNS);
    grid.set_rows(Trade::ROWS);
    grid.set_cells(std::move(cells), side.news ? side.news->index() : -1);
    grid.tapped.connect([this, &side](int i) { tap(side, BagCell::at_index(i)); });
}

void TradeWindow::tap(const Trade::Side& side, BagCell cell) {
    auto found = side.pieces.find(cell);
    if (found == side.pieces.end()) {
        return;
    }
    if (&side == &_trade.mine()) {
        return _trade.take_back(cell);
    }
    const OwnedItem& item = found->second.item;
    std::string count = item.n > 1 ? format(" x%d", item.n) : "";
    _game.notices.say_sys(std::string(item_db().name_of(item.id)) + count);
}

void TradeWindow::add_deeds(Column& to) {
    bool locked = _trade.mine().is_locked, both = locked && _trade.theirs().is_locked;
    auto& row = to.add<Row>(6);
    auto add_one = [&row](std::string text, BoxKind kind, bool disabled, std::function<void()> act) {
        auto& button = row.add(UiKit::btn(std::move(text), std::move(act), kind, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.set_share(1);
        button.set_disabled(disabled);
    };
    add_one("ใส่เงิน", BoxKind::BTN, locked, [this] { ask_for_money(); });
    add_one("ล็อก", BoxKind::BTN, locked, [this] { _trade.lock(); });
    add_one("ตกลงเทรด", BoxKind::MAIN, !both || _trade.mine().agrees, [this] { _life.start(agree()); });
    add_one("ยกเลิก", BoxKind::WARN, false, [this] { _trade.cancel(); });
}

// A finger that taps until the button lights up means what lay there before.
Task<> TradeWindow::agree() {
    if (_trade.missing().any()) {
        auto show = [this](Column& body) {
            Trade::Missing missing = _trade.missing();
            if (missing.money > 0) {
                add_fact(body, "เงิน",
                         format("เหลือ %s (ลดลง %s)", with_commas(_trade.theirs().money), with_commas(missing.money)),
                         "#ff8a7a"_color);
            }
            for (const OwnedItem& piece : missing.pieces) {
                add_item_head(body, piece, "เอาคืนไปแล้ว");
            }
        };
        if (!co_await _game.winl.sure(format("%s ให้น้อยลงแล้ว ยังตกลงเทรดไหม?", _trade.partner()), "ตกลงเท่านี้", show)) {
            co_return;
        }
        _trade.do_without_missing();
    }
    _trade.agree();
}

void TradeWindow::ask_for_money() {
    int64_t own = _game.bag.money();
    _game.winl.num_ask(format("ใส่เงิน (มี %s)", with_commas(own)), own,
                       [this](int64_t money) { _trade.offer_money(money); });
}

// ---- the bag

void TradeWindow::add_bag(Column& to) {
    to.add<Padding>(8.f, 6.f, 6.f, 0.f)
        .add(UiKit::label("กระเป๋า (แตะเพื่อใส่ช่องเทรด)", Sizes::NOTE, "#cfdaf0"_color, true));
    BagGrid bag = add_bag_grid(to, _game.bag, "trade bag");
    bag.grid.tapped.connect([this, spots = bag.spots](int i) { _trade.put(spots[size_t(i)]); });
}

}  // namespace velkor
