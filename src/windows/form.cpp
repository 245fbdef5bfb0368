#include "windows/form.h"

#include "engine/ui/picture_box.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll.h"
#include "engine/ui/slider.h"
#include "engine/ui/switch.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/list_row.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float ROW_HEIGHT = 36, FOR_A_THUMB = 40;

// Opens where the chosen tab is seen, and then stays where the player moved it.
class TabStrip final : public ScrollArea {
public:
    TabStrip() : ScrollArea(ACROSS) {}

    void show_first(Control& tab) {
        resized.connect(tab.life, [this, &tab] {
            Ui::main().lay_out();  // then it is known whether there was one before
            if (!_inherited) {
                reveal(tab);
            }
        });
    }

protected:
    void take_over(Control& old) override {
        ScrollArea::take_over(old);
        _inherited = true;
    }

private:
    bool _inherited = false;
};

Row& add_setting(Control& to) {
    auto& row = to.add<Row>(10);
    row.set_least_size({0, ROW_HEIGHT});
    return row;
}

// A number that is cut off is another one: its column grows with the longest.
float width_of(const TableColumn& column, size_t index, const std::vector<TableRow>& rows) {
    float width = column.width;
    if (column.align == TextAlign::RIGHT && width > 0) {
        for (const TableRow& cells : rows) {
            std::string text = index < cells.size() ? cells[index].text : "";
            width = std::max(width, UiKit::label(std::move(text), Sizes::NOTE, {}, true)->least_width());
        }
    }
    return width;
}

}  // namespace

Column& add_scroll_body(Column& body) {
    auto& area = body.add<ScrollArea>();
    // Each window comes back to where it was, and to no other's place.
    area.name = body.name + " body";
    area.set_share(1);
    area.set_margins({10, 8, 10, 10});
    return area.add<Column>(8);
}

Column& add_card(Control& to, std::string title, const std::string& icon) {
    constexpr Margins MARGINS{12, 10, 12, 10};
    StyleBox box = UiKit::flat("#262626"_color, "#3a3a3a"_color, 1, 6);
    box.margins = MARGINS;
    auto& column = to.add<Panel>(box).add<Column>(6);
    if (!title.empty()) {
        std::string heading = icon.empty() ? std::move(title) : icon + "  " + title;
        column.add(UiKit::label(std::move(heading), 13, UiKit::GOLD, true));
    }
    return column;
}

void add_line(Control& to) {
    auto& line = to.add<ColorBox>(UiKit::LINE);
    line.set_least_size({1, 1});
    line.set_pointer_mode(PointerMode::IGNORE);
}

void add_switch(Control& to, std::string text, bool on, std::function<void(bool)> changed, std::string about) {
    auto& row = add_setting(to);
    // A thumb may also press what stands beside the lever.
    auto& plate = row.add<Button>();
    plate.set_look(ButtonLook(StyleBox()));
    plate.set_share(1);
    auto& texts = plate.add<Column>(-2);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    texts.add(UiKit::label(std::move(text), 13)).set_wrap(true);
    if (!about.empty()) {
        texts.add(UiKit::label(std::move(about), Sizes::LEAST, UiKit::DIM)).set_wrap(true);
    }
    auto& lever = row.add<Switch>(on);
    lever.set_fit(Fit::CENTRE, Fit::CENTRE);
    lever.changed.connect(std::move(changed));
    plate.pressed.connect([&lever] { lever.press(); });
}

void add_slider(Control& to, std::string text, const ValueRange& range, double value,
                std::function<std::string(double)> written, std::function<void(double)> changed) {
    constexpr float TEXT_WIDTH = 130, VALUE_WIDTH = 70;
    auto& row = add_setting(to);
    row.add(UiKit::label(std::move(text), 13)).set_least_size({TEXT_WIDTH, 0});
    auto& slider = row.add<Slider>(range, value);
    slider.set_share(1);
    slider.set_fit(Fit::FILL, Fit::CENTRE);
    // It may come out of a damaged file.
    double shown = std::clamp(value, range.least, range.most);
    auto& number = row.add(UiKit::label(written(shown), 13, UiKit::GOLD, true));
    number.set_least_size({VALUE_WIDTH, 0});
    number.set_align(TextAlign::RIGHT);
    slider.changed.connect([&number, written = std::move(written), changed = std::move(changed)](double now) {
        number.set_text(written(now));
        changed(now);
    });
}

void add_choice(Control& to, std::string text, const std::vector<std::string>& options, int chosen,
                std::function<void(int)> changed) {
    constexpr float LEAST_WIDTH = 70;
    auto& column = to.add<Column>(4);
    if (!text.empty()) {
        column.add(UiKit::label(std::move(text), 13));
    }
    auto& row = column.add<WrappingRow>(6);
    for (int i = 0; i < int(options.size()); ++i) {
        auto& button =
            row.add(UiKit::btn(options[size_t(i)], i == chosen ? BoxKind::ON : BoxKind::BTN, 12, FOR_A_THUMB));
        button.set_least_size({LEAST_WIDTH, FOR_A_THUMB});
        button.pressed.connect([&row, &button, i, changed] {
            for (KitButton* other : row.all<KitButton>()) {
                other->set_on(other == &button);
            }
            changed(i);
        });
    }
}

void add_tabs(Control& to, const std::vector<FormTab>& tabs, std::string_view current,
              std::function<void(const std::string&)> chosen) {
    constexpr float LEAST_WIDTH = 64, FOR_THE_MARK = 5;
    // The margins lie inside, where there is room for the light around the chosen one.
    auto& strip = to.add<Padding>(0.f, 0.f, 0.f, 1.f).add<TabStrip>();
    strip.name = to.name + " tabs";
    strip.set_margins({10, 6, 10, FOR_THE_MARK});
    auto& row = strip.add<Row>(6);
    for (const FormTab& tab : tabs) {
        auto& button = row.add(UiKit::btn(tab.label, tab.key == current ? BoxKind::ON : BoxKind::BTN, 13, FOR_A_THUMB));
        button.set_least_size({LEAST_WIDTH, FOR_A_THUMB});
        button.set_share(1);
        button.pressed.connect([key = tab.key, chosen] { chosen(key); });
        if (tab.key == current) {
            strip.show_first(button);
        }
    }
    to.name += " " + std::string(current);
}

TextField& add_field(Control& to, std::string text, const std::string& name, const std::string& value,
                     uint32_t most_letters, std::function<void(const std::string&)> changed) {
    constexpr float TEXT_WIDTH = 110;
    auto& row = add_setting(to);
    row.add(UiKit::label(std::move(text), Sizes::SMALL)).set_least_size({TEXT_WIDTH, 0});
    auto& field = add_input(row, "", name, value, most_letters, std::move(changed));
    field.set_least_size({0, FOR_A_THUMB});
    field.set_share(1);
    return field;
}

TextField& add_input(Control& to, std::string hint, std::string name, std::string_view value, uint32_t most_letters,
                     std::function<void(const std::string&)> changed) {
    auto& field = to.add<TextField>(std::move(hint));
    field.name = std::move(name);
    field.set_max_length(most_letters);
    field.set_text(std::string(value));
    field.set_font_size(Sizes::TEXT);
    field.set_least_size({0, Sizes::LOW_BUTTON});
    field.changed.connect(std::move(changed));
    return field;
}

void add_buttons(Control& to, const std::vector<FormButton>& buttons) {
    // Cards and lists keep them off the edge already.
    bool has_margins = dynamic_cast<Panel*>(to.parent()) || dynamic_cast<ScrollArea*>(to.parent());
    auto& row = has_margins ? to.add<Row>(8) : to.add<Padding>(10.f, 6.f, 10.f, 8.f).add<Row>(8);
    for (const FormButton& button : buttons) {
        auto& made = row.add(UiKit::btn(button.label, button.pressed, button.kind, Sizes::TEXT, Sizes::BUTTON));
        made.name = button.name;
        made.set_share(1);
        made.set_disabled(button.disabled);
    }
}

Label& add_fact(Control& to, std::string what, std::string how_much, std::optional<Color> color) {
    auto& row = to.add<Row>(8);
    auto& text = row.add(UiKit::label(std::move(what), Sizes::SMALL, UiKit::DIM));
    text.set_share(1);
    text.set_wrap(true);
    auto& value = row.add(UiKit::label(std::move(how_much), Sizes::SMALL, color.value_or(UiKit::INK), true));
    value.set_align(TextAlign::RIGHT);
    return value;
}

void add_progress(Control& to, std::string text, double value, double most) {
    constexpr float HEIGHT = 18, WITHOUT_TEXT = 8;
    auto& bar = to.add<ProgressBar>(most);
    bar.set_value(value);
    bar.set_least_size({0, text.empty() ? WITHOUT_TEXT : HEIGHT});
    bar.set_boxes(UiKit::flat("#1a1a1a"_color, "#3a3a3a"_color, 1, Sizes::SHARP),
                  {.fill = UiKit::GOLD2, .radius = Sizes::SHARP});
    auto& label = bar.add(UiKit::label(std::move(text), Sizes::LEAST, {1, 1, 1}, true));
    label.set_anchors(Anchors::fill());
    label.set_align(TextAlign::CENTRE);
}

void add_hero(Control& to, std::string title, std::string about, Color color) {
    StyleBox box = UiKit::flat(color, "#8a6a2a"_color, 1, Sizes::ROUND);
    box.margins = {10, 6, 10, 6};
    auto& column = to.add<Panel>(box).add<Column>();
    add_text(column, std::move(title), Sizes::SMALL, UiKit::GOLD);
    if (!about.empty()) {
        add_text(column, std::move(about), Sizes::LEAST);
    }
}

void add_table(Control& to, const std::vector<TableColumn>& columns, const std::vector<TableRow>& rows, int own_row) {
    constexpr float GAP = 2;
    auto& table = to.add<Column>(GAP);
    std::vector<float> widths(columns.size());
    for (size_t i = 0; i < columns.size(); ++i) {
        widths[i] = width_of(columns[i], i, rows);
    }
    auto add_row = [&](const TableRow& cells, Color color, bool bold, Color fill) {
        StyleBox box = UiKit::flat(fill);
        box.margins = {8, 3, 8, 3};
        auto& row = table.add<Panel>(box).add<Row>(8);
        for (size_t i = 0; i < columns.size(); ++i) {
            TableCell cell = i < cells.size() ? cells[i] : TableCell("");
            auto& label = row.add(UiKit::label(std::move(cell.text), Sizes::NOTE, cell.color.value_or(color), bold));
            label.set_least_size({widths[i], 0});
            label.set_share(widths[i] > 0 ? 0 : 1);
            label.set_align(columns[i].align);
            label.set_overflow(Overflow::ELLIPSIS);
        }
    };
    TableRow titles;
    for (const TableColumn& column : columns) {
        titles.emplace_back(column.title);
    }
    add_row(titles, UiKit::GOLD, true, {0, 0, 0, 0});
    for (size_t i = 0; i < rows.size(); ++i) {
        bool own = int(i) == own_row;
        add_row(rows[i], own ? UiKit::GOLD : UiKit::INK, own,
                own     ? "#3a3018"_color
                : i % 2 ? "#202020"_color
                        : "#262626"_color);
    }
}

}  // namespace velkor
