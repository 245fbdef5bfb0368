// What windows are written with, so that all look and behave alike. Each adds something to a column and tells what the
// player did with it.
//
//     Column& card = add_card(add_scroll_body(body), "เสียง", "🔊");
//     add_switch(card, "เพลง", on, [this](bool on) { play(on); });
//     add_slider(card, "ความดัง", {0, 100, 5}, volume, as_percent, [this](double value) { set_volume(value); });
//     add_choice(card, "ธีม", {"คลาสสิก", "กรมท่า"}, theme, [this](int index) { use(index); });
//     add_field(card, "ชื่อร้าน", "shop title", _title, 40, [this](auto& text) { _title = text; });
//     add_buttons(body, {{"เปิดร้าน", BoxKind::MAIN, _goods.empty(), [this] { open(); }}});
//
// Lists are in list_row.h, items in item_controls.h.
#pragma once

#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/value_range.h"
#include "style/vk_theme.h"

#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class TextField;
}

namespace velkor {

using namespace engine;

// All of the window's body that is left, for as much as there is.
Column& add_scroll_body(Column& body);
// A titled group; without a title it is just the box.
Column& add_card(Control& to, std::string title = {}, const std::string& icon = {});
// A thin line between two rows, or in a row between two columns.
void add_line(Control& to);

void add_switch(Control& to, std::string text, bool on, std::function<void(bool)> changed, std::string about = {});
void add_slider(Control& to, std::string text, const ValueRange& range, double value,
                std::function<std::string(double)> written, std::function<void(double)> changed);
// One of several. An index beyond them means that none is chosen yet.
void add_choice(Control& to, std::string text, const std::vector<std::string>& options, int chosen,
                std::function<void(int)> changed);

struct FormTab {
    std::string key, label;
};
// The window is built anew with the tab that was chosen. What scrolls below keeps a place of its own for each tab. Tabs
// that don't fit side by side scroll.
void add_tabs(Control& to, const std::vector<FormTab>& tabs, std::string_view current,
              std::function<void(const std::string&)> chosen);

// Label and field in one row. A field has the name that is given to it, and keeps by it what was typed.
TextField& add_field(Control& to, std::string text, const std::string& name, const std::string& value,
                     uint32_t most_letters, std::function<void(const std::string&)> changed);

// A field without a label, for a row with its button: what belongs into it stands there until something is written.
TextField& add_input(Control& to, std::string hint, std::string name, std::string_view value, uint32_t most_letters,
                     std::function<void(const std::string&)> changed);

// A row of equal buttons. At the end of a window it stays below what scrolls.
struct FormButton {
    std::string label;
    BoxKind kind = BoxKind::BTN;
    bool disabled = false;
    std::function<void()> pressed = {};
    std::string name = {};  // when its label changes
};
void add_buttons(Control& to, const std::vector<FormButton>& buttons);

// "ค่าสถานะ          120": what it is on the left, how much on the right.
Label& add_fact(Control& to, std::string what, std::string how_much, std::optional<Color> color = {});
// A bar with a text on it.
void add_progress(Control& to, std::string text, double value, double most);
// A framed box for what matters most.
void add_hero(Control& to, std::string title, std::string about = {}, Color color = "#3a2c12"_color);

// Columns of a width of their own; 0 shares what is left. One row may be the player's own.
struct TableColumn {
    std::string title;
    float width = 0;
    TextAlign align = TextAlign::LEFT;
};
struct TableCell {
    template <std::convertible_to<std::string_view> Text>
    TableCell(const Text& t, std::optional<Color> c = {}) : text(std::string_view(t)), color(c) {}  // NOLINT: any text

    std::string text;
    std::optional<Color> color;  // in place of the row's
};
using TableRow = std::vector<TableCell>;
void add_table(Control& to, const std::vector<TableColumn>& columns, const std::vector<TableRow>& rows,
               int own_row = -1);

}  // namespace velkor
