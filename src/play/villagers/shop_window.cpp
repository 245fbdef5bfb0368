/*
 * Runs a merchant's shop: his offers are laid out on a grid per page, the player's own things on a
 * last tab, and buying and selling end in commands to the server. shop_open fills the state, build
 * draws from it, and a tap changes _page, _of or _piece and asks for a redraw, so the drawing code
 * keeps nothing itself. Buying goes from a tap through the question of buy_pop to buy, with _count
 * shared between the question's parts. Selling goes through part_with, a coroutine that waits for
 * the piece to leave the bag.
 */
#include "play/villagers/shop_window.h"

#include "core/ask.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/scroll.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "play/bag/parting.h"
#include "play/bag/wish_list.h"
#include "play/villagers/villager_service.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/bag_grid.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/look_after.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int64_t MOST_TIMES = 1000;
constexpr float GRID_SHARE = 1.15f;

// Nothing else in this file names this constant. Its handler only passes the villager on to
// shop_open, which decides whether a window appears at all.
const VillagerService SHOP{1, [](GameHost& game, Asked asked) { game.part<ShopWindow>().shop_open(asked.villager); }};

OwnedItem as_item(const Offer& offer) { return {.id = offer.item, .n = offer.shown}; }
ItemPrice price_of(const Offer& offer) { return {offer.price(), offer.taxed()}; }

std::string in_bundles(const Offer& offer) { return format("ซื้อ 1 ครั้ง ได้ %s ชิ้น", with_commas(offer.pieces(1))); }

// The ending tells what the price is for: one piece, a bundle, or nothing more for things sold
// singly. A bundle of 50 for 200 therefore reads as 200 for 50 pieces, not as 200 each.
std::string price_text(const Offer& offer) {
    std::string price = "ราคา " + with_commas(offer.price());
    switch (offer.way()) {
        case Offer::PIECES:
            return price + " / ชิ้น";
        case Offer::BUNDLES:
            return price + format(" / %s ชิ้น", with_commas(offer.pieces(1)));
        default:
            return price;
    }
}

// Names a sale by cell and kind together. The double tap and the button in the details both use
// this name, so they count as the same deed, while another kind lying in the same cell gives a new
// one.
std::string deed_of(const BagSpot& spot) {
    std::optional<BagCell> cell = spot.cell();
    return "sell " + (cell ? cell->key() : "") + " " + spot.item().id.key();
}

// Both must hold: a sale price above zero and the item database's leave for this very piece.
// add_piece asks it to choose between button and refusal, and part_with asks again because a
// double tap never passes that button.
bool can_be_sold(const OwnedItem& item) { return item_db().get_def(item.id).sell > 0 && item_db().sale_ok(item); }

}  // namespace

ShopWindow::ShopWindow(GameHost& game) : _game(game), _deliveries(game) {
    game.now.left.connect(_life, [this] { _game.winl.leave(*this); });
    // Also after a change of money or tax.
    game.bag.changed.connect(_life, [this] {
        // The question is a dialog of its own, so redrawing the window doesn't refresh it. It is
        // asked separately, and only while there is one.
        _game.winl.soon(*this);
        if (_question) {
            _question->soon();
        }
    });
}

void ShopWindow::shop_open(Villager merchant) {
    // The pages are fetched before any member is touched, so a merchant without goods leaves the
    // window as it was. They are also read from merchant.kind before merchant is moved from.
    std::vector<SalePage> pages = sale_pages(merchant.kind);
    if (pages.empty()) {
        return _game.notices.say_sys("NPC นี้ไม่มีสินค้าขาย");
    }
    _merchant = std::move(merchant);
    _pages = std::move(pages);
    // The old choices belong to the former merchant's pages and must go with them; otherwise the
    // same row number would pick one of the new merchant's offers.
    _page = 0;
    _of = {};
    _piece = {};
    _game.winl.open(*this);
}

GameWindow::Heading ShopWindow::heading() const { return {_merchant.name("ร้านค้า"), "", _game.bag.money()}; }

const Offer* ShopWindow::chosen_offer() const {
    // The order matters: sells() is asked first because _page is then past the end of _pages. The
    // pointer leads into _pages and is good only until shop_open replaces them, so whatever
    // outlives the call has to copy the offer.
    return !sells() && _of && *_of < _pages[_page].offers.size() ? &_pages[_page].offers[*_of] : nullptr;
}

// ---- how it looks

void ShopWindow::build(Column& body) {
    std::vector<FormTab> tabs;
    tabs.reserve(_pages.size() + 1);
    for (size_t i = 0; i < _pages.size(); ++i) {
        tabs.push_back({std::to_string(i), _pages[i].label});
    }
    // Tab keys are page numbers as text, and the tab for selling takes the next free one. With
    // three pages the goods have 0 to 2 and selling has 3, which is what sells() recognises by
    // _page >= _pages.size().
    tabs.push_back({std::to_string(_pages.size()), "ขายของ"});
    add_tabs(body, tabs, std::to_string(_page), [this](const std::string& key) {
        _page = size_t(whole_number(key));
        // A row number means something only within its own page, so a choice isn't carried over to
        // another tab.
        _of = {};
        _piece = {};
        _game.winl.redraw();
    });
    auto& row = body.add<Row>();
    row.set_share(1);
    sells() ? add_belongings(row) : add_goods(row);
}

void ShopWindow::add_goods(Row& to) {
    std::vector<ItemCell> cells;
    // One cell per offer in the same order, so the index that the grid reports on a tap is also
    // the index into offers. Leaving an offer out here would shift all those after it.
    for (const Offer& offer : _pages[_page].offers) {
        cells.push_back({offer.item, 0, offer.shown});
    }
    auto& grid = to.add<ItemGrid>();
    grid.name = "goods " + std::to_string(_page);
    grid.set_share(GRID_SHARE);
    grid.set_empty_text("ไม่มีไอเทม");
    grid.set_cells(std::move(cells), _of ? int(*_of) : -1);
    grid.tapped.connect([this](int i) {
        _of = size_t(i);
        _game.winl.redraw();
    });
    grid.double_tapped.connect([this](int i) {
        // The choice has to be set before buy_pop, which takes no offer but looks up the chosen
        // one itself.
        _of = size_t(i);
        _game.winl.redraw();
        buy_pop(1);
    });
    add_line(to);
    if (const Offer* offer = chosen_offer()) {
        add_offer(to, *offer);
    } else {
        add_hint(to, "แตะสินค้าเพื่อดูรายละเอียดและซื้อ\nแตะสองครั้งเพื่อซื้อทันที");
    }
}

void ShopWindow::add_belongings(Row& to) {
    // No cell comes back when nothing is chosen or the piece has left the bag, and the pane then
    // shows the hint instead of details.
    std::optional<BagCell> chosen = _piece.cell();
    BagGrid bag = add_bag_grid(to, _game.bag, "belongings", chosen);
    ItemGrid& grid = bag.grid;
    grid.set_share(GRID_SHARE);
    grid.set_empty_text("ไม่มีไอเทม");
    // Each handler keeps its own copy of the spots, since they must match the grid as it was drawn
    // and are needed after this method has returned.
    grid.tapped.connect([this, spots = bag.spots](int i) {
        _piece = spots[size_t(i)];
        _game.winl.redraw();
    });
    grid.double_tapped.connect([this, spots = bag.spots](int i) {
        _piece = spots[size_t(i)];
        _game.winl.redraw();
        deeds.start(deed_of(_piece), [this] { return part_with(_piece); });
    });
    add_line(to);
    if (chosen) {
        add_piece(to, BagSpot(_game.bag, *chosen));
    } else {
        Column& hint = add_hint(to, "แตะไอเทมเพื่อขายให้ NPC\nแตะสองครั้งเพื่อขายทันที");
        hint.add(UiKit::btn(
            "↩ ซื้อคืนของที่ขายไป", [this] { _game.hud_actions.open("REBUY"); }, BoxKind::BTN, Sizes::SMALL, Sizes::BUTTON));
    }
}

// Another item's details begin at their top.
Column& ShopWindow::add_details(Row& to, const std::string& of_what) {
    auto& pane = to.add<Panel>(UiKit::flat("#222222"_color));
    pane.set_share(1);
    auto& area = pane.add<ScrollArea>();
    area.name = "details " + of_what;
    area.set_margins(Margins::all(10));
    return area.add<Column>(6);
}

Column& ShopWindow::add_hint(Row& to, std::string text) {
    constexpr float HEIGHT = 90;
    Column& place = add_details(to, "");
    auto& hint = add_text(place, std::move(text), Sizes::SMALL, "#8fa2c6"_color);
    hint.set_align(TextAlign::CENTRE);
    hint.set_least_size({0, HEIGHT});
    return place;
}

// Nobody has to scroll for the first button.
void ShopWindow::add_offer(Row& to, const Offer& offer) {
    constexpr float GAP = 6;
    auto& column = add_details(to, offer.item.key());
    add_item_head(column, as_item(offer));
    // The reference to the offer is used only while the buttons are being made. What runs on a tap
    // keeps just the count, and buy_pop finds the offer anew. For a price of 35, the button for
    // ten shows 350.
    auto add_button = [this, &offer](Control& where, int64_t count, BoxKind kind) {
        std::string price = with_commas(count * offer.price());
        std::string label = count == 1 ? format("ซื้อ (%s)", price) : format("ซื้อ %d ชิ้น (%s)", count, price);
        auto& button = where.add(
            UiKit::btn(std::move(label), [this, count] { buy_pop(count); }, kind, Sizes::SMALL, Sizes::BUTTON));
        button.name = format("buy %d of %s", count, offer.item.key());
        button.set_wrap(true);
        return &button;
    };
    add_button(column, 1, BoxKind::MAIN);
    // Only things sold by the piece get the buttons for 5 and 10, because buy_pop sets the count
    // to 1 for the other ways of selling.
    if (offer.way() == Offer::PIECES) {
        auto& row = column.add<Row>(GAP);
        for (int64_t count : {5, 10}) {
            add_button(row, count, BoxKind::BTN)->set_share(1);
        }
    }
    if (offer.way() == Offer::BUNDLES) {
        add_text(column, in_bundles(offer), Sizes::NOTE, UiKit::GOLD);
    }
    add_item_tips(column, _game, as_item(offer), price_of(offer));
    add_wish(column, offer);
}

void ShopWindow::add_wish(Column& to, const Offer& offer) {
    bool wished = _game.part<WishList>().has(offer.item);
    // Item and price are copied, as the tap comes long after the offer passed in here was used.
    // The redraw afterwards asks the wish list again and so turns the label round.
    auto toggle = [this, item = offer.item, price = offer.price()] {
        _game.part<WishList>().toggle(item, price, "ร้าน NPC");
        _game.winl.redraw();
    };
    auto& button = to.add(UiKit::btn(wished ? "★ อยู่ในรายการโปรด (แตะเพื่อเอาออก)" : "☆ เพิ่มในรายการโปรด", toggle,
                                     wished ? BoxKind::ON : BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    button.name = "wish " + offer.item.key();
    button.set_wrap(true);
}

void ShopWindow::add_piece(Row& to, const BagSpot& spot) {
    const OwnedItem& item = spot.item();
    auto& column = add_details(to, spot.cell()->key() + " " + item.id.key());
    add_item_head(column, item);
    if (can_be_sold(item)) {
        std::string label = format("ขายให้ NPC (%s)", with_commas(item_db().sell_price(item)));
        column.add(deeds.btn(
            std::move(label), deed_of(spot), [this, spot] { return part_with(spot); }, BoxKind::MAIN, Sizes::SMALL,
            Sizes::BUTTON));
    } else {
        add_text(column, "ไอเทมนี้ขายให้ NPC ไม่ได้", Sizes::SMALL, "#ff9a8a"_color);
    }
    // This line only informs; the price on the button is whatever sell_price gives, and nothing is
    // deducted here.
    if (double tax = item_db().land_comm; tax > 0) {
        add_text(column, format("หักภาษีการค้าพื้นที่ %s%%", short_number(tax)), Sizes::NOTE, UiKit::DIM);
    }
    add_item_tips(column, _game, item);
}

// ---- buying

void ShopWindow::buy_pop(int64_t count) {
    const Offer* chosen = chosen_offer();
    if (!chosen) {
        return;
    }
    // A copy, because the closures below live as long as the question, while the chosen offer lies
    // in _pages and can be replaced by then.
    Offer offer = *chosen;
    // The count is how many times one buys, not how many pieces arrive. Asked for 10, an offer by
    // the piece starts at 10, but a bundle or a single thing stays at 1.
    _count = offer.way() == Offer::PIECES ? std::clamp<int64_t>(count, 1, MOST_TIMES) : 1;
    _question = &_game.winl.dialog({
        .name = "buy",
        .build =
            [this, offer](Column& body) {
                if (offer.way() == Offer::BUNDLES) {
                    add_text(body, in_bundles(offer), Sizes::NOTE, UiKit::GOLD);
                }
                add_item_tips(body, _game, as_item(offer), price_of(offer));
            },
        .head = [offer](Column& head) { add_item_head(head, as_item(offer), price_text(offer)); },
        .foot =
            [this, offer](Column& foot) {
                // Only the count can change while the question is open. Both parts of the foot
                // read _count when they are built, so a step button needs just to set it and call
                // soon().
                if (offer.way() == Offer::PIECES) {
                    add_count(foot, offer);
                }
                add_sum(foot, offer);
            },
        .way_out = "",
        .width = 400,
        .tap_beside_leaves = true,
    });
}

void ShopWindow::add_count(Column& foot, const Offer& offer) {
    constexpr float GAP = 6;
    int64_t price = offer.price();
    // A price of zero would divide by zero, so such an offer is limited by MOST_TIMES and the room
    // alone.
    int64_t affordable = price > 0 ? _game.bag.money() / price : MOST_TIMES;
    // With 950 in money, a price of 100 and room for 40, the most is 9. With no room or too little
    // money it is 0, which set_count raises to 1, so the count never falls below one.
    int64_t most = std::min({MOST_TIMES, room_for(_game.bag, offer.item), affordable});
    auto& row = foot.add<Row>(GAP);
    auto add_step = [&](const char* label, int64_t count) {
        auto set_count = [this, count] {
            _count = std::clamp<int64_t>(count, 1, MOST_TIMES);
            _question->soon();
        };
        auto& button = row.add(UiKit::btn(label, set_count, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
        button.set_least_size({Sizes::BUTTON, Sizes::BUTTON});
    };
    // The new counts are worked out now and fixed in each button; they stay right because every
    // change of _count has the question built again. The plus buttons may go beyond what one can
    // pay or carry: add_sum then disables buying, or buy refuses.
    add_step("−", _count - 1);
    auto& number = row.add(UiKit::label(with_commas(_count), Sizes::TITLE, UiKit::GOLD, true));
    number.set_align(TextAlign::CENTRE);
    number.set_share(1);
    add_step("+", _count + 1);
    add_step("+10", _count + 10);
    add_step("สูงสุด", most);
}

void ShopWindow::add_sum(Column& foot, const Offer& offer) {
    int64_t sum = _count * offer.price(), money = _game.bag.money();
    // Ten at 35 come to 350, so with 300 in the bag the sum turns red and the button is disabled.
    // Room isn't looked at here; buy does that.
    bool enough = sum <= money;
    auto& text = add_text(foot, format("รวม %s · มีเงิน %s", with_commas(sum), with_commas(money)), Sizes::TEXT,
                          enough ? "#7ef0a8"_color : "#ff9a8a"_color);
    text.set_align(TextAlign::CENTRE);
    auto buy_it = [this, offer] {
        _question->close();
        buy(offer, _count);
    };
    auto& row = foot.add<Row>(8);
    auto& leave =
        row.add(UiKit::btn("ปิด", [this] { _question->leave(); }, BoxKind::BTN, Sizes::TEXT, Dialog::BUTTON_HEIGHT));
    leave.set_share(1);
    auto& yes = row.add(UiKit::btn("ซื้อ", buy_it, BoxKind::MAIN, Sizes::TEXT, Dialog::BUTTON_HEIGHT));
    yes.set_share(1);
    yes.set_disabled(!enough);
}

void ShopWindow::buy(const Offer& offer, int64_t count) {
    // Checked again when the order is really given, whatever the question showed when it was
    // drawn.
    if (offer.price() * count > _game.bag.money()) {
        return _game.notices.say_sys("เงินไม่พอ");
    }
    // Room is measured in pieces, not in purchases: one bundle of 50 is refused when only 30 more
    // fit.
    int64_t pieces = offer.pieces(count);
    if (room_for(_game.bag, offer.item) < pieces) {
        return _game.notices.say_sys("ช่องเก็บของไม่พอ");
    }
    // Here, too, pieces are expected while the command carries the number of purchases. For a
    // bundle of 50 that means 50 expected and an n of 1. The offer itself is named to the server
    // by page, x and y.
    _deliveries.expect(offer.item, pieces,
                       format("ซื้อ %s%s", item_db().name_of(offer.item), count > 1 ? format(" x%d", count) : ""));
    net().send({{"c", "buy"},
                {"mid", _merchant.kind.main},
                {"sid", _merchant.kind.sub},
                {"id", _merchant.id()},
                {"page", _page},
                {"x", offer.x},
                {"y", offer.y},
                {"n", count}});
}

// ---- selling

// Until it has gone, or for a moment, the same piece isn't sold again: something else may lie there by then.
Task<> ShopWindow::part_with(BagSpot spot) {
    const OwnedItem& item = spot.item();
    if (!can_be_sold(item)) {
        _game.notices.say_sys("ไอเทมนี้ขายให้ NPC ไม่ได้");
        co_return;
    }
    if (!may_part(_game, spot)) {
        co_return;
    }
    std::string question = format("ขาย %s ให้ NPC ? (%s)", item_title(item), with_commas(item_db().sell_price(item)));
    // The player is asked only about dear things; others go at once. A refusal ends the deed
    // before anything is sent.
    if (is_dear(item) && !co_await sure_to_part(_game, item, question, "ยืนยันขาย")) {
        co_return;
    }
    NeedsLine line;
    Record command{{"c", "sell"}, {"mid", _merchant.kind.main}, {"sid", _merchant.kind.sub}, {"id", _merchant.id()}};
    if (!let_go(_game, spot, std::move(command), {}, Tell::NOTHING)) {
        co_return;
    }
    // Once the piece has been let go it is no longer the chosen one, so the details give way to
    // the hint without waiting for the answer.
    _piece = {};
    _game.winl.soon(*this);
    // Put into words before the wait, since success means that the spot has become empty and there
    // is no item left to describe.
    std::string sold = format("ขาย %s%s ได้ %s", item_title(item), item.n > 1 ? format(" x%d", item.n) : "",
                              with_commas(item_db().sell_price(item)));
    if (co_await comes_true(_game, [spot] { return !spot; })) {
        _game.notices.toast(std::move(sold));
    } else {
        say_no_answer(_game);
    }
}

}  // namespace velkor
