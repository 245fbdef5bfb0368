#include "play/market/own_stall.h"

#include "core/answers.h"
#include "core/ask.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "play/attention/called_away.h"
#include "play/bag/parting.h"
#include "service/net.h"
#include "windows/item_controls.h"
#include "windows/kept_cell.h"
#include "windows/paying.h"
#include "windows/win_layer.h"
#include "world/movement.h"
#include "world/world.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

const GamePart<OwnStall> MADE;
const KeptCell FOR_SALE{"ร้านของคุณ", [](GameHost& game, BagCell cell) {
                            const auto& stall = game.part<OwnStall>();
                            return !stall.may_change() && stall.is_offered(cell);
                        }};

using enum Answer::Way;
constexpr Answer LAID_OUT[] = {
    {1, SILENT},
    {2, LINE, "ลงขายครบจำนวนแล้ว"},
    {3, LINE, "ไอเทมนี้ลงขายไปแล้ว"},
    {4, LINE, "ไอเทมนี้ขายไม่ได้"},
    {5, LINE, "ราคาเกินกำหนด"},
    {LINE, "ลงขายไม่สำเร็จ"},
};
constexpr Answer OPENED[] = {
    {1, TOAST, "เปิดร้านค้าแล้ว"},        {2, TOAST, "ร้านเปิดอยู่แล้ว"}, {3, TOAST, "ยังไม่มีสินค้าในร้าน"},
    {4, TOAST, "ต้องมีการ์ดร้านค้าส่วนตัว"}, {TOAST, "เปิดร้านไม่สำเร็จ"},
};
constexpr std::string_view SEE_THE_STALL = "ดูในร้านก่อนลองอีกครั้ง";

}  // namespace

OwnedItem OwnStall::Good::item() const {
    OwnedItem item = piece.item();
    item.n = number;
    return item;
}

OwnStall::OwnStall(GameHost& game) : _game(game) {
    auto on = [&](const char* type, auto handler) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            changed();
        });
    };
    on("pmTitle", &OwnStall::take_title);
    on("pmReg", &OwnStall::take_good);
    on("pmOpenFb", &OwnStall::take_opening);
    on("pmUpd", &OwnStall::take_sale);
    game.dispatcher.on(_life, "pmDis", [this](const Value& m) {
        _goods.erase(StallSlot::from(m));
        changed();
    });
    game.dispatcher.on(_life, "pmCloseFb", [this](const Value&) { end(); });
    // The sign over the character is the world's business.
    game.dispatcher.watch(_life, "pmCloseBrd", [this](const Value& m) {
        if (_is_open && integer(m, "gaea", -1) == _game.own_character.gaea()) {
            end();
        }
    });
    game.dispatcher.on(_life, "pmBuyFb", [this](const Value& m) {
        if (_is_open && integer(m, "gaea", -1) == _game.own_character.gaea() && integer(m, "fb") == 1) {
            _game.notices.toast("ขายสินค้าในร้านได้แล้ว");
        }
    });
    game.part<CalledAway>().called.connect(_life, [this] {
        if (_is_open) {
            _life.start(close());
        }
    });
    // It ends where it stood, and nobody else says so.
    game.now.left.connect(_life, [this] {
        if (_is_open) {
            _game.notices.sys_line("ปิดร้านค้าแล้ว");
        }
        forget();
    });
    game.own_character.replaced.connect(_life, [this] {
        forget();
        _goods.clear();
        _title.reset();
        _card = {};
    });
}

// ---- the sign

std::string OwnStall::title() const { return _title ? *_title : format("%s shop", _game.own_character.name()); }

void OwnStall::set_title(std::string title) {
    _title = std::move(title);
    _title_is_new = true;
}

void OwnStall::send_title() {
    _title_is_new = false;
    net().send({{"c", "pmTitle"}, {"text", title()}});
}

// What the player has written meanwhile stays.
void OwnStall::take_title(const Value& m) {
    if (at(m, "title").is_string() && !_title_is_new) {
        _title = text(m, "title");
    }
}

// ---- what is for sale

void OwnStall::set_up(const BagSpot& card) {
    _card = card;
    if (!may_change()) {
        return;
    }
    put_by();
    if (_title && trimmed(*_title).empty()) {
        _title.reset();
    }
    send_title();
    changed();
}

bool OwnStall::is_offered(BagCell cell) const {
    auto lies_there = [cell](const auto& one) { return one.piece.cell() == cell; };
    return std::ranges::any_of(_offers, lies_there) ||
           std::ranges::any_of(_goods, [&](const auto& entry) { return lies_there(entry.second); });
}

Task<> OwnStall::add() {
    if (_is_open) {
        _game.notices.toast("ปิดร้านก่อนแก้ไขสินค้า");
        co_return;
    }
    BagSpot piece = co_await choose();
    if (!piece || !may_part(_game, piece)) {
        co_return;
    }
    std::optional<Good> wish = co_await ask_for_price(piece);
    if (wish && !sum_of(wish->price, wish->number)) {
        _game.notices.say_sys("ราคาเกินกำหนด");
    } else if (wish && may_change()) {
        offer(*wish);
        co_await wait_for_answers();
    }
}

// Nowhere when the player leaves it.
Task<BagSpot> OwnStall::choose() {
    constexpr size_t MOST_ROWS = 50;
    std::optional<BagCell> card = _card.cell(BagSpot::Same::KIND);
    std::vector<BagSpot> pieces;
    std::vector<WinLayer::PickRow> rows;
    for (const Bag::Lying& lying : _game.bag.in_order()) {
        if (lying.cell != card && !is_offered(lying.cell) && rows.size() < MOST_ROWS) {
            pieces.emplace_back(_game.bag, lying.cell);
            std::string count = lying.item.n > 1 ? format(" x%d", lying.item.n) : "";
            rows.push_back({.title = item_title(lying.item) + count, .item = cell_of(lying.item)});
        }
    }
    if (rows.empty()) {
        _game.notices.toast("ไม่มีไอเทมให้ขาย");
        co_return BagSpot();
    }
    std::optional<size_t> chosen = co_await _game.winl.pick("เลือกไอเทมที่จะขาย", std::move(rows));
    co_return chosen ? pieces[*chosen] : BagSpot();
}

Task<std::optional<OwnStall::Good>> OwnStall::ask_for_price(BagSpot piece) {
    constexpr int64_t LEAST_OFFER = 1000, DEAREST = 1'000'000'000'000;
    OwnedItem item = piece.item();
    int64_t worth = std::max(LEAST_OFFER, 2 * std::min(item_db().get_def(item.id).sell, DEAREST));
    std::optional<int64_t> price =
        co_await _game.winl.number("ราคาต่อชิ้น: " + item_title(item), {.most = {}, .offers = {worth / 2, worth}});
    if (!price || item.n < 2) {
        co_return price ? std::optional(Good{piece, {}, *price, 1}) : std::nullopt;
    }
    std::optional<int64_t> number =
        co_await _game.winl.number(format("จำนวนที่จะขาย (มี %d)", item.n), {.most = item.n, .start = item.n});
    co_return number ? std::optional(Good{piece, {}, *price, std::clamp<int64_t>(*number, 1, item.n)}) : std::nullopt;
}

void OwnStall::offer(Good good) {
    std::optional<BagCell> cell = good.piece.cell();
    if (!cell) {
        return say_gone(good.piece);
    }
    good.cell = *cell;
    good.number = std::min(good.number, std::max<int64_t>(1, _game.bag.item(*cell).n));
    net().send({{"c", "pmReg"}, {"x", cell->x}, {"y", cell->y}, {"price", good.price}, {"num", good.number}});
    _offers.push_back(std::move(good));
}

Task<> OwnStall::wait_for_answers() {
    constexpr double PATIENCE = 8;
    co_await patiently_until(_answered, PATIENCE, [this] { return _offers.empty(); });
}

void OwnStall::take_good(const Value& m) {
    bool accepted = integer(m, "fb") == 1;
    std::optional<BagCell> cell = BagCell::from(m);
    auto offer = std::ranges::find(_offers, cell, [](const Good& one) { return std::optional(one.cell); });
    if (accepted && cell) {
        BagSpot piece = offer == _offers.end() ? BagSpot(_game.bag, *cell) : offer->piece;
        _goods[StallSlot::from(m)] = {piece, *cell, std::max<int64_t>(0, integer(m, "price")),
                                      std::max<int64_t>(1, integer(m, "num"))};
    }
    if (offer == _offers.end()) {
        offer = _offers.begin();  // a refusal that doesn't say of what
    }
    if (offer != _offers.end()) {
        _offers.erase(offer);
    }
    say(_game.notices, LAID_OUT, integer(m, "fb"));
    _answered();
}

Task<> OwnStall::remove(StallSlot slot) {
    if (slot.x < 0) {
        _goods.erase(slot);
        changed();
    } else if (may_change()) {
        co_await ask({{"c", "pmDis"}, {"sx", slot.x}, {"sy", slot.y}}, "pmDis");
    }
}

void OwnStall::take_sale(const Value& m) {
    auto good = _goods.find(StallSlot::from(m));
    if (good == _goods.end() || integer(m, "gaea", -1) != _game.own_character.gaea()) {
        return;
    }
    good->second.number = integer(m, "num");
    if (truth(m, "sold")) {
        std::string name(item_db().name_of(good->second.piece.item().id));
        _goods.erase(good);
        _game.notices.sys_line("ขายได้: " + name +
                               (_goods.empty() ? " · ขายหมดแล้ว เปิดเมนู › ร้านค้าส่วนตัว แล้วกด \"ปิดร้าน\" เพื่อเดินต่อ" : ""));
    }
}

// ---- opening and closing

Task<> OwnStall::open() {
    co_await wait_for_answers();  // to what was laid out a moment ago
    if (!may_change()) {
        co_return;
    }
    if (_goods.empty()) {
        _game.notices.toast("ยังไม่มีสินค้าในร้าน");
        co_return;
    }
    _opens = true;
    changed();
    co_await lay_out_and_open();
    _opens = false;
    changed();
}

// With the title, the server forgets all goods.
Task<> OwnStall::lay_out_and_open() {
    constexpr double FOR_THE_TITLE = 0.25;
    NeedsLine line;
    _offers.clear();
    if (trimmed(title()).empty()) {
        _title = "ร้านค้า";
    }
    send_title();
    co_await seconds(FOR_THE_TITLE);
    for (const auto& [slot, good] : std::exchange(_goods, {})) {
        offer(good);
    }
    co_await wait_for_answers();
    take_back_what_moved();
    std::optional<BagCell> card = _card.cell(BagSpot::Same::KIND);
    if (!_opens) {
        co_return;  // the connection broke meanwhile
    }
    if (_goods.empty() && !_offers.empty()) {
        say_no_answer(_game, SEE_THE_STALL);
        co_return;
    }
    if (_goods.empty() || !card) {
        say(_game.notices, OPENED, _goods.empty() ? 3 : 4);
        co_return;
    }
    if (!co_await ask({{"c", "pmOpen"}, {"x", card->x}, {"y", card->y}}, "pmOpenFb")) {
        say_no_answer(_game, SEE_THE_STALL);
    }
}

// The server sells from the cell that it was told, whatever lies there by now.
void OwnStall::take_back_what_moved() {
    std::erase_if(_goods, [this](const auto& entry) {
        const auto& [slot, good] = entry;
        if (good.piece.cell() == good.cell) {
            return false;
        }
        net().send({{"c", "pmDis"}, {"sx", slot.x}, {"sy", slot.y}});
        say_gone(good.piece);
        return true;
    });
}

void OwnStall::say_gone(const BagSpot& piece) {
    _game.notices.say_sys(item_title(piece.item()) + ": ไม่อยู่ที่เดิมในกระเป๋าแล้ว จึงไม่ได้ลงขาย");
}

void OwnStall::take_opening(const Value& m) {
    if (integer(m, "fb") == 1) {
        _is_open = true;
        keep_still(true);
    }
    say(_game.notices, OPENED, integer(m, "fb"));
}

Task<> OwnStall::close() { co_await ask({{"c", "pmClose"}}, "pmCloseFb"); }

void OwnStall::end() {
    forget();
    _game.notices.toast("ปิดร้านค้าแล้ว");
}

void OwnStall::forget() {
    if (std::exchange(_is_open, false)) {
        keep_still(false);
    }
    _opens = false;
    put_by();
    changed();
}

// The server has forgotten them: until they are laid out again they lie in slots that it never gives.
void OwnStall::put_by() {
    for (auto& [slot, good] : std::exchange(_goods, {})) {
        _offers.push_back(good);
    }
    for (Good& good : std::exchange(_offers, {})) {
        if (good.piece) {
            _goods[{-1, int64_t(_goods.size())}] = std::move(good);
        }
    }
}

void OwnStall::keep_still(bool still) {
    World* world = _game.now.shown();
    if (!world) {
        return;
    }
    if (still) {
        world->movement.settle();
    }
    world->movement.still = still;
}

}  // namespace velkor
