// What the showroom's windows are made of, so that they look like one family.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"

#include <functional>
#include <string>

namespace showroom {

using engine::operator""_color;

constexpr engine::Color GOLD = "#f0c850"_color;

engine::StyleBox window_box();
// The button that one is expected to press, and the one to think twice about.
const engine::SharedLook<engine::ButtonLook>& main_button();
const engine::SharedLook<engine::ButtonLook>& warning_button();

// A titled card in a window; the column is for its rows.
engine::Column& card(engine::Control& into, std::string title);
engine::Label& heading(engine::Control& into, std::string text, float size = 14);
// A small text that wraps.
engine::Label& note(engine::Control& into, std::string text);

}  // namespace showroom
