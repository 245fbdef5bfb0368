#include "play/market/point_shop_window.h"

#include "core/ask.h"
#include "core/game_texts.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "service/net.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "windows/paying.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

const WindowEntry<PointShopWindow> ENTRY{"MENU_ITEMSHOP_BUTTON"};

struct Tab {
    const char* label;
    std::vector<int> types;  // of items
};
// Between the first, which has everything, and the last, which has what no other wants.
const std::array<Tab, 6> TABS{{
    {"ทั้งหมด", {}},
    {"อุปกรณ์สวมใส่", {0}},
    {"ยา / ฟื้นฟู", {2, 31}},
    {"กล่อง / สุ่ม", {17, 41, 53, 69}},
    {"การ์ด / ตั๋ว", {8, 9, 10, 15, 16, 18, 19, 20, 21, 22, 23, 24, 25, 27, 28, 29, 30, 51, 52}},
    {"อื่น ๆ", {}},
}};

size_t tab_of(Id item) {
    const Item& known = item_db().get_def(item);
    auto tab = std::ranges::find_if(
        TABS, [&](const Tab& one) { return known && std::ranges::find(one.types, known.type) != one.types.end(); });
    return tab == TABS.end() ? TABS.size() - 1 : size_t(tab - TABS.begin());
}

std::string_view about(Id item) {
    return text(at(record(tables().record("data/shopdesc.json"), "items"), item.key()), "s");
}

std::string result_text(int64_t code, std::string_view item) {
    constexpr std::array KEYS{"BUY_ITEM",       "NOT_ENOUGH_POINT",     "NOT_CREATE_ITEM", "NOT_SELL_ITEM",
                              "NOT_EXIST_ITEM", "NOT_ENOUGH_INVENTORY", "UNKNOWN_ERROR"};
    size_t known = code >= 0 && code < int64_t(KEYS.size()) ? size_t(code) : KEYS.size() - 1;
    std::string told = game_text(std::string("POINT_SHOP_FC_") + KEYS[known]);
    if (told.empty()) {
        return code == 0 ? "ซื้อสำเร็จ" : "ซื้อไม่สำเร็จ";
    }
    return filled(told, {std::string(item)});
}

}  // namespace

std::string PointShopWindow::Offer::cost() const { return with_commas(price) + (for_votes ? " โหวตพอยต์" : " Cash"); }

PointShopWindow::PointShopWindow(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "psList", this, &PointShopWindow::take_offers);
    game.dispatcher.on(_life, "psPoint", this, &PointShopWindow::take_points);
    game.dispatcher.on(_life, "psBuyFb", this, &PointShopWindow::take_result);
    game.own_character.replaced.connect(_life, [this] { _points.clear(); });
}

void PointShopWindow::opened() {
    _is_fresh = false;
    net().send({{"c", "psOpen"}});
}

// ---- what the server says

void PointShopWindow::take_offers(const Value& m) {
    constexpr int64_t VOTES = 2;
    _offers.clear();
    for (const Value& row : list(m, "items")) {
        Offer offer{Id::from(List{at(row, size_t(0)), at(row, 1)}), as_integer(at(row, 2)),
                    as_integer(at(row, 3)) == VOTES};
        if (offer.price > 0) {
            _offers.push_back(offer);
        }
    }
    _is_fresh = true;
    _came();
    _game.winl.soon(*this);
}

void PointShopWindow::take_points(const Value& m) {
    const List& purses = list(m, "p");
    _points.resize(purses.size());
    std::ranges::transform(purses, _points.begin(), [](const Value& points) { return as_integer(points); });
    _game.winl.soon(*this);
}

void PointShopWindow::take_result(const Value& m) {
    constexpr int64_t UNKNOWN = 9;
    Id item = at(m, "id").is_array() ? Id::from(at(m, "id")) : Id{0, 0};
    _game.notices.say_sys(result_text(integer(m, "r", UNKNOWN), item_db().name_of(item)));
}

// ---- the window

GameWindow::Heading PointShopWindow::heading() const {
    std::string cash = _points.size() > 1 ? with_commas(_points[0] + _points[1]) : "-";
    std::string votes = _points.size() > 2 ? with_commas(_points[2]) : "-";
    return {game_text("POINT_SHOP_TITLE_TEXT", 0, "ร้านไอเทม"), format("Cash %s · โหวตพอยต์ %s", cash, votes), {}};
}

std::vector<PointShopWindow::Offer> PointShopWindow::offers_of_tab() const {
    std::vector<Offer> offers;
    std::ranges::copy_if(_offers, std::back_inserter(offers),
                         [this](const Offer& offer) { return _tab == 0 || tab_of(offer.item) == _tab; });
    return offers;
}

void PointShopWindow::build(Column& body) {
    constexpr float ROW_HEIGHT = 54;
    std::vector<FormTab> tabs;
    tabs.reserve(TABS.size());
    for (size_t i = 0; i < TABS.size(); ++i) {
        tabs.push_back({std::to_string(i), TABS[i].label});
    }
    add_tabs(body, tabs, std::to_string(_tab), [this](const std::string& key) {
        _tab = size_t(whole_number(key));
        _game.winl.redraw();
    });
    Column& all = add_scroll_body(body);
    std::vector<Offer> offers = offers_of_tab();
    if (offers.empty()) {
        return add_nothing(all, _offers.empty() ? "กำลังโหลดรายการสินค้า…" : "ไม่มีสินค้าในหมวดนี้");
    }
    int rows = int(offers.size() + 1) / 2;
    add_long_list(all, "offers " + std::to_string(_tab), rows, ROW_HEIGHT, [this, offers](Column& to, int i) {
        auto& row = to.add<Row>(8);
        auto first = size_t(i) * 2;
        add_offer(row, offers[first]);
        if (first + 1 < offers.size()) {
            add_offer(row, offers[first + 1]);
        } else {
            row.add<Space>();
        }
    });
}

void PointShopWindow::add_offer(Control& to, const Offer& offer) {
    auto& half = to.add<Column>();
    half.set_share(1);
    std::string name(item_db().name_of(offer.item)), cost = offer.cost();
    std::string_view more = about(offer.item);
    std::string key = offer.item.key();
    auto tell = [this, line = format("%s — %s", name, cost)] { _game.notices.say_sys(line); };
    ListRow row = add_list_row(half, key,
                               {.title = name,
                                .about = more.empty() ? cost : format("%s · %s", cost, more),
                                .item = {offer.item},
                                .tapped = tell});
    row.add(deeds.btn("ซื้อ", "buy " + key, [this, offer] { return buy(offer); }, BoxKind::MAIN));
}

// ---- buying

// The window opens with what it knew last, and the command names no price.
Task<std::optional<PointShopWindow::Offer>> PointShopWindow::newest(Offer offer) {
    constexpr double PATIENCE = 8;
    NeedsLine line;
    if (!_is_fresh) {
        co_await patiently(_came, PATIENCE);
    }
    if (!_is_fresh) {
        _game.notices.toast(std::string(ASK_AGAIN));
        co_return std::nullopt;
    }
    if (std::ranges::find(_offers, offer) != _offers.end()) {
        co_return offer;
    }
    auto found = std::ranges::find(_offers, offer.item, &Offer::item);
    if (found == _offers.end()) {
        constexpr int64_t NOT_SOLD = 3;
        _game.notices.toast(result_text(NOT_SOLD, item_db().name_of(offer.item)));
        co_return std::nullopt;
    }
    co_return *found;
}

Task<> PointShopWindow::buy(Offer offer) {
    OwnedItem item;
    item.id = offer.item;
    std::string_view changed;
    while (true) {
        std::string question = format("%sซื้อ %s ราคา %s?", changed, item_db().name_of(item.id), offer.cost());
        if (!co_await agrees_to_pay(_game, question, format("ยืนยันซื้อ (%s)", offer.cost()), item)) {
            co_return;
        }
        std::optional<Offer> present = co_await newest(offer);
        if (!present) {
            co_return;
        }
        if (*present == offer) {
            break;
        }
        offer = *present;
        changed = "ราคาเปลี่ยนแล้ว — ";
    }
    // A refusal may name nothing.
    auto is_mine = [id = item.id](const Value& m) {
        Id named = Id::from(at(m, "id"));
        return !named || named == Id{0, 0} || named == id;
    };
    if (!co_await ask({{"c", "psBuy"}, {"mid", item.id.main}, {"sid", item.id.sub}}, "psBuyFb", is_mine)) {
        say_no_answer(_game);
    }
}

}  // namespace velkor
