#include "play/market/market_window.h"

#include "core/bag.h"
#include "core/notices.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "items/coins.h"
#include "items/item_db.h"
#include "style/sizes.h"
#include "windows/choose_item.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "windows/win_layer.h"

#include <memory>

namespace velkor {
namespace {

const WindowEntry<MarketWindow> ENTRY{"PMSEARCH"};

struct Kind {
    std::string_view label;
    int type;
};
constexpr Kind KINDS[] = {{"ทั้งหมด", 0},   {"อาวุธ", 1},  {"ชุดเกราะ", 2}, {"สกิล", 3},  {"บัตรเรียก", 4}, {"หินตีบวก", 5},
                          {"สัตว์เลี้ยง", 6}, {"พาหนะ", 7}, {"ใช้งาน", 8},   {"แฟชั่น", 9}, {"กล่อง", 11},   {"การ์ด", 13}};

}  // namespace

MarketWindow::MarketWindow(GameHost& game) : _game(game), _market(game.part<MarketSearch>()) {
    _market.changed.connect(_life, [this] { _game.winl.soon(*this); });
    _market.opened.connect(_life, [this] {
        if (_game.winl.cur() == this) {
            _game.winl.soon(*this);
        } else {
            _game.winl.open_when_free(*this);
        }
    });
}

GameWindow::Heading MarketWindow::heading() const {
    Heading heading{"🔎 ค้นหาร้านค้า"};
    if (_market.unlocked()) {
        heading.money = _game.bag.money();
    }
    if (_market.total() > 0) {
        heading.count = format("พบ %d รายการ · หน้า %d/%d", _market.total(), _market.query.page, _market.pages());
    }
    return heading;
}

void MarketWindow::build(Column& body) {
    if (!_market.unlocked()) {
        return build_locked(add_scroll_body(body));
    }
    add_field(body);
    std::vector<FormTab> kinds;
    for (const Kind& kind : KINDS) {
        kinds.push_back({std::to_string(kind.type), std::string(kind.label)});
    }
    add_tabs(body, kinds, std::to_string(_market.query.type), [this](const std::string& key) {
        _market.query.type = int(whole_number(key));
        _market.search();
    });
    // Another page begins at its top.
    body.name += format(" %d", _market.query.page);
    Column& all = add_scroll_body(body);
    add_filters(all);
    add_offers(all);
    add_pages(all);
}

void MarketWindow::build_locked(Column& to) {
    constexpr size_t MOST_CARDS = 3;
    add_hero(to, "ต้องใช้บัตรหาของในร้านค้า",
             "ใช้บัตร 1 ใบเพื่อเปิดระบบค้นหาร้านค้าของผู้เล่นทั้งเซิร์ฟเวอร์ (ใช้ได้จนกว่าจะออกจากเกม) · ใช้ได้ในเมืองและแผนที่ที่มีตลาด");
    std::vector<BagSpot> cards = spots_of(_game.bag, Item::MARKET_CARD);
    if (cards.empty()) {
        return add_nothing(to, "ไม่มีบัตรในกระเป๋า · ซื้อได้จาก Point Shop / ร้านค้า");
    }
    cards.resize(std::min(cards.size(), MOST_CARDS));
    for (const BagSpot& card : cards) {
        auto use = [this, card] { _market.use_card(card); };
        to.add(item_btn(cell_of(card.item()), "ใช้ " + item_title(card.item()), "", true, use)).set_share(0);
    }
}

void MarketWindow::add_field(Column& to) {
    constexpr uint32_t MOST_LETTERS = 40;
    auto& row = to.add<Padding>(10.f, 8.f, 10.f, 0.f).add<Row>(6);
    auto& field = add_input(row, "ชื่อไอเทม เช่น หินตีบวก", "market name", _market.query.name, MOST_LETTERS,
                            [this](const std::string& written) { _market.query.name = written; });
    field.set_share(1);
    auto search = [this] {
        Ui::main().uncover();
        _market.search();
    };
    field.submitted.connect(search);
    row.add(UiKit::btn("ค้นหา", search, BoxKind::MAIN, Sizes::SMALL, Sizes::LOW_BUTTON));
}

void MarketWindow::add_filters(Column& to) {
    struct Choice {
        std::string_view label, key;
        int sort, dir;
    };
    constexpr Choice ORDERS[] = {{"ชื่อ", "by name", 0, 0}, {"ราคาต่ำ", "cheapest", 1, 0}, {"ราคาสูง", "dearest", 1, 1}};
    constexpr std::string_view CURRENCIES[] = {"ทั้งหมด", "ทอง", "Point"};
    MarketSearch::Query& query = _market.query;
    auto& row = to.add<WrappingRow>(6);
    auto add_title = [&row](std::string text) {
        row.add(UiKit::label(std::move(text), Sizes::SMALL, UiKit::DIM)).set_least_size({0, Sizes::LOW_BUTTON});
    };
    auto add_one = [&row](std::string_view label, std::string key, bool on, std::function<void()> pressed) {
        auto& button = row.add(UiKit::btn(std::string(label), std::move(pressed), on ? BoxKind::ON : BoxKind::BTN,
                                          Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = std::move(key);
        button.set_least_size({Sizes::BUTTON, Sizes::LOW_BUTTON});
    };
    add_title("เรียง");
    for (const Choice& order : ORDERS) {
        bool on = query.sort == order.sort && query.dir == order.dir;
        add_one(order.label, std::string(order.key), on, [this, order] {
            _market.query.sort = order.sort;
            _market.query.dir = order.dir;
            _market.search();
        });
    }
    add_title("  จ่ายด้วย");
    for (int money = 0; money < int(std::size(CURRENCIES)); ++money) {
        add_one(CURRENCIES[money], format("money %d", money), query.money == money, [this, money] {
            _market.query.money = money;
            _market.search();
        });
    }
}

void MarketWindow::add_offers(Column& to) {
    if (!_market.can_buy_here()) {
        add_text(to, "แผนที่นี้ซื้อไม่ได้ (ค้นหาได้อย่างเดียว) · ไปเมืองหรือตลาดเพื่อซื้อ", Sizes::NOTE, "#ffb066"_color);
    }
    if (_market.busy()) {
        return add_nothing(to, "กำลังค้นหา…");
    }
    if (_market.offers().empty()) {
        return add_nothing(to, _market.message().empty() ? "พิมพ์ชื่อไอเทมแล้วกดค้นหา" : _market.message());
    }
    auto& grid = to.add<Grid>(2, 6);
    for (const MarketSearch::Offer& offer : _market.offers()) {
        std::string about = format("%s %s · %s · %s", with_commas(offer.price), offer.unit(), offer.seller,
                                   _game.tables.map_name(offer.map));
        auto& button = grid.add(item_btn(cell_of(offer.item), item_title(offer.item), std::move(about), false,
                                         [this, offer] { ask_how_many(offer); }));
        button.name = "offer " + value_text(offer.guid);
    }
    if (_market.offers().size() == 1) {
        grid.add<Space>();
    }
}

void MarketWindow::add_pages(Column& to) {
    int64_t page = _market.query.page, pages = _market.pages();
    if (pages <= 1) {
        return;
    }
    auto& row = to.add<Row>(10);
    row.set_fit(Fit::CENTRE, Fit::FILL);
    auto add_step = [&](const char* arrow, int64_t target) {
        auto turn = [this, target] { _market.search(target); };
        auto& button = row.add(UiKit::btn(arrow, turn, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
        button.set_least_size({80, Sizes::BUTTON});
        button.set_disabled(target < 1 || target > pages);
    };
    add_step("◀", page - 1);
    row.add(UiKit::label(format("  %d / %d  ", page, pages), Sizes::TEXT, UiKit::GOLD, true))
        .set_fit(Fit::CENTRE, Fit::CENTRE);
    add_step("▶", page + 1);
}

// ---- buying

void MarketWindow::ask_how_many(const MarketSearch::Offer& offer) {
    if (!_market.can_buy_here()) {
        return _game.notices.toast("ซื้อได้เฉพาะในเมือง/แผนที่ที่มีตลาด");
    }
    struct Purchase {
        MarketSearch::Offer offer;
        int64_t n = 1;
        Ref<Dialog> dialog;
    };
    auto purchase = std::make_shared<Purchase>(offer);
    auto build = [purchase](Column& body) {
        const MarketSearch::Offer& wanted = purchase->offer;
        add_item_head(body, wanted.item,
                      format("ผู้ขาย %s · ราคาต่อชิ้น %s %s", wanted.seller, with_commas(wanted.price), wanted.unit()));
        if (wanted.item.n > 1) {
            add_quantity(body, purchase->n, wanted.item.n, [purchase](int64_t n) {
                purchase->n = n;
                purchase->dialog->soon();
            });
        }
    };
    auto add_sum = [this, purchase](Column& foot) {
        const MarketSearch::Offer& wanted = purchase->offer;
        std::string sum = format("รวม %s %s", with_commas(wanted.price * purchase->n), wanted.unit());
        foot.add(UiKit::label(std::move(sum), Sizes::TEXT, COINS, true));
        if (!wanted.costs_points()) {
            foot.add(UiKit::label(format("เงินติดตัว %s ทอง", with_commas(_game.bag.money())), Sizes::NOTE, UiKit::DIM));
        }
    };
    purchase->dialog = &_game.winl.dialog(
        {.name = "market purchase",
         .title = "🛒 ซื้อจากร้านค้า",
         .build = build,
         .foot = add_sum,
         .buttons = {{"ซื้อเลย", [this, purchase] { _market.buy(purchase->offer, purchase->n); }, BoxKind::MAIN}}});
}

}  // namespace velkor
