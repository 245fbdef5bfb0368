#include "play/trade/trade.h"

#include "core/answers.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "play/attention/called_away.h"
#include "play/bag/parting.h"
#include "play/company/duel.h"
#include "service/net.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/kept_cell.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Trade> MADE;
const KeptCell ON_THE_TABLE{"ช่องเทรด", [](GameHost& game, BagCell cell) { return game.part<Trade>().offers(cell); }};

const ItemAction PUT{ItemAction::TRADE, "ใส่ช่องเทรด",
                     [](GameHost& game, const OwnedItem&) {
                         const auto& trade = game.part<Trade>();
                         return trade.is_open() && !trade.mine().is_locked;
                     },
                     [](GameHost& game, const BagSpot& spot) { game.part<Trade>().put(spot); }};

constexpr char QUESTION[] = "trade";

constexpr Answer ENDS[] = {
    {0, Answer::LINE, "ยกเลิกการเทรด"},
    {1, Answer::LINE, "อีกฝ่ายยกเลิกการเทรด"},
    {2, Answer::LINE, "ช่องเก็บของของคุณไม่พอ เทรดถูกยกเลิก"},
    {3, Answer::LINE, "ช่องเก็บของของอีกฝ่ายไม่พอ เทรดถูกยกเลิก"},
    {Answer::LINE, "การเทรดถูกยกเลิก"},
};

constexpr Answer AGREES[] = {
    {0, Answer::SILENT},
    {2, Answer::TOAST, "รอสักครู่ก่อนกดตกลง (ข้อมูลเพิ่งเปลี่ยน)"},
    {Answer::TOAST, "ตกลงเทรด: เซิร์ฟเวอร์ตอบ %d"},
};

std::optional<BagCell> table_cell(const Value& m) {
    std::optional<BagCell> cell = BagCell::from(m);
    return cell && cell->y < Trade::ROWS ? cell : std::nullopt;
}

}  // namespace

Trade::Trade(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "tradeAsk", this, &Trade::take_question);
    game.dispatcher.on(_life, "tradeFb", this, &Trade::take_answer);
    auto on = [&](const char* type, void (Trade::*handler)(const Value&)) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            if (_is_open) {
                (this->*handler)(m);
                changed();
            }
        });
    };
    on("tradeItem", &Trade::take_piece);
    on("tradeItemDel", &Trade::take_removal);
    on("tradeMoney", &Trade::take_money);
    on("tradeLock", &Trade::take_lock);
    on("tradeAgree", &Trade::take_agreement);
    on("tradeCancel", &Trade::break_off);
    game.dispatcher.on(_life, "tradeDone", [this](const Value&) { finish(); });

    net().ended.connect(_life, [this] {
        if (_is_open) {
            _game.notices.sys_line(_may_be_done
                                       ? format("เน็ตหลุดตอนปิดเทรดกับ %s อาจสำเร็จไปแล้ว ดูในกระเป๋าก่อนเทรดใหม่", _partner)
                                       : "การเทรดถูกยกเลิก");
        }
        reset();
    });
    game.part<CalledAway>().called.connect(_life, [this] { cancel(); });
    game.players.deeds.emplace_back([this](const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
        menu.push_back({PlayerDeed::TRADE, "ขอเทรด", [this, id = player.gaea, name = player.name] { ask(id, name); }});
    });
}

// ---- the player's wishes

void Trade::ask(int64_t gaea, const std::string& name) {
    if (_is_open) {
        _game.notices.toast("กำลังเทรดอยู่");
        wanted();
        return;
    }
    net().send({{"c", "tradeReq"}, {"id", gaea}});
    _game.notices.toast("ส่งคำขอเทรดไปที่ " + name);
}

bool Trade::offers(BagCell cell) const {
    return std::ranges::any_of(_mine.pieces, [&](const auto& one) { return one.second.from.cell() == cell; }) ||
           std::ranges::any_of(_sent, [&](const auto& one) {
               return one.second.until > awake_time() && one.second.piece.cell() == cell;
           });
}

void Trade::put(const BagSpot& piece) {
    std::optional<BagCell> from = piece.cell();
    if (!may_change() || !from || !may_part(_game, piece)) {
        return;
    }
    std::optional<BagCell> to = _free.next(ROWS, [this](BagCell cell) { return _mine.pieces.contains(cell); });
    if (!to) {
        _game.notices.toast("ช่องเทรดเต็ม");
        return;
    }
    constexpr double PATIENCE = 2;
    _sent[*to] = {piece, awake_time() + PATIENCE};
    net().send({{"c", "tradePut"}, {"x", to->x}, {"y", to->y}, {"ix", from->x}, {"iy", from->y}});
    wanted();
}

void Trade::take_back(BagCell cell) {
    if (may_change() && _mine.pieces.contains(cell)) {
        net().send({{"c", "tradeTake"}, {"x", cell.x}, {"y", cell.y}});
    }
}

void Trade::offer_money(int64_t money) {
    if (may_change()) {
        net().send({{"c", "tradeMoney"}, {"v", std::min(money, _game.bag.money())}});
    }
}

void Trade::lock() {
    if (may_change()) {
        do_without_missing();
        net().send({{"c", "tradeLock"}});
    }
}

void Trade::do_without_missing() {
    _missing.clear();
    _most_money = _theirs.money;
}

void Trade::agree() {
    if (!_is_open) {
        return;
    }
    if (!_mine.is_locked || !_theirs.is_locked) {
        _game.notices.toast("ต้องล็อกทั้งสองฝ่ายก่อน");
        return;
    }
    _may_be_done = true;
    net().send({{"c", "tradeAgree"}});
}

void Trade::cancel() {
    if (_is_open) {
        net().send({{"c", "tradeCancel"}});
    }
}

void Trade::stay() {
    if (World* world = _game.now.shown()) {
        world->movement.settle();
    }
}

// ---- how it begins and ends

void Trade::take_question(const Value& m) {
    Asker asker{Asker::PLAYER, std::string(text(m, "name"))};
    _asked_by = asker.called();
    auto answer = [](bool ok) { net().send({{"c", "tradeAns"}, {"ok", ok}}); };
    auto accept = [this, answer] {
        _game.winl.close();  // what he read until now would lie over the table
        answer(true);
    };
    _game.winl.request({.question = {QUESTION, asker, Question::SOON},
                        .title = format("%s ขอเทรดกับคุณ", _asked_by),
                        .accept = {"ตกลง", accept},
                        .refuse = {"ปฏิเสธ", [answer] { answer(false); }},
                        .is_to_the_last = true,
                        .is_here = true});
}

void Trade::take_answer(const Value& m) {
    std::string name(text(m, "name"));
    if (integer(m, "ans", 1) != 0) {
        bool has_gone = _game.now.shown() && !name.empty() && !_game.players.in_sight(name);
        _game.notices.toast((name.empty() ? "" : name + ": ") + (has_gone ? "ไม่อยู่ที่นี่แล้ว" : "ปฏิเสธการเทรด"));
        return;
    }
    World* world = _game.now.world.get();
    if (const Actor* other = world && name.empty() ? world->actors.pcs.find(integer(m, "tar")) : nullptr) {
        name = other->known_as();
    }
    if (name.empty()) {
        name = _asked_by;
    }
    open(name.empty() ? std::string(SOMEBODY) : name);
}

void Trade::open(const std::string& partner) {
    reset();
    _game.winl.take_back(QUESTION);
    if (_game.part<Duel>().runs()) {
        net().send({{"c", "tradeCancel"}});
        return _game.notices.say_sys(format("ยกเลิกการเทรดกับ %s แล้ว เพราะกำลังประลองอยู่", partner));
    }
    _is_open = true;
    _partner = partner;
    opened();
}

void Trade::reset() {
    _mine = _theirs = {};
    _may_be_done = false;
    do_without_missing();
    _sent.clear();
    _free.forget();
    if (std::exchange(_is_open, false)) {
        ended();
    }
}

void Trade::finish() {
    if (_is_open) {
        _game.notices.say_sys(format("เทรดกับ %s สำเร็จ", _partner));
        _game.notices.toast("เทรดสำเร็จ");
        reset();
    }
}

void Trade::break_off(const Value& m) {
    say(_game.notices, ENDS, integer(m, "why", -1));
    reset();
}

// ---- what lies on the table

Trade::Side& Trade::side_of(const Value& m) {
    const Value& gaea = at(m, "gaea");
    return gaea.is_number() && as_integer(gaea) == _game.own_character.gaea() ? _mine : _theirs;
}

void Trade::withdraw_agreements() { _mine.agrees = _theirs.agrees = _may_be_done = false; }

void Trade::take_piece(const Value& m) {
    std::optional<BagCell> cell = table_cell(m);
    OwnedItem item = OwnedItem::from(m);
    if (!cell || !item.id) {
        return;
    }
    Side& side = side_of(m);
    Piece piece{std::move(item), {}};
    if (auto sent = _sent.find(*cell); &side == &_mine && sent != _sent.end()) {
        piece.from = sent->second.piece;
        _sent.erase(sent);
    }
    if (auto before = side.pieces.find(*cell); before != side.pieces.end()) {
        miss(side, before->second.item);
    }
    find_again(side, piece.item);
    side.pieces[*cell] = std::move(piece);
    side.news = cell;
    side.is_money_new = false;
    withdraw_agreements();
}

void Trade::take_removal(const Value& m) {
    if (std::optional<BagCell> cell = table_cell(m)) {
        Side& side = side_of(m);
        if (auto piece = side.pieces.find(*cell); piece != side.pieces.end()) {
            tell_taken_back(side, "เอา " + item_title(piece->second.item) + " คืนไป");
            miss(side, piece->second.item);
            side.pieces.erase(piece);
        }
        side.news = cell;
        side.is_money_new = false;
        withdraw_agreements();
    }
}

void Trade::take_money(const Value& m) {
    Side& side = side_of(m);
    int64_t before = std::exchange(side.money, integer(m, "money"));
    if (side.money < before) {
        tell_taken_back(side, format("ลดเงินเหลือ %s", with_commas(side.money)));
    }
    _most_money = std::max(_most_money, _theirs.money);
    side.news.reset();
    side.is_money_new = true;
    withdraw_agreements();
}

void Trade::miss(const Side& side, const OwnedItem& piece) {
    if (&side == &_theirs) {
        _missing.push_back(piece);
    }
}

// He may only have laid it elsewhere.
void Trade::find_again(const Side& side, const OwnedItem& piece) {
    auto found = std::ranges::find_if(
        _missing, [&](const OwnedItem& missing) { return piece.is_piece(missing) && piece.n >= missing.n; });
    if (&side == &_theirs && found != _missing.end()) {
        _missing.erase(found);
    }
}

void Trade::tell_taken_back(const Side& side, const std::string& what) const {
    if (&side == &_theirs) {
        _game.notices.say_sys(format("%s %s", _partner, what));
    }
}

void Trade::take_lock(const Value& m) { side_of(m).is_locked = true; }

void Trade::take_agreement(const Value& m) {
    constexpr int64_t AGREED = 0;
    int64_t answer = integer(m, "fb");
    say(_game.notices, AGREES, answer);
    Side& side = side_of(m);
    side.agrees |= answer == AGREED;
    _may_be_done &= &side != &_mine || side.agrees;
}

}  // namespace velkor
