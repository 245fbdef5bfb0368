#include "play/character/stats_tab.h"

#include "core/ask.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/ui/text_style.h"
#include "play/character/own_info.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/list_row.h"
#include "windows/paying.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace velkor {
namespace {

constexpr Color GREEN = "#7dff8a"_color;

struct GaugeLook {
    std::string_view name, key;
    Color dark, light;
};
constexpr GaugeLook GAUGES[] = {{"HP", "hp", "#c0392b"_color, "#ff6b5a"_color},
                                {"MP", "mp", "#1f5fd1"_color, "#5aa0ff"_color},
                                {"SP", "sp", "#1f9d55"_color, "#6be08f"_color}};

// Follows the character by itself: whoever reads here may be in a fight.
class Gauge final : public Control {
public:
    Gauge(OwnCharacter& own_character, const GaugeLook& look) : _own_character(own_character), _look(look) {
        set_least_size({0, HEIGHT});
        set_share(1);
        set_fit(Fit::FILL, Fit::CENTRE);
        own_character.changed.connect(life, [this](OwnCharacter::What) { redraw(); });
    }

    std::string_view shown_text() const override {
        _text = written();
        return _text;
    }

protected:
    void draw(Canvas& canvas) override {
        Rect box{0, 0, size().x, size().y};
        canvas.fill(box, "#0b0b0b"_color);
        double part = most() <= 0 ? 0 : std::clamp(double(current()) / double(most()), 0., 1.);
        canvas.gradient({1, 1, (box.w - 2) * float(part), box.h - 2}, _look.dark, _look.light);
        canvas.frame(box, "#3a3a3a"_color);
        if (const FontPtr& font = default_font()) {
            constexpr float BASELINE = 12;
            TextPaint ink{.outline = 1.5f, .outline_color = {0, 0, 0, 0.8f}, .bold = true};
            canvas.text(*font, Sizes::LEAST, written(), {0, BASELINE}, ink, TextAlign::CENTRE, box.w);
        }
    }

private:
    static constexpr float HEIGHT = 16;

    int64_t number(size_t index) const { return as_integer(at(list(_own_character.me, _look.key), index)); }
    int64_t current() const { return number(0); }
    int64_t most() const { return number(1); }
    std::string written() const { return format("%s / %s", with_commas(current()), with_commas(most())); }

    OwnCharacter& _own_character;
    const GaugeLook& _look;
    mutable std::string _text;
};

void add_gauge(Column& to, OwnCharacter& own_character, const GaugeLook& look) {
    constexpr float NAME_WIDTH = 24;
    auto& row = to.add<Row>(6);
    row.add(UiKit::label(std::string(look.name), Sizes::NOTE, UiKit::INK, true)).set_least_size({NAME_WIDTH, 0});
    row.add<Gauge>(own_character, look);
}

void add_cell(Control& to, std::string what, std::string value) {
    StyleBox box = UiKit::flat("#232323"_color, "#333333"_color, 1, Sizes::SHARP);
    box.margins = {8, 2, 8, 2};
    auto& panel = to.add<Panel>(box);
    panel.set_share(1);
    auto& row = panel.add<Row>(8);
    row.add(UiKit::label(std::move(what), Sizes::NOTE, UiKit::DIM));
    auto& number = row.add(UiKit::label(std::move(value), Sizes::SMALL, UiKit::INK, true));
    number.set_share(1);
    number.set_align(TextAlign::RIGHT);
    number.set_wrap(true);
}

}  // namespace

const StatsTab::Shown StatsTab::MC_STATS[5] = {{CharNums::POW, "POW", "พลัง"},
                                               {CharNums::DEX, "DEX", "ความคล่อง"},
                                               {CharNums::SPI, "SPI", "จิต"},
                                               {CharNums::STR, "STR", "ความแข็งแรง"},
                                               {CharNums::STA, "STA", "ความอดทน"}};

StatsTab::StatsTab(GameHost& game, GameWindow& window) : _game(game), _window(window) {
    _deeds.changed.connect(_life, [this] { _game.winl.soon(_window); });
}

// ---- points

int64_t StatsTab::used() const { return std::accumulate(pending().begin(), pending().end(), int64_t()); }

int64_t StatsTab::left() const { return integer(_game.own_character.me, "statPoint") - used(); }

void StatsTab::fit() {
    if (is_on_its_way()) {
        return;
    }
    for (int64_t& points : _picked) {
        points -= std::clamp<int64_t>(-left(), 0, points);
    }
}

void StatsTab::add(CharNums::Stat stat, int64_t points) {
    _picked[stat] = std::max<int64_t>(0, _picked[stat] + std::min(points, std::max<int64_t>(0, left())));
    _game.winl.redraw();
}

Task<> StatsTab::confirm() {
    _confirmed = std::exchange(_picked, {});
    if (!co_await ask({{"c", "statsUp"}, {"add", List(_confirmed.begin(), _confirmed.end())}}, "statsFb")) {
        say_no_answer(_game, "ดูแต้มที่เหลือก่อนเพิ่มอีกครั้ง");
    }
    _confirmed = {};
}

// ---- how it looks

void StatsTab::build(Column& body) {
    auto& row = body.add<Row>(12);
    for (void (StatsTab::*part)(Column&) : {&StatsTab::add_points, &StatsTab::add_numbers}) {
        auto& column = row.add<Column>(Sizes::GAP);
        column.set_share(1);
        (this->*part)(column);
    }
}

void StatsTab::add_points(Column& to) {
    auto& head = to.add<Row>(6);
    auto& texts = head.add<Column>(-4);
    texts.set_share(1);
    texts.add(UiKit::label("แต้มสถานะที่เหลือ", Sizes::LEAST, UiKit::DIM)).set_overflow(Overflow::ELLIPSIS);
    constexpr float LARGE = 18;
    std::string free = std::to_string(left()) + (used() > 0 ? format("  +%d", used()) : "");
    texts.add(UiKit::label(std::move(free), LARGE, UiKit::GOLD, true));
    bool some = used() > 0, waits = is_on_its_way();
    auto clear = [this] {
        forget();
        _game.winl.redraw();
    };
    auto& nothing = head.add(UiKit::btn("ล้าง", clear, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    nothing.set_fit(Fit::FILL, Fit::CENTRE);
    nothing.set_disabled(!some || waits);
    std::string label = waits ? "กำลังเพิ่ม…" : some ? format("ยืนยัน (%d)", used()) : "ยืนยัน";
    Deeds::Deed deed;
    if (some) {
        deed = [this] { return confirm(); };
    }
    BoxKind kind = some ? BoxKind::MAIN : BoxKind::BTN;
    head.add(_deeds.btn(std::move(label), CONFIRM, deed, kind, Sizes::SMALL, Sizes::LOW_BUTTON))
        .set_fit(Fit::FILL, Fit::CENTRE);

    const Record& me = _game.own_character.me;
    CharNums::Stats base = CharNums::stat_base(me), bonus = CharNums::item_stat_bonus(me);
    for (const Shown& shown : MC_STATS) {
        int64_t trained = as_integer(at(list(me, "stats"), size_t(shown.stat)));
        add_stat(to, shown, base[shown.stat] + trained + bonus[shown.stat] + pending()[shown.stat],
                 bonus[shown.stat] != 0);
    }
}

void StatsTab::add_stat(Column& to, const Shown& shown, int64_t total, bool raised) {
    constexpr float NAME_WIDTH = 66, BUTTON_WIDTH = 42;
    int64_t more = pending()[shown.stat];
    StyleBox box = UiKit::flat(more > 0 ? "#333026"_color : "#262626"_color, "#3a3a3a"_color, 1, Sizes::ROUND);
    box.margins = {8, 1, 3, 1};
    auto& row = to.add<Panel>(box).add<Row>(4);
    auto& names = row.add<Column>(-3);
    names.set_least_size({NAME_WIDTH, 0});
    names.set_fit(Fit::FILL, Fit::CENTRE);
    names.add(UiKit::label(std::string(shown.short_name), Sizes::SMALL, UiKit::INK, true));
    names.add(UiKit::label(std::string(shown.name), Sizes::LEAST, UiKit::DIM));
    std::string value = std::to_string(total) + (more > 0 ? format(" +%d", more) : "");
    auto& number = row.add(UiKit::label(std::move(value), Sizes::TITLE, raised ? GREEN : UiKit::GOLD, true));
    number.set_share(1);
    auto add_btn = [&](std::string text, int64_t points, bool disabled) {
        auto act = [this, stat = shown.stat, points] { add(stat, points); };
        auto& button = row.add(UiKit::btn(text, act, BoxKind::BTN, Sizes::TITLE, Sizes::LOW_BUTTON));
        button.name = std::string(shown.short_name) + " " + text;
        button.set_least_size({BUTTON_WIDTH, Sizes::LOW_BUTTON});
        button.set_disabled(disabled);
    };
    add_btn("−", -1, more == 0 || is_on_its_way());
    add_btn("+", 1, left() <= 0 || is_on_its_way());
    add_btn("+5", 5, left() <= 0 || is_on_its_way());
}

void StatsTab::add_numbers(Column& to) {
    const Record& me = _game.own_character.me;
    for (const GaugeLook& look : GAUGES) {
        add_gauge(to, _game.own_character, look);
    }
    std::optional<CharNums::Numbers> known = CharNums::nums(me, _game.own_character.learned);
    CharNums::Numbers n = known.value_or(CharNums::Numbers{.def = 0});
    auto or_dash = [&known](int64_t number) { return known ? std::to_string(number) : "-"; };
    add_cell(to, "โจมตี", format("%s ~ %s", with_commas(n.min), with_commas(n.max)));
    auto& grid = to.add<Grid>(2, Sizes::GAP);
    add_cell(grid, "ป้องกัน", with_commas(n.def));
    add_cell(grid, "ตีถูก", or_dash(n.hit));
    add_cell(grid, "หลบ", or_dash(n.avoid));
    add_cell(grid, "ระยะใกล้", or_dash(n.pa));
    add_cell(grid, "ระยะไกล", or_dash(n.sa));
    add_cell(grid, "เวทย์", or_dash(n.ma));
    add_cell(grid, "แต้มสกิล", std::to_string(integer(me, "skillPoint")));
    const Value& told = _game.part<OwnInfo>().info();
    auto percent = [&told](std::string_view key) {
        return told.is_null() ? "-" : format("%d%%", int64_t(std::round(std::clamp(real(told, key), 0., 1e6) * 100)));
    };
    add_cell(grid, "คริติคอล", percent("crit"));
    add_cell(grid, "ความเร็ว", percent("move"));
    add_cell(grid, "ค่าความดี", with_commas(integer(me, "bright")));
    add_cell(grid, "ชื่อเสียง", with_commas(integer(me, "living")));
    add_cell(to, "ต้านทาน",
             format("ไฟ %d · น้ำแข็ง %d · ไฟฟ้า %d · พิษ %d · ลม %d", n.res[0], n.res[1], n.res[2], n.res[3], n.res[4]));
    for (const CharNums::SetLine& line : CharNums::set_lines(me)) {
        if (!line.reached) {
            add_text(to, line.text, Sizes::SMALL, UiKit::GOLD).set_bold(true);
        } else {
            add_text(to, (*line.reached ? "✔ " : "   ") + line.text, Sizes::NOTE, *line.reached ? GREEN : UiKit::DIM);
        }
    }
    std::vector<std::string> names;
    names.reserve(n.fx.size());
    for (const std::string& skill : n.fx) {
        names.emplace_back(text(at(_game.tables.skill_tab(), skill), "n", skill));
    }
    if (!names.empty()) {
        add_text(to, "สกิลติดตัวที่มีผล: " + join(names, ", "), Sizes::LEAST, UiKit::DIM);
    }
}

}  // namespace velkor
