#include "play/crafting/production_window.h"

#include "core/bag.h"
#include "core/game_texts.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/picture_box.h"
#include "items/item_db.h"
#include "items/item_picture.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const GamePart<ProductionWindow> MADE;
const MenuEntry ENTRY{"PRODUCT", [](GameHost& game) { game.part<ProductionWindow>().open(); }};

constexpr Color MISSING = "#ff7b7b"_color, POSSIBLE = "#7fe08a"_color, IMPOSSIBLE = "#ff8a7a"_color;

enum WindowText : size_t { ONLY_POSSIBLE = 2, MATERIALS = 6, POINTS = 10, NEEDS_LEVEL = 11 };

std::string window_text(WindowText which, std::string_view otherwise) {
    return game_text("PRODUCT_WINDOW_TEXT", which, otherwise);
}

// "1 นาที 15 วินาที"
std::string time_text(double seconds) {
    constexpr double MINUTE = 60, MOST = 1e9;
    double tenths = std::round(std::min(std::max(0.0, seconds), MOST) * 10);
    auto minutes = int64_t(tenths / (10 * MINUTE));
    double left = (tenths - double(minutes) * 10 * MINUTE) / 10;
    std::string text = minutes > 0 ? format("%d นาที ", minutes) : "";
    if (left > 0) {
        text += format("%s วินาที", short_number(left));
    }
    return text.empty() ? "-" : trimmed(text);
}

std::string result_name(const Recipe& recipe) {
    std::string name(item_db().name_of(recipe.res.item));
    return recipe.res.n > 1 ? format("%s ×%d", name, recipe.res.n) : name;
}

}  // namespace

ProductionWindow::ProductionWindow(GameHost& game)
    : _game(game), _production(game.part<Production>()), _batch(game.part<Batch>()) {
    _production.changed.connect(_life, [this] {
        if (!_batch.run()) {
            _game.winl.soon(*this);
        }
    });
    _production.learned_type.connect(_life, [this](int type) { _filter.type = type; });
    _batch.changed.connect(_life, [this] { _game.winl.soon(*this); });
    game.own_character.replaced.connect(_life, [this] {
        _filter = {};
        _sel = 0;
        _n = 1;
    });
}

void ProductionWindow::open() {
    if (!_recipes.load()) {
        return _game.notices.toast("โหลดสูตรผลิตไม่ได้");
    }
    _production.ask();
    _game.winl.open(*this);
}

GameWindow::Heading ProductionWindow::heading() const {
    return {"🔨 ผลิตไอเท็ม", points_note(), _game.bag.money(), UiKit::DIM};
}

// ---- what the player looks at

void ProductionWindow::show_anew() {
    _sel = 0;
    _game.winl.redraw();
}

bool ProductionWindow::may_choose() const {
    if (_batch.run()) {
        _game.notices.toast("กำลังผลิตอยู่ รอให้เสร็จหรือกดยกเลิกก่อน");
    }
    return !_batch.run();
}

void ProductionWindow::choose_type(int type) {
    if (!may_choose()) {
        return;
    }
    if (type != Recipes::Filter::ALL && !_recipes.usable(type)) {
        return _production.ask_to_study(type);
    }
    _filter.type = type;
    _n = 1;
    show_anew();
}

void ProductionWindow::choose(const Recipe& recipe) {
    if (may_choose()) {
        _sel = recipe.key;
        _n = 1;
        _game.winl.redraw();
    }
}

void ProductionWindow::build(Column& body) {
    Means means = Means::of(_game);
    std::vector<const Recipe*> rows = _recipes.rows(_filter, means);
    bool is_listed = std::ranges::find(rows, _sel, &Recipe::key) != rows.end();
    if (const Recipe* made = _batch.run() && !is_listed ? _recipes.find(_sel) : nullptr) {
        rows.insert(rows.begin(), made);  // for the next one there may be too little left
    } else if (!is_listed) {
        _sel = rows.empty() ? 0 : rows.front()->key;
    }
    add_types(body);
    add_line(body);
    auto& halves = body.add<Row>();
    halves.set_share(1);
    auto& left = halves.add<Column>();
    left.name = format("%s %d %s", body.name, _filter.cls, _filter.only_possible);
    left.set_share(0.9f);
    add_filters(left);
    add_recipes(left, rows, means);
    add_line(halves);
    auto& right = halves.add<Column>();
    right.name = format("recipe %d", _sel);
    right.set_share(1);
    if (const Recipe* recipe = _recipes.find(_sel)) {
        add_detail(right, *recipe, means);
    } else {
        add_nothing(right, "เลือกสูตรจากรายการ");
    }
}

void ProductionWindow::add_types(Column& to) {
    constexpr float NOTHING_TO_MAKE = 0.45f;
    std::vector<FormTab> tabs{{std::to_string(Recipes::Filter::ALL), game_text("PRODUCT_TYPE_STRING", 0, "ทุกชนิด")}};
    for (int type = 0; type < Recipes::TYPES; ++type) {
        bool closed = _recipes.points() == 0 || _recipes.unable.contains(type);
        const char* mark = _recipes.usable(type) ? "" : closed ? " 🔒" : " ＋";
        tabs.push_back({std::to_string(type), _recipes.type_name(type) + mark});
    }
    add_tabs(to, tabs, std::to_string(_filter.type),
             [this](const std::string& key) { choose_type(int(whole_number(key))); });
    std::vector<KitButton*> buttons = to.all<KitButton>();
    for (int type = 0; type < Recipes::TYPES; ++type) {
        if (std::ranges::find(_recipes.recipes, type, &Recipe::type) == _recipes.recipes.end()) {
            buttons[size_t(type) + 1]->set_opacity(NOTHING_TO_MAKE);
        }
    }
}

void ProductionWindow::add_filters(Column& to) {
    constexpr float CLASS_WIDTH = 130;
    auto& row = to.add<Padding>(10.f, 2.f, 10.f, 4.f).add<Row>(8);
    std::vector<std::string> classes;
    classes.reserve(Recipes::CLASSES.size());
    for (size_t i = 0; i < Recipes::CLASSES.size(); ++i) {
        classes.push_back(game_text("PRODUCT_LIST_FILTER", i, i == 0 ? "ทุกอาชีพ" : format("อาชีพ %d", i)));
    }
    auto& cls = row.add<DropDown>(std::move(classes), int(_filter.cls));
    cls.name = "class";
    cls.set_font_size(Sizes::SMALL);
    cls.set_least_size({CLASS_WIDTH, Sizes::LOW_BUTTON});
    cls.chosen.connect([this](int index) {
        _filter.cls = size_t(std::max(0, index));
        show_anew();
    });
    bool only = _filter.only_possible;
    auto& possible = row.add(UiKit::btn((only ? "☑ " : "☐ ") + window_text(ONLY_POSSIBLE, "แสดงเฉพาะที่ผลิตได้"),
                                        only ? BoxKind::ON : BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    possible.name = "only possible";
    possible.pressed.connect([this] {
        _filter.only_possible = !_filter.only_possible;
        show_anew();
    });
}

std::string ProductionWindow::points_note() const {
    bool all_open = true;
    for (int type = 0; type < Recipes::TYPES; ++type) {
        all_open = all_open && (_recipes.pub.contains(type) || _recipes.unable.contains(type));
    }
    if (all_open) {
        return "ทุกหมวดผลิตได้ทันที";
    }
    int left = _recipes.points(), all = _recipes.pmax;
    return filled(window_text(POINTS, "แต้มเรียนเหลือ %1% (ใช้แล้ว %2% จาก %3%)"),
                  {std::to_string(left), std::to_string(all - left), std::to_string(all)});
}

// ---- the list

void ProductionWindow::add_recipes(Column& to, const std::vector<const Recipe*>& rows, const Means& means) {
    constexpr float ROW_HEIGHT = 52;
    Column& list = add_scroll_body(to);
    if (rows.empty()) {
        return add_nothing(list, "ไม่มีสูตรที่ตรงกับตัวกรอง");
    }
    add_long_list(list, "recipes", int(rows.size()), ROW_HEIGHT,
                  [this, rows, means](Column& place, int i) { add_recipe(place, *rows[size_t(i)], means); });
}

void ProductionWindow::add_recipe(Column& to, const Recipe& recipe, const Means& means) {
    constexpr Color LOCKED = "#555555"_color;
    constexpr std::array STOCKS{"#7a2f2f"_color, "#d9a43a"_color, "#4cc06a"_color};
    constexpr float BAR = 4;
    bool learned = _recipes.learned(recipe);
    bool locked = !learned || !_recipes.usable(recipe.type);
    bool high_enough = means.level >= recipe.least_level().value_or(0);
    int most = !locked && high_enough ? Recipes::most(recipe, means) : 0;

    auto& line = to.add<Row>(3);
    auto& bar = line.add<ColorBox>(locked ? LOCKED : STOCKS[Recipes::stock(recipe, means)]);
    bar.set_least_size({BAR, 0});
    bar.set_pointer_mode(PointerMode::IGNORE);
    auto& place = line.add<Column>();
    place.set_share(1);
    RowLook look{.title = result_name(recipe) + (most > 0 ? format(" (%d)", most) : ""),
                 .item = {recipe.res.item},
                 .chosen = recipe.key == _sel,
                 .tapped = [this, &recipe] { choose(recipe); }};
    if (!learned) {
        look.title_color = MISSING;
    }
    ListRow row = add_list_row(place, "recipe " + std::to_string(recipe.key), std::move(look));
    if (std::optional<int> level = recipe.least_level()) {
        row.row().add(UiKit::label(format("Lv.%d", *level), Sizes::NOTE, high_enough ? UiKit::DIM : MISSING));
    }
}

// ---- the chosen recipe

void ProductionWindow::add_detail(Column& to, const Recipe& recipe, const Means& means) {
    constexpr float PICTURE = 48;
    Column& all = add_scroll_body(to);
    auto& head = all.add<Row>(8);
    Color color = rank_color(recipe.res.item);
    StyleBox frame = UiKit::flat("#1e1e1e"_color, color, 1, Sizes::ROUND);
    frame.margins = Margins::all(2);
    auto& picture = head.add<Panel>(frame);
    picture.set_fit(Fit::FILL, Fit::CENTRE);
    picture.add<ItemPicture>(ItemCell{recipe.res.item}, PICTURE);
    auto& texts = head.add<Column>();
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    auto& title = texts.add(UiKit::label(result_name(recipe), Sizes::TEXT, color, true));
    title.set_wrap(true);
    add_reason(texts, recipe, means);
    add_facts(all, recipe, means);
    add_materials(all, recipe, means);
    add_count(to, recipe, means);
}

void ProductionWindow::add_reason(Control& to, const Recipe& recipe, const Means& means) const {
    Recipes::Why why = _recipes.why(recipe, means);
    std::string reason;
    if (why.code == Recipes::Why::NO_PRICE) {
        reason = "ผลิตไม่ได้: สูตรนี้ตั้งค่าเงินผลิตเป็น 0";
    } else if (why.code == Recipes::Why::LOW_LEVEL) {
        reason = filled(window_text(NEEDS_LEVEL, "ต้องมีเลเวล %1%"), {std::to_string(recipe.lv)}) + " — เลเวลไม่ถึง";
    } else {
        reason = filled(game_text("PRODUCT_GOODS_MESSAGE", size_t(why.code)), {std::to_string(recipe.rate)});
    }
    add_text(to, std::move(reason), Sizes::NOTE, why.can ? POSSIBLE : IMPOSSIBLE);
}

void ProductionWindow::add_facts(Control& to, const Recipe& recipe, const Means& means) const {
    constexpr int CERTAIN = 100;
    auto& facts = to.add<WrappingRow>(10, 0);
    facts.add(UiKit::label(format("โอกาสสำเร็จ %d%%", std::min(recipe.rate, CERTAIN)), Sizes::NOTE,
                           recipe.certain() ? POSSIBLE : UiKit::GOLD));
    facts.add(UiKit::label("⏱ " + time_text(recipe.delay), Sizes::NOTE, UiKit::DIM));
    if (std::optional<int> level = recipe.least_level()) {
        facts.add(UiKit::label(format("Lv.%d+", *level), Sizes::NOTE, means.level < *level ? MISSING : UiKit::DIM));
    }
    facts.add(UiKit::label(format("ค่าผลิต %s / ครั้ง", with_commas(recipe.price)), Sizes::NOTE,
                           means.money < recipe.price ? MISSING : UiKit::DIM));
}

void ProductionWindow::add_materials(Control& to, const Recipe& recipe, const Means& means) const {
    Column& card = add_card(to, window_text(MATERIALS, "วัตถุดิบที่ต้องการ"), "📦");
    for (const Recipe::Part& material : recipe.mats) {
        int64_t has = means.count_of(material.item);
        bool enough = has >= material.n;
        // What is said about a thing tells where it comes from.
        std::string_view source = enough ? "" : text(tables().record("data/itemdesc.json"), material.item.key());
        add_list_row(card, material.item.key(),
                     {.title = std::string(item_db().name_of(material.item)),
                      .about = format("%d / %d%s%s", has, material.n, source.empty() ? "" : " · ", source),
                      .item = {material.item},
                      .disabled = !enough,
                      .lit = enough});
    }
}

// It stays below what scrolls: to make something takes two taps.
void ProductionWindow::add_count(Column& to, const Recipe& recipe, const Means& means) {
    constexpr float NUMBER = 44, NARROW = 40;
    const std::optional<Batch::Run>& run = _batch.run();
    int possible = Recipes::most(recipe, means), most = std::max(1, possible);
    int64_t n = run ? run->n : std::clamp(_n, 1, most);

    auto& foot = to.add<Padding>(10.f, 4.f, 10.f, 6.f).add<Column>(2);
    auto& row = foot.add<Row>(5);
    auto add_button = [&](const char* text, int64_t count) {
        auto& button = row.add(UiKit::btn(text, BoxKind::BTN, Sizes::SMALL, Sizes::BUTTON));
        button.set_least_size({NARROW, Sizes::BUTTON});
        button.set_disabled(run || possible < 2);
        button.pressed.connect([this, count = std::clamp<int64_t>(count, 1, most)] {
            _n = int(count);
            _game.winl.redraw();
        });
    };
    add_button("−", n - 1);
    auto& number = row.add(UiKit::label(format("× %d", n), Sizes::TEXT, UiKit::INK, true));
    number.set_align(TextAlign::CENTRE);
    number.set_least_size({NUMBER, 0});
    add_button("+", n + 1);
    add_button("สูงสุด", most);

    auto& main =
        row.add(UiKit::btn(run ? "ยกเลิก" : "ผลิต", run ? BoxKind::WARN : BoxKind::MAIN, Sizes::TEXT, Sizes::BUTTON));
    main.set_share(1);
    main.set_disabled(!run && (!_recipes.why(recipe, means).can || possible < 1));
    main.pressed.connect([this, &recipe, n = std::min<int64_t>(n, possible)] { press_main(recipe, n); });
    if (run) {
        return;
    }
    // A price is any number: the sum may be more than fits.
    auto sum = int64_t(std::min(double(recipe.price) * double(n), 9e18));
    std::string pieces = recipe.res.n > 1 ? format(" · ได้ %d ชิ้น", recipe.res.n * n) : "";
    auto& total = foot.add(UiKit::label(
        format("รวม %d ครั้ง: เงิน %s · เวลา %s%s", n, with_commas(sum), time_text(double(n) * recipe.delay), pieces),
        Sizes::LEAST, UiKit::DIM));
    total.set_wrap(true);
}

void ProductionWindow::press_main(const Recipe& recipe, int64_t n) {
    if (_batch.run()) {
        return _batch.cancel();
    }
    _batch.start(recipe, n);
}

}  // namespace velkor
