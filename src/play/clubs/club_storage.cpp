#include "play/clubs/club_storage.h"

#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "items/item_grid.h"
#include "play/clubs/club.h"
#include "play/clubs/club_actions.h"
#include "play/villagers/villager_service.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/look_after.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<ClubStorage> MADE;
const ClubAction FROM_CLUB{ClubAction::STORAGE, "📦 คลังคลับ (ไอเทม · เงินคลับ)",
                           [](GameHost& game) { game.part<ClubStorage>().open(); }};
const VillagerService FROM_VILLAGER{11, [](GameHost& game, const Asked&) {
                                        game.winl.close();
                                        game.part<ClubStorage>().open();
                                    }};

constexpr std::string_view FOR_SOME = "นำออกได้เฉพาะหัวหน้าคลับและสมาชิกที่ได้รับสิทธิ์";

std::string place_of(int channel, BagCell cell) { return format("%d,%s", channel, cell.key()); }

}  // namespace

ClubStorage::ClubStorage(GameHost& game) : _game(game) {
    auto on = [&](const char* type, void (ClubStorage::*handler)(const Value&)) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            _game.winl.soon(*this);
        });
    };
    on("cstItem", &ClubStorage::take_item);
    on("cstDel", &ClubStorage::take_removal);
    on("cstNum", &ClubStorage::take_count);
    on("cstMoney", &ClubStorage::take_money);
    game.dispatcher.on(_life, "cstReset", [this](const Value&) {
        forget();
        _game.winl.soon(*this);
    });
    game.part<Club>().ended.connect(_life, [this] {
        forget();
        _money = _income = 0;
        _game.winl.leave(*this);
    });
}

void ClubStorage::forget() {
    _items = {};
    _under_way.forget();
}

void ClubStorage::open() {
    if (!_game.part<Club>().joined()) {
        return _game.notices.toast("ต้องอยู่ในคลับก่อน");
    }
    forget();
    _channel = 0;
    net().send({{"c", "cstOpen"}});
    _game.winl.open(*this);
}

// ---- what the server says

ClubStorage::Items* ClubStorage::channel_of(const Value& m, const Value& cell) {
    int64_t channel = integer(m, "ch", -1);
    std::optional<BagCell> at = BagCell::from(cell);
    return channel >= 0 && channel < CHANNELS && at && at->y < ROWS ? &_items[size_t(channel)] : nullptr;
}

void ClubStorage::take_item(const Value& m) {
    const Value& item = at(m, "item");
    if (Items* channel = channel_of(m, item)) {
        (*channel)[*BagCell::from(item)] = OwnedItem::from(item);
    }
}

void ClubStorage::take_removal(const Value& m) {
    if (Items* channel = channel_of(m, m)) {
        BagCell cell = *BagCell::from(m);
        channel->erase(cell);
        _under_way.end(place_of(int(integer(m, "ch")), cell));
    }
}

void ClubStorage::take_count(const Value& m) {
    Items* channel = channel_of(m, m);
    if (!channel) {
        return;
    }
    if (auto found = channel->find(*BagCell::from(m)); found != channel->end()) {
        found->second.n = integer(m, "n", 1);
    }
}

void ClubStorage::take_money(const Value& m) {
    _money = integer(m, "money");
    _income = integer(m, "income");
}

// ---- how it looks

GameWindow::Heading ClubStorage::heading() const {
    return {format("คลังคลับ — %s", text(_game.part<Club>().club, "name"))};
}

void ClubStorage::build(Column& body) {
    std::vector<FormTab> tabs;
    tabs.reserve(CHANNELS);
    for (int i = 0; i < CHANNELS; ++i) {
        tabs.push_back({std::to_string(i), format("ช่อง %d", i + 1)});
    }
    add_tabs(body, tabs, std::to_string(_channel), [this](const std::string& key) {
        _channel = int(whole_number(key));
        _game.winl.redraw();
    });
    add_money(body);
    add_line(body);
    auto& grid = body.add<ItemGrid>();
    grid.name = "club storage " + std::to_string(_channel);
    grid.set_share(1);
    grid.set_columns(BagCell::COLUMNS);
    grid.set_rows(ROWS);
    std::vector<ItemCell> cells(size_t(ROWS * BagCell::COLUMNS));
    for (const auto& [cell, item] : _items[size_t(_channel)]) {
        cells[size_t(cell.index())] = cell_of(item);
    }
    grid.set_cells(std::move(cells));
    grid.tapped.connect([this](int i) { take_out(BagCell::at_index(i)); });
    auto& hint =
        body.add<Padding>(10.f, 2.f, 10.f, 6.f)
            .add(UiKit::label("แตะไอเทมเพื่อนำออกไปที่กระเป๋า (หัวหน้าคลับ / สมาชิกที่ได้รับสิทธิ์) · ฝากของเข้าคลังคลับปิดไว้เหมือนตัว PC",
                              Sizes::LEAST, UiKit::DIM));
    hint.set_wrap(true);
}

void ClubStorage::add_money(Column& to) {
    auto& row = to.add<Padding>(10.f, 2.f, 8.f, 4.f).add<Row>(8);
    std::string income = _income != 0 ? format(" · รายได้ %s", with_commas(_income)) : "";
    auto& label =
        row.add(UiKit::label(format("เงินคลับ %s%s", with_commas(_money), income), Sizes::SMALL, UiKit::GOLD, true));
    label.set_share(1);
    auto take_money = [this] {
        _game.winl.num_ask("จำนวนเงินที่จะถอนจากคลังคลับ", std::max<int64_t>(1, _money), [this](int64_t amount) {
            net().send({{"c", "cstDraw"}, {"amount", amount}});
            look_after(_game, [this, before = _money] { return _money != before; }, FOR_SOME);
        });
    };
    row.add(UiKit::btn("ถอนเงินคลับ", take_money, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
}

// ---- taking things out

void ClubStorage::take_out(BagCell cell) {
    // Also into rows that the player may not have: the server knows that better.
    constexpr int MOST_ROWS = 40;
    const Items& items = _items[size_t(_channel)];
    auto found = items.find(cell);
    if (found == items.end() || !_under_way.begin(place_of(_channel, cell))) {
        return;
    }
    std::optional<BagCell> to = _game.bag.free_cell(MOST_ROWS);
    if (!to) {
        _under_way.end(place_of(_channel, cell));
        return _game.notices.toast("ช่องเก็บของเต็ม");
    }
    net().send({{"c", "cstTake"}, {"ch", _channel}, {"x", cell.x}, {"y", cell.y}, {"ix", to->x}, {"iy", to->y}});
    auto is_out = [this, channel = size_t(_channel), cell, item = found->second] {
        return !has_stayed(_items[channel], cell, item);
    };
    look_after(_game, is_out, FOR_SOME, _game.bag.is_full() ? "ช่องเก็บของเต็ม" : "");
}

}  // namespace velkor
