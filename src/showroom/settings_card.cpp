/*
 * Builds a settings window whose controls write straight into a Settings object.
 * build_settings_card attaches that object to the column of rows, and build_rows fills the column;
 * the row functions get references to single fields, and their callbacks keep them. So the
 * settings have to outlive the rows.
 */
#include "showroom/settings_card.h"

#include "engine/base/text.h"
#include "engine/ui/number_box.h"
#include "engine/ui/slider.h"
#include "engine/ui/switch.h"
#include "showroom/style.h"

#include <functional>

namespace showroom {

using namespace engine;

namespace {

struct Settings {
    int quality = 1;
    double effects = 80, music = 0;
    bool names = true, weather = false;
    double rate = 1.5;
};

// ---- rows, each from a value to its controls

void switch_row(Column& rows, const char* text, const char* more, bool& value) {
    auto& row = rows.add<Row>(10);
    auto& texts = row.add<Column>(-2);
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    texts.add<Label>(text, 13.f);
    if (*more) {
        note(texts, more);
    }
    // Writes through to the field itself; no other row depends on it, so nothing is rebuilt.
    row.add<Switch>(value).changed.connect([&value](bool on) { value = on; });
}

void slider_row(Column& rows, const char* text, double& value) {
    // Zero is shown as a word, other values as whole percent, 85 as 85%.
    auto shown = [](double percent) { return percent > 0 ? format("%.0f%%", percent) : "ปิด"; };
    auto& row = rows.add<Row>(10);
    row.add<Label>(text, 13.f).set_least_size({64, 0});
    auto& slider = row.add<Slider>(ValueRange{0, 100, 5}, value);
    slider.set_share(1);
    auto& number = row.add<Label>(shown(value), 13.f);
    number.set_least_size({40, 0});
    number.set_align(TextAlign::RIGHT);
    number.set_color(GOLD);
    // shown is copied because it ends with this function; value and number refer to objects that
    // stay.
    slider.changed.connect([&, shown](double percent) {
        value = percent;
        number.set_text(shown(percent));
    });
}

void choice_row(Column& rows, std::initializer_list<const char*> options, int chosen,
                const std::function<void(int)>& choose) {
    auto& row = rows.add<WrappingRow>(6);
    int index = 0;
    for (const char* option : options) {
        auto& button = row.add<Button>(option, 12.f);
        if (index == chosen) {
            button.set_look(main_button());
        }
        // choose is copied, as the caller's function object is gone by the time of a press.
        button.pressed.connect([choose, index] { choose(index); });
        ++index;
    }
}

// Whatever changes more than its own row builds all rows anew.
void build_rows(Column& rows, Settings& settings) {
    // The settings survive this because they hang on the column and not on a row. Choosing tier 2
    // stores it, comes back here and marks the third button.
    rows.free_children();
    choice_row(rows, {"ประหยัด", "ปกติ", "สวย", "สวยสุด"}, settings.quality, [&](int tier) {
        settings.quality = tier;
        build_rows(rows, settings);
    });
    slider_row(rows, "เอฟเฟกต์", settings.effects);
    slider_row(rows, "เพลง", settings.music);
    switch_row(rows, "ชื่อเหนือหัวผู้เล่นอื่น", "", settings.names);
    switch_row(rows, "สภาพอากาศ", "ฝน หิมะ และใบไม้ร่วง ปิดเพื่อให้ลื่นขึ้น", settings.weather);
    auto& row = rows.add<Row>(10);
    row.add<Label>("อัตรา ×", 13.f).set_share(1);
    auto& rate = row.add<NumberBox>(ValueRange{1, 10, 0.1}, settings.rate);
    rate.changed.connect([&](double value) { settings.rate = value; });
}

}  // namespace

void build_settings_card(Control& into) {
    Column& rows = card(into, "ตั้งค่า").add<Column>(8);
    build_rows(rows, rows.attached<Settings>());
}

}  // namespace showroom
