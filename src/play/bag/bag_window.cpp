#include "play/bag/bag_window.h"

#include "core/bag_sort.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "service/net.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/kept_cell.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>

namespace velkor {
namespace {

const MenuEntry BAG{"MENU_INVENTORY_BUTTON", [](GameHost& game) {
                        auto& bag = game.part<BagWindow>();
                        game.winl.cur() == &bag ? game.winl.close() : game.winl.open(bag);
                    }};

struct Filter {
    std::string_view key, label;
};
constexpr Filter FILTERS[] = {{"all", "ทั้งหมด"}, {"drug", "ยา/ใช้"}, {"equip", "อุปกรณ์"}, {"etc", "อื่นๆ"}};

// Other places, by their keys.
constexpr Filter PLACES[] = {
    {"MENU_ITEMBANK_BUTTON", "🏦 ธนาคาร"},
    {"BAG_LOCKER", "🗄️ ล็อกเกอร์"},
    {"BAG_WISHES", "★ โปรด"},
    {"BAG_GROW", "＋ ขยาย"},
};

constexpr std::string_view LETTERS[] = {"Q", "W", "E", "A", "S", "D"};

}  // namespace

BagWindow::BagWindow(GameHost& game) : _game(game) {
    game.bag.changed.connect(_life, [this] { _game.winl.soon(*this); });
    game.own_character.changed.connect(_life, [this](OwnCharacter::What what) {
        if (what == OwnCharacter::What::POTIONS || what == OwnCharacter::What::SHEET) {
            _game.winl.soon(*this);
        }
    });
    game.own_character.replaced.connect(_life, [this] { _chosen = {}; });
}

GameWindow::Heading BagWindow::heading() const {
    size_t held = _game.bag.inv.size(), room = size_t(_game.bag.rows() * BagCell::COLUMNS);
    Heading heading{"ช่องเก็บของ", format("%d / %d", held, room), _game.bag.money()};
    if (held >= room) {
        heading.count_color = "#ff8a7a"_color;
    }
    return heading;
}

std::string_view BagWindow::filter_of(Id item) const { return item_db().filter_kind(item, _game.own_character.worn()); }

std::vector<Bag::Lying> BagWindow::listed() const {
    std::vector<Bag::Lying> items = _game.bag.in_order();
    if (_filter != "all") {
        std::erase_if(items, [this](const Bag::Lying& lying) { return filter_of(lying.item.id) != _filter; });
    }
    return items;
}

// ---- how it looks

void BagWindow::build(Column& body) {
    add_top(body);
    add_line(body);
    auto& row = body.add<Row>();
    row.set_share(1);
    add_items(row);
    add_line(row);
    add_details(row);
}

// One row where the width allows it.
void BagWindow::add_top(Column& body) {
    constexpr float GAP = 6, LEAST_WIDTH = 62;
    auto& all = body.add<Padding>(8.f, 6.f, 8.f, 6.f).add<WrappingRow>(2 * GAP, GAP);
    auto add_one = [](Row& row, std::string_view label, std::string_view key, BoxKind kind, std::function<void()> act) {
        auto& button = row.add(UiKit::btn(std::string(label), std::move(act), kind, Sizes::NOTE, Sizes::LOW_BUTTON));
        button.name = key;
        button.set_least_size({LEAST_WIDTH, Sizes::LOW_BUTTON});
    };
    auto& filters = all.add<Row>(GAP);
    for (const Filter& filter : FILTERS) {
        add_one(filters, filter.label, filter.key, filter.key == _filter ? BoxKind::ON : BoxKind::BTN,
                [this, key = filter.key] {
                    _filter = key;
                    _chosen = {};
                    _game.winl.redraw();
                });
    }
    auto& places = all.add<Row>(GAP);
    add_one(places, "⇅ จัดเรียง", "sort", BoxKind::BTN, [this] {
        if (may_sort(_game)) {
            _game.bag_sort.sort();
        }
    });
    for (const Filter& place : PLACES) {
        if (HudActions::can_open(place.key)) {
            add_one(places, place.label, place.key, BoxKind::BTN,
                    [this, key = place.key] { _game.hud_actions.open(key); });
        }
    }
}

void BagWindow::add_items(Row& to) {
    constexpr float SHARE = 1.25f;
    std::vector<Bag::Lying> items = listed();
    std::vector<ItemCell> cells;
    std::vector<BagCell> places;
    int selected = -1;
    std::optional<BagCell> chosen = _chosen.cell(BagSpot::Same::KIND);
    for (const Bag::Lying& lying : items) {
        selected = chosen == lying.cell ? int(cells.size()) : selected;
        cells.push_back(cell_of(lying.item));
        places.push_back(lying.cell);
    }
    auto& grid = to.add<ItemGrid>();
    grid.name = "bag " + _filter;
    grid.set_share(SHARE);
    grid.set_cells(std::move(cells), selected);
    if (_filter == "all") {
        grid.set_room(size_t(_game.bag.rows() * BagCell::COLUMNS));
    }
    grid.tapped.connect([this, places](int i) {
        _chosen = BagSpot(_game.bag, places[size_t(i)]);
        _game.winl.redraw();
    });
    grid.double_tapped.connect([this, places](int i) {
        _chosen = BagSpot(_game.bag, places[size_t(i)]);
        use_item(_game, _chosen);
        _game.winl.soon(*this);
    });
}

void BagWindow::add_details(Row& to) {
    auto& pane = to.add<Panel>(UiKit::flat("#222222"_color));
    pane.set_share(1);
    auto& area = pane.add<ScrollArea>();
    area.set_margins(Margins::all(10));
    auto& column = area.add<Column>(6);
    std::optional<BagCell> cell = _chosen.cell(BagSpot::Same::KIND);
    if (!cell) {
        return add_hint(column);
    }
    // Another item's details begin at their top.
    area.name = "details " + cell->key() + " " + _chosen.item().id.key();
    BagSpot spot(_game.bag, *cell);
    std::string_view kind = std::ranges::find(FILTERS, filter_of(spot.item().id), &Filter::key)->label;
    add_item_head(column, spot.item(), std::string(kind));
    add_actions(column, spot);
}

void BagWindow::add_hint(Column& to) {
    constexpr float HEIGHT = 90;
    auto& hint = add_text(to, "แตะไอเทมเพื่อดูรายละเอียดและใช้งาน\nแตะสองครั้งเพื่อใช้ทันที", Sizes::SMALL, "#8fa2c6"_color);
    hint.set_align(TextAlign::CENTRE);
    hint.set_least_size({0, HEIGHT});
}

void BagWindow::add_lines(Column& to, const OwnedItem& item) {
    const Record& me = _game.own_character.me;
    std::vector<std::string> lines = item_db().lines(item, {uint32_t(integer(me, "cls")), Worn::from(at(me, "puton"))});
    auto& column = to.add<Column>();
    for (size_t i = 1; i < lines.size(); ++i) {
        add_text(column, "• " + lines[i], Sizes::NOTE, "#cfdaf0"_color);
    }
}

// What one most likely wants comes first, before there is anything to read: nobody has to scroll for it.
void BagWindow::add_actions(Column& to, const BagSpot& spot) {
    constexpr int COLUMNS = 2;
    constexpr float GAP = 6;
    std::vector<const ItemAction*> actions = ItemAction::of(_game, spot.item());
    auto add_one = [&](Control& where, const ItemAction& action, BoxKind kind) -> KitButton& {
        std::string label(action.label.empty() ? use_of(_game, spot.item()).label : action.label);
        label += action.names ? action.names(spot.item()) : std::string_view();
        auto deed = [this, &action, spot] {
            action.place == ItemAction::USE ? use_item(_game, spot) : action.deed(_game, spot);
        };
        auto& button = where.add(UiKit::btn(label, deed, kind, Sizes::SMALL, Sizes::BUTTON));
        button.name = label + " " + spot.item().id.key();
        button.set_wrap(true);
        return button;
    };
    // Nobody came to split, drop or destroy: that is for those who look for it.
    bool has_main = actions.front()->place < ItemAction::SPLIT;
    if (has_main) {
        add_one(to, *actions.front(), BoxKind::MAIN);
    }
    add_lines(to, spot.item());
    if (item_db().aq_ok(spot.item().id)) {
        add_potion_slots(to, spot);
    }
    auto& grid = to.add<Grid>(COLUMNS, GAP);
    for (int slot = 0; slot < int(std::size(LETTERS)); ++slot) {
        if (lies_in_slot(slot, spot.item().id)) {
            std::string label = "ล้างปุ่มด่วน " + std::string(LETTERS[slot]);
            auto clear = [this, slot] { clear_potion_slot(slot); };
            grid.add(UiKit::btn(label, clear, BoxKind::BTN, Sizes::SMALL, Sizes::BUTTON)).set_share(1);
        }
    }
    for (size_t i = has_main ? 1 : 0; i < actions.size(); ++i) {
        add_one(grid, *actions[i], actions[i]->kind).set_share(1);
    }
}

// ---- the buttons of the HUD that use an item

bool BagWindow::lies_in_slot(int slot, Id item) const {
    return Id::from(at(at(list(_game.own_character.me, "actionQuick"), size_t(slot)), "item")) == item;
}

void BagWindow::add_potion_slots(Column& to, const BagSpot& spot) {
    constexpr float GAP = 4;
    to.add(UiKit::label("ตั้งเป็นปุ่มด่วน", Sizes::NOTE, UiKit::DIM));
    auto& row = to.add<Row>(GAP);
    for (int slot = 0; slot < int(std::size(LETTERS)); ++slot) {
        BoxKind kind = lies_in_slot(slot, spot.item().id) ? BoxKind::ON : BoxKind::BTN;
        std::string letter(LETTERS[slot]);
        auto act = [slot, spot] {
            if (std::optional<BagCell> cell = spot.cell()) {
                net().send({{"c", "aqSet"}, {"slot", slot}, {"x", cell->x}, {"y", cell->y}});
            }
        };
        auto& button = row.add(UiKit::btn(letter, act, kind, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = "ตั้งเป็นปุ่มด่วน " + letter;
        button.set_share(1);
    }
}

void BagWindow::clear_potion_slot(int slot) {
    net().send({{"c", "aqReset"}, {"slot", slot}});
    List slots = list(_game.own_character.me, "actionQuick");
    if (size_t(slot) < slots.size()) {
        slots[size_t(slot)] = nullptr;
    }
    _game.own_character.write({{"actionQuick", std::move(slots)}});
}

}  // namespace velkor
