// What windows are written with, so that all look and behave alike. Each adds something to a column and tells what the
// player did with it.
//
//     Column& card = add_card(add_scroll_body(body), "เสียง", "🔊");
//     add_switch(card, "เพลง", on, [this](bool on) { play(on); });
//     add_slider(card, "ความดัง", {0, 100, 5}, volume, as_percent, [this](double value) { set_volume(value); });
//     add_choice(card, "ธีม", {"คลาสสิก", "กรมท่า"}, theme, [this](int index) { use(index); });
#pragma once

#include "engine/ui/containers.h"
#include "engine/ui/value_range.h"

#include <functional>
#include <string>
#include <vector>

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
// The window is built anew with the tab that was chosen.
void add_tabs(Control& to, const std::vector<FormTab>& tabs, std::string_view current,
              std::function<void(const std::string&)> chosen);

}  // namespace velkor
