#include "play/villagers/exchange_window.h"

#include "core/answers.h"
#include "core/ask.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "play/villagers/talk_table.h"
#include "service/net.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<ExchangeWindow> MADE;
const VillagerService SERVICE{5,
                              [](GameHost& game, const Asked& asked) { game.part<ExchangeWindow>().ex_open(asked); }};

constexpr int64_t MOST_TIMES = 99;
constexpr int64_t DONE = 0, FAILED = 1, NO_ANSWER = -1;

using enum Answer::Way;
constexpr Answer RESULTS[] = {
    {DONE, TOAST, "แลกไอเทมสำเร็จ"},
    {FAILED, TOAST, "แลกไม่สำเร็จ (อยู่ไกล NPC หรือเงื่อนไขไม่ผ่าน)"},
    {2, TOAST, "ของที่ต้องใช้ไม่ครบ"},
    {3, TOAST, "ช่องเก็บของไม่พอ"},
    {NO_ANSWER, TOAST, "เซิร์ฟเวอร์ไม่ตอบ ดูในกระเป๋าก่อนแลกอีกครั้ง"},
    {TOAST, "แลกไม่สำเร็จ (%d)"},
};

}  // namespace

ExchangeWindow::ExchangeWindow(GameHost& game) : _game(game) {
    game.now.left.connect(_life, [this] { _game.winl.leave(*this); });
    net().ended.connect(_life, [this] { _running = 0; });
    game.dispatcher.on(_life, "npcTradeFb", [this](const Value& m) {
        if (_running == 0) {
            say(_game.notices, RESULTS, integer(m, "fb", FAILED));
        }
    });
}

// ---- what it is about

std::vector<ExchangeWindow::Part> ExchangeWindow::parts_of(const List& rows) {
    std::vector<Part> parts;
    for (const Value& row : rows) {
        parts.push_back({Id::from(List{at(row, size_t(0)), at(row, 1)}), std::max<int64_t>(1, as_integer(at(row, 2)))});
    }
    return parts;
}

void ExchangeWindow::read_deal(const Asked& asked) {
    constexpr int64_t NOTHING = 4'294'967'295;
    std::string key = format("%d_%d_%d", asked.dialogue, asked.case_index, integer(asked.answer, "n"));
    const Value& deal = at(at(tables().record("data/npctrade.json"), lower_case(asked.set)), key);
    _is_known = deal.is_object();
    _needed = parts_of(list(deal, "need"));
    _given = parts_of(list(deal, "trade"));
    int64_t one = integer(deal, "p2", NOTHING);
    if (_given.empty() && one >= 0 && one < NOTHING) {
        _given.push_back({Id::from_packed(uint32_t(one))});
    }
}

void ExchangeWindow::ex_open(const Asked& asked) {
    read_deal(asked);
    std::string title = talk_text(asked.set, asked.dialogue, asked.case_index, integer(asked.answer, "n"));
    _title = title == "..." ? "แลกไอเทม" : title;
    _villager = asked.villager;
    _talk = asked.talk;
    _times = 1;
    _status.clear();
    ++_opening;
    _game.winl.open(*this);
}

int64_t ExchangeWindow::possible() const {
    int64_t times = MOST_TIMES;
    for (const Part& part : _needed) {
        times = std::min(times, _game.bag.count_of(part.item) / part.count);
    }
    return times;
}

// ---- how it looks

void ExchangeWindow::build(Column& body) {
    Column& all = add_scroll_body(body);
    if (_is_known) {
        add_deal(all);
    } else {
        add_text(all, "ไม่พบรายการของที่ต้องใช้ — กดแลกได้เลย เซิร์ฟเวอร์จะตรวจให้", Sizes::SMALL);
    }
    add_line(body);
    add_foot(body);
}

void ExchangeWindow::add_deal(Column& to) {
    auto add_part = [](Column& card, const Part& part, std::string about, bool enough) {
        add_list_row(card, part.item.key(),
                     {.title = std::string(item_db().name_of(part.item)),
                      .about = std::move(about),
                      .item = {part.item},
                      .lit = enough});
    };
    Column& needed = add_card(to, "ของที่ต้องใช้", "📦");
    for (const Part& part : _needed) {
        int64_t there = _game.bag.count_of(part.item);
        add_part(needed, part, format("มี %d / ต้องใช้ %d", there, part.count), there >= part.count);
    }
    if (_given.empty()) {
        return;
    }
    Column& given = add_card(to, "ได้รับ", "🎁");
    for (const Part& part : _given) {
        add_part(given, part, format("× %d", part.count), true);
    }
}

std::string ExchangeWindow::hint() const {
    int64_t times = possible();
    return !_status.empty() ? _status
           : times < 1      ? "ของที่ต้องใช้ยังไม่ครบ — สะสมให้ครบแล้วกลับมาแลกได้"
           : times > 1      ? format("แลกได้สูงสุด %d ครั้ง", times)
                            : "";
}

void ExchangeWindow::add_foot(Column& body) {
    auto& row = body.add<Padding>(10.f, 6.f, 10.f, 8.f).add<Row>(8);
    auto& said = add_text(row, hint(), Sizes::SMALL, UiKit::DIM);
    said.set_share(1);
    said.set_fit(Fit::FILL, Fit::CENTRE);
    int64_t most = std::max<int64_t>(1, possible()), chosen = std::clamp<int64_t>(_times, 1, most);
    auto add_step = [&](const char* label, int64_t times) {
        auto count = [this, times, most] {
            _times = std::clamp<int64_t>(times, 1, most);
            _game.winl.redraw_soon();
        };
        row.add(UiKit::btn(label, count, BoxKind::BTN, Sizes::TITLE, Sizes::BUTTON))
            .set_least_size({Sizes::BUTTON, Sizes::BUTTON});
    };
    add_step("−", chosen - 1);
    auto& number = row.add(UiKit::label(format("× %d", chosen), Sizes::TITLE, UiKit::GOLD, true));
    number.set_fit(Fit::FILL, Fit::CENTRE);
    add_step("+", chosen + 1);
    Deeds::Deed deed;
    if (possible() > 0) {
        deed = [this, chosen] { return trade(chosen); };
    }
    constexpr float WIDTH = 90;
    row.add(deeds.btn("แลก", "exchange " + std::to_string(_opening), deed, BoxKind::MAIN, Sizes::TEXT, Sizes::BUTTON))
        .set_least_size({WIDTH, Sizes::BUTTON});
}

// ---- trading

bool ExchangeWindow::is_shown(int opening) const { return opening == _opening && _game.winl.cur() == this; }

Task<> ExchangeWindow::trade(int64_t times) {
    constexpr double PAUSE = 0.35;
    NeedsLine line;
    int opening = _opening;
    int64_t done = 0, result = DONE;
    ++_running;
    while (result == DONE && done < times && (done == 0 || is_shown(opening))) {
        _status = done == 0 ? "กำลังแลก…" : format("แลกแล้ว %d ครั้ง…", done);
        _game.winl.soon(*this);
        std::optional<Value> answer =
            co_await ask({{"c", "npcTrade"}, {"npc", _villager.id()}, {"talk", _talk}}, "npcTradeFb");
        result = answer ? integer(*answer, "fb", FAILED) : NO_ANSWER;
        done += result == DONE ? 1 : 0;
        if (result == DONE && done < times && is_shown(opening)) {
            co_await seconds(PAUSE);
        }
    }
    --_running;
    finish(opening, done, result);
}

void ExchangeWindow::finish(int opening, int64_t done, int64_t result) {
    std::string reason = in_words(RESULTS, result), count = format("แลกสำเร็จ %d ครั้ง", done);
    if (result == DONE) {
        _game.notices.toast(done > 1 ? count : reason);
    } else {
        _game.notices.toast(done > 0 ? format("แลกได้ %d ครั้ง แล้วหยุด: %s", done, reason) : reason);
    }
    if (opening == _opening) {
        _status = done > 0 ? count : reason;
        _times = 1;
        _game.winl.soon(*this);
    }
}

}  // namespace velkor
