#include "play/market/bank_window.h"

#include "core/answers.h"
#include "core/notices.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/net/dispatcher.h"
#include "items/item_db.h"
#include "launcher/build_settings.h"
#include "service/net.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "windows/paying.h"

#include <algorithm>

namespace velkor {
namespace {

const WindowEntry<BankWindow> ENTRY{"MENU_ITEMBANK_BUTTON"};

constexpr int CELLS = 300, ON_A_PAGE = 30;

using enum Answer::Way;
constexpr Answer TAKEN[] = {
    {1, SILENT},
    {2, TOAST, "ไม่พบไอเท็มนี้แล้ว"},
    {3, TOAST, "ช่องเก็บของไม่พอ"},
    {TOAST, "รับไอเท็มไม่สำเร็จ"},
};

}  // namespace

BankWindow::BankWindow(GameHost& game) : _game(game) {
    auto on = [&](const char* type, void (BankWindow::*handler)(const Value&)) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            constexpr double TO_GATHER = 0.15;  // a full bank is hundreds of messages
            (this->*handler)(m);
            _news();
            _game.winl.soon(*this, TO_GATHER);
        });
    };
    on("bankItem", &BankWindow::take_entry);
    on("bankDel", &BankWindow::take_removal);
    on("bankGetFb", &BankWindow::take_answer);
    net().ended.connect(_life, [this] { forget(); });
}

void BankWindow::forget() {
    _bank.clear();
    _asked.clear();
    _quiet_from = 0;
    _news();
}

// ---- what the server says

void BankWindow::take_entry(const Value& m) {
    constexpr double PAUSE = 1;
    if (integer(m, "fb") != 1) {
        return;
    }
    _quiet_from = std::max(_quiet_from, now() + PAUSE);
    for (int i = 0; i < CELLS; ++i) {
        if (BagCell cell = BagCell::at_index(i); !_bank.contains(cell)) {
            _bank[cell] = {Id::from(at(m, "id")), keep(at(m, "key"))};
            return;
        }
    }
}

void BankWindow::take_removal(const Value& m) {
    const List& pos = list(m, "pos");
    _bank.erase({int(as_integer(at(pos, 1), -1)), int(as_integer(at(pos, size_t(0)), -1))});
}

void BankWindow::take_answer(const Value& m) {
    bool given = integer(m, "fb") == 1;
    if (!_asked.empty()) {
        if (auto entry = _bank.find(_asked.front()); entry != _bank.end()) {
            entry->second.state = given ? Entry::GIVEN : Entry::LIES;
        }
        _asked.pop_front();
    }
    if (given) {
        _game.notices.say_sys(format("รับ %s จากธนาคารแล้ว", item_db().name_of(Id::from(at(m, "id")))));
    }
    say(_game.notices, TAKEN, integer(m, "fb"));
}

// ---- asking

void BankWindow::opened() {
    _page = 0;
    deeds.start("refresh", [this] { return refresh(); });
}

void BankWindow::ask() {
    constexpr double LEAST = 3;
    _bank.clear();
    _asked.clear();
    _quiet_from = now() + LEAST;
    net().send({{"c", "itemBank"}, {"first", false}});
    _game.winl.soon(*this);
}

// Until all has come, it can't be asked for again.
Task<> BankWindow::refresh() {
    ask();
    while (now() < _quiet_from) {
        co_await within(_news, _quiet_from - now());
    }
    _game.winl.soon(*this);
}

bool BankWindow::is_on_its_way(BagCell cell) const {
    auto entry = _bank.find(cell);
    return entry != _bank.end() && entry->second.state != Entry::LIES;
}

Task<> BankWindow::take(BagCell cell) {
    constexpr double PATIENCE = 8;
    auto entry = _bank.find(cell);
    if (entry == _bank.end() || is_on_its_way(cell)) {
        co_return;
    }
    entry->second.state = Entry::ASKED;
    _asked.push_back(cell);
    net().send({{"c", "itemBankGet"}, {"x", cell.x}, {"y", cell.y}, {"key", entry->second.key}});
    co_await patiently_until(_news, PATIENCE, [this, cell] { return !is_on_its_way(cell); });
    if (is_on_its_way(cell)) {
        _bank[cell].state = Entry::LIES;
        std::erase(_asked, cell);
        say_no_answer(_game);
    }
}

// ---- how it looks

void BankWindow::build(Column& body) {
    constexpr float GAP = 8;
    Column& all = add_scroll_body(body);
    if (_bank.empty() && now() < _quiet_from) {
        add_text(all, "กำลังโหลด…", Sizes::SMALL, UiKit::DIM);
    } else if (_bank.empty()) {
        Column& card = add_card(all, "ไม่มีไอเท็มในธนาคาร", "📦");
        add_text(card, is_play() ? "ไอเท็มจากร้านแคชและกิจกรรมจะมาอยู่ที่นี่ — แตะ รีเฟรช เพื่อโหลดใหม่"
                                 : "ไอเท็มที่ซื้อจากเว็บหรือร้านแคชจะมาอยู่ที่นี่ — แตะ รีเฟรช เพื่อโหลดใหม่");
    }
    int pages = std::max(1, (int(_bank.size()) + ON_A_PAGE - 1) / ON_A_PAGE);
    _page = std::clamp(_page, 0, pages - 1);
    if (pages > 1) {
        add_pages(all, pages);
    }
    Row* row = nullptr;
    int i = 0;
    for (const auto& [cell, entry] : _bank) {
        if (i / ON_A_PAGE == _page) {
            row = i % 2 == 0 ? &all.add<Row>(GAP) : row;
            add_entry(*row, cell, entry);
        }
        ++i;
    }
    if (row && row->children().size() == 1) {
        row->add<Space>();
    }
    all.add(deeds.btn("รีเฟรช", "refresh", [this] { return refresh(); }, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
}

void BankWindow::add_pages(Column& to, int pages) {
    auto& row = to.add<Row>(8);
    auto add_arrow = [&](const char* text, int page) {
        auto turn = [this, page] {
            _page = page;
            _game.winl.redraw();
        };
        row.add(UiKit::btn(text, turn, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON))
            .set_disabled(page < 0 || page >= pages);
    };
    add_arrow("◀ ก่อนหน้า", _page - 1);
    auto& label = row.add(
        UiKit::label(format("หน้า %d / %d · ทั้งหมด %d ชิ้น", _page + 1, pages, _bank.size()), Sizes::SMALL, UiKit::GOLD));
    label.set_align(TextAlign::CENTRE);
    label.set_share(1);
    add_arrow("ถัดไป ▶", _page + 1);
}

void BankWindow::add_entry(Control& to, BagCell cell, const Entry& entry) {
    auto& half = to.add<Column>();
    half.set_share(1);
    // Two bottles of the same kind are two things, and another may come to lie in the same cell.
    std::string key = format("%s %s %s", cell.key(), entry.id.key(), value_text(entry.key));
    ListRow row = add_list_row(
        half, key,
        {.title = std::string(item_db().name_of(entry.id)), .about = "แตะ รับ เพื่อย้ายเข้ากระเป๋า", .item = {entry.id}});
    row.add(deeds.btn("รับ", "take " + key, [this, cell] { return take(cell); }, BoxKind::MAIN));
}

}  // namespace velkor
