#include "play/market/market_search.h"

#include "core/answers.h"
#include "core/ask.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "play/cards/card_orders.h"
#include "service/net.h"
#include "service/replies.h"
#include "windows/item_actions.h"
#include "windows/paying.h"
#include "windows/used_up.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

using enum Answer::Way;

const GamePart<MarketSearch> MADE;
const ItemUse USE{"pmcard", [](GameHost& game, const BagSpot& card) { game.part<MarketSearch>().use_card(card); }};

constexpr Answer LOCKED[] = {
    {2, TOAST, "ไม่พบบัตรหาของ"},
    {4, TOAST, "ใช้บัตรหาของได้เฉพาะในเมือง/ตลาด"},
    {TOAST, "ใช้บัตรไม่สำเร็จ"},
};
constexpr Answer NOT_BOUGHT[] = {
    {304, TOAST, "ซื้อไม่สำเร็จ: ผู้ขายปิดร้านแล้ว"},   {305, TOAST, "ซื้อไม่สำเร็จ: สินค้านี้ขายไปแล้ว"},
    {306, TOAST, "ซื้อไม่สำเร็จ: จำนวนสินค้าไม่พอ"},  {308, TOAST, "ซื้อไม่สำเร็จ: มีคนกำลังซื้อชิ้นนี้อยู่"},
    {310, TOAST, "ซื้อไม่สำเร็จ: เงินไม่พอ"},        {318, TOAST, "ซื้อไม่สำเร็จ: สินค้านี้ถูกซื้อไปแล้ว"},
    {319, TOAST, "ซื้อไม่สำเร็จ: ค้นหาถี่เกินไป"},     {323, TOAST, "ซื้อไม่สำเร็จ: กำลังรับไอเทม…"},
    {327, TOAST, "ซื้อไม่สำเร็จ: ซื้อของตัวเองไม่ได้"}, {329, TOAST, "ซื้อไม่สำเร็จ: ซื้อได้เฉพาะในเมือง/ตลาด"},
    {330, TOAST, "ซื้อไม่สำเร็จ: Point ไม่พอ"},     {TOAST, "ซื้อไม่สำเร็จ: รหัส %d"},
};

}  // namespace

MarketSearch::MarketSearch(GameHost& game) : _game(game) {
    Dispatcher& replies = game.replies.x42;
    replies.on(_life, "pmCard", this, &MarketSearch::take_card);
    replies.on(_life, "pmWait", this, &MarketSearch::take_wait);
    replies.on(_life, "pmTotal", [this](const Value& m) {
        _total = std::max<int64_t>(integer(m, "n"), 0);
        changed();
    });
    replies.on(_life, "pmNum", this, &MarketSearch::take_count);
    replies.on(_life, "pmItem", this, &MarketSearch::take_offer);
    replies.on(_life, "pmEnd", [this](const Value&) { end(_message); });
    replies.on(_life, "pmFb", this, &MarketSearch::take_bought);
}

bool MarketSearch::Offer::costs_points() const {
    int64_t code = as_integer(currency);
    return code == 2 || code == 4;
}

int64_t MarketSearch::pages() const { return std::max<int64_t>((_total + ON_A_PAGE - 1) / ON_A_PAGE, 1); }

bool MarketSearch::can_buy_here() const {
    const List& maps = list(tables().record("data/itemextra.json"), "pmMaps");
    Id here = _game.own_character.map();
    return maps.empty() || !_game.now.shown() ||
           std::ranges::any_of(maps, [here](const Value& map) { return Id::from(map) == here; });
}

// ---- what the player wants

void MarketSearch::use_card(const BagSpot& card) {
    if (!card) {
        return say_card_is_gone(_game);
    }
    if (!can_buy_here()) {
        return _game.notices.toast("ใช้บัตรหาของได้เฉพาะในเมือง/แผนที่ที่มีตลาด");
    }
    send_card(_game, "pmCard", card);
}

void MarketSearch::search(int64_t page) {
    query.page = page;
    _tries_again = true;
    ask();
}

void MarketSearch::ask() {
    constexpr double PATIENCE = 6;
    _busy = true;
    _offers.clear();
    _message.clear();
    net().send({{"c", "x42"},
                {"op", "pmSearch"},
                {"q",
                 {{"name", query.name},
                  {"type", query.type},
                  {"money", query.money},
                  {"sort", query.sort},
                  {"dir", query.dir},
                  {"page", query.page}}}});
    changed();
    after(_life, PATIENCE, [this, search = ++_searches] {
        if (_busy && search == _searches) {
            end(std::string(ASK_AGAIN));
        }
    });
}

void MarketSearch::buy(const Offer& offer, int64_t n) {
    order(_game,
          {{"c", "x42"},
           {"op", "pmBuy"},
           {"guid", offer.guid},
           {"n", n},
           {"price", offer.price},
           {"sellType", offer.currency}},
          "x42/pmFb", value_text(offer.guid));
}

// ---- what the server says

void MarketSearch::end(std::string message) {
    _busy = false;
    _message = std::move(message);
    changed();
}

void MarketSearch::take_card(const Value& m) {
    constexpr int64_t DONE = 1, WAS_OPEN = 3;
    int64_t code = integer(m, "fb");
    if (code != DONE && code != WAS_OPEN) {
        return say(_game.notices, LOCKED, code);
    }
    _unlocked = true;
    _game.notices.toast("เปิดระบบค้นหาร้านค้าแล้ว");
    opened();
}

// Two quick taps have the first answer thrown away, so it is fetched again by itself.
void MarketSearch::take_wait(const Value& m) {
    int64_t ms = std::max<int64_t>(integer(m, "ms", 1000), 0);
    int64_t whole_seconds = ms / 1000 + (ms % 1000 > 0 ? 1 : 0);
    end(format("ค้นหาถี่เกินไป รอ %d วินาที", whole_seconds));
    if (std::exchange(_tries_again, false)) {
        after(_life, double(whole_seconds), [this, search = _searches] {
            if (search == _searches) {
                ask();
            }
        });
    }
}

void MarketSearch::take_count(const Value& m) {
    _offers.clear();
    if (integer(m, "n") != 0) {
        return changed();
    }
    if (query.page == 1) {
        _total = 0;
        _message = "ไม่พบสินค้า ลองคำค้นอื่น";
    }
    end(_message);
}

void MarketSearch::take_offer(const Value& m) {
    constexpr int64_t DEAREST = 1'000'000'000'000, MOST = 1'000'000;  // together they fit into a sum
    Offer offer{.guid = keep(at(m, "guid")),
                .currency = keep(at(m, "sellType")),
                .item = OwnedItem::from(m),
                .price = std::clamp<int64_t>(integer(m, "price"), 0, DEAREST),
                .seller = std::string(text(m, "name")),
                .map = Id::from_packed(uint32_t(integer(m, "map")))};
    offer.item.n = std::clamp<int64_t>(integer(m, "n", 1), 1, MOST);
    _offers.push_back(std::move(offer));
    changed();
}

void MarketSearch::take_bought(const Value& m) {
    constexpr int64_t DONE = 300;
    int64_t code = integer(m, "fb");
    if (code != DONE) {
        return say(_game.notices, NOT_BOUGHT, code);
    }
    _game.notices.say_sys("🛒 ซื้อจากร้านค้าสำเร็จ");
    if (_unlocked) {
        search(query.page);
    }
}

}  // namespace velkor
