#include "play/bag/locker_window.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "engine/base/text.h"
#include "items/coins.h"
#include "items/item_db.h"
#include "items/item_grid.h"
#include "play/bag/split.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/bag_grid.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const GamePart<LockerWindow> MADE;

Column& add_half(Row& row, std::string title) {
    auto& half = row.add<Column>();
    half.set_share(1);
    half.add<Padding>(8.f, 6.f, 6.f, 0.f).add(UiKit::label(std::move(title), Sizes::NOTE, "#cfdaf0"_color, true));
    return half;
}

}  // namespace

LockerWindow::LockerWindow(GameHost& game) : _game(game), _locker(game.part<Locker>()) {
    _locker.opened.connect(_life, [this] {
        _channel = 0;
        _game.winl.open_when_free(*this);
    });
    game.now.left.connect(_life, [this] { _game.winl.leave(*this); });
    _locker.changed.connect(_life, [this] { _game.winl.soon(*this); });
    game.bag.changed.connect(_life, [this] { _game.winl.soon(*this); });
}

void LockerWindow::build(Column& body) {
    std::vector<FormTab> tabs;
    tabs.reserve(Locker::CHANNELS);
    for (int i = 0; i < Locker::CHANNELS; ++i) {
        tabs.push_back({std::to_string(i), format("คลัง %d", i + 1)});
    }
    add_tabs(body, tabs, std::to_string(_channel), [this](const std::string& key) {
        _channel = int(whole_number(key));
        _game.winl.redraw();
    });
    add_money(body);
    add_line(body);
    auto& row = body.add<Row>();
    row.set_share(1);
    add_items(add_half(row, "ในคลัง (แตะเพื่อถอน)"));
    add_line(row);
    add_bag(add_half(row, "กระเป๋า (แตะเพื่อฝาก)"));
}

// ---- money

void LockerWindow::add_money(Column& body) {
    auto& row = body.add<Padding>(8.f, 2.f, 8.f, 4.f).add<Row>(6);
    std::string text = format("เงินในคลัง %s · ติดตัว %s", with_commas(_locker.money()), with_commas(_game.bag.money()));
    auto& label = row.add(UiKit::label(std::move(text), Sizes::SMALL, COINS, true));
    label.set_share(1);
    label.set_overflow(Overflow::ELLIPSIS);
    auto add_one = [&](const char* name, std::function<void()> act) {
        row.add(UiKit::btn(name, std::move(act), BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    };
    add_one("ฝากเงิน", [this] {
        _game.winl.num_ask("ฝากเงินเข้าคลังเท่าไร?", _game.bag.money(), [this](int64_t n) { _locker.put_money(n); });
    });
    add_one("ถอนเงิน", [this] {
        _game.winl.num_ask("ถอนเงินจากคลังเท่าไร?", _locker.money(), [this](int64_t n) { _locker.take_money(n); });
    });
}

// ---- what lies in the locker

void LockerWindow::add_items(Column& to) {
    const Locker::Channel& channel = _locker.channel(_channel);
    auto& grid = to.add<ItemGrid>();
    grid.name = "in locker " + std::to_string(_channel);
    grid.set_share(1);
    grid.set_columns(BagCell::COLUMNS);
    grid.set_rows(Locker::ROWS);
    grid.set_empty_text(channel.has_come ? "คลังว่าง" : "กำลังโหลด...");
    if (!channel.has_come || channel.items.empty()) {
        return;
    }
    std::vector<ItemCell> cells(size_t(Locker::ROWS * BagCell::COLUMNS));
    for (const auto& [cell, item] : channel.items) {
        cells[size_t(cell.index())] = cell_of(item);
    }
    grid.set_cells(std::move(cells));
    auto tap = [this](int i) { withdraw(BagCell::at_index(i)); };
    grid.tapped.connect(tap);
    // Two quick taps mean two things, if another one has come to lie there.
    grid.double_tapped.connect(tap);
}

void LockerWindow::withdraw(BagCell cell) {
    const auto& items = _locker.channel(_channel).items;
    auto found = items.find(cell);
    if (found == items.end()) {
        return;
    }
    const OwnedItem& item = found->second;
    int channel = _channel;
    if (item.n < 2 || !item_db().get_def(item.id).stacks()) {
        return _locker.take_out(channel, cell);
    }
    auto if_there = [this, channel, cell, item](auto act) {
        return [=, this] {
            if (holds(channel, cell, item)) {
                act();
            }
        };
    };
    _game.winl.confirm(format("%s ×%d", item_db().name_of(item.id), item.n),
                       {{"ถอนเข้ากระเป๋า", if_there([this, channel, cell] { _locker.take_out(channel, cell); })},
                        {"✂ แยกกองในคลัง…",
                         if_there([this, channel, cell, item] { _life.start(split(*this, channel, cell, item)); })}});
}

bool LockerWindow::holds(int channel, BagCell cell, const OwnedItem& item) const {
    const auto& items = _locker.channel(channel).items;
    auto found = items.find(cell);
    return found != items.end() && found->second.is_piece(item);
}

Task<> LockerWindow::split(LockerWindow& window, int channel, BagCell cell, OwnedItem stack) {
    std::optional<int64_t> taken = co_await ask_split(window._game.winl, stack);
    if (taken && window.holds(channel, cell, stack)) {
        window._locker.split(channel, cell, *taken);
    }
}

// ---- the bag

void LockerWindow::add_bag(Column& to) {
    BagGrid bag = add_bag_grid(to, _game.bag, "locker bag");
    bag.grid.set_empty_text("กระเป๋าว่าง");
    auto tap = [this, spots = bag.spots](int i) { _locker.put_in(spots[size_t(i)], _channel); };
    bag.grid.tapped.connect(tap);
    bag.grid.double_tapped.connect(tap);
}

}  // namespace velkor
