#include "engine/ui/drop_down.h"

#include "engine/ui/drop_down_list.h"
#include "engine/ui/ui.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float ARROW = 10, ARROW_GAP = 10;
constexpr float WIDEST = 260;

ButtonLook row_look(Color ink, Color fill) {
    StyleBox box{.margins = {12, 4, 12, 4}};
    box.fill = fill;
    box.radius = 6;
    ButtonLook look(box, ink);
    look.hover.box.fill = neutral::INK.faded(0.08f);
    look.pressed.box.fill = neutral::INK.faded(0.16f);
    return look;
}

}  // namespace

DropDownLook::DropDownLook()
    : row(row_look(neutral::INK, {0, 0, 0, 0})), selected_row(row_look(neutral::ACCENT, neutral::ACCENT.faded(0.16f))) {
    box.fill = neutral::CARD;
    box.set_border(neutral::EDGE, 1);
    box.radius = 10;
    box.shadow = {0, 0, 0, 0.5f};
    box.shadow_size = 16;
    box.shadow_offset = {0, 4};
    box.margins = Margins::all(5);
}

DropDown::DropDown(std::vector<std::string> entries, int selected) {
    set_align(TextAlign::LEFT);
    set_overflow(Overflow::ELLIPSIS);
    set_entries(std::move(entries), selected);
}

// ---- what there is to choose

void DropDown::set_entries(std::vector<std::string> entries, int selected) {
    _entries = std::move(entries);
    _widest = -1;
    relayout();
    select(selected);
}

void DropDown::select(int index) {
    _selected = index >= 0 && index < int(_entries.size()) ? index : -1;
    set_text(_selected < 0 ? _placeholder : _entries[size_t(_selected)]);
}

void DropDown::set_placeholder(std::string text) {
    _placeholder = std::move(text);
    select(_selected);
}

void DropDown::choose(int index) {
    select(index);
    chosen(index);
}

// ---- the closed control

// Wide enough for every entry, so that it never changes its size.
float DropDown::inner_width() {
    const FontPtr& font = font_of(look().text);
    if (_widest < 0 && font) {
        _widest = 0;
        for (const std::string& entry : _entries) {
            _widest = std::max(_widest, measure(*font, entry, 1).x);
        }
    }
    return std::min(std::ceil(_widest * font_size()), WIDEST) + ARROW_GAP + ARROW;
}

void DropDown::draw(Canvas& canvas) {
    canvas.box(state().box, {0, 0, size().x, size().y});
    Rect room = inside();
    draw_content(canvas, {room.x, room.y, room.w - ARROW - ARROW_GAP, room.h});
    Vec2 tip{room.right() - ARROW / 2, room.y + room.h / 2 + ARROW / 4};
    const Vec2 arrow[] = {tip + Vec2{-ARROW / 2, -ARROW / 2}, tip, tip + Vec2{ARROW / 2, -ARROW / 2}};
    canvas.path(arrow, state().text.faded(0.8f), 2);
}

// ---- the list

void DropDown::clicked() {
    pressed();
    open();
}

void DropDown::open() {
    if (is_open() || _entries.empty()) {
        return;
    }
    keep_state();
    _list = &Ui::main().root().add<DropDownList>(*this);
}

void DropDown::close() {
    if (_list) {
        _list->free();
    }
}

bool DropDown::close_any() {
    auto* list = Ui::main().root().first<DropDownList>();
    if (list) {
        list->free();
    }
    return list != nullptr;
}

void DropDown::take_over(Control& old_control) {
    Button::take_over(old_control);
    auto& old = static_cast<DropDown&>(old_control);
    if (old._list) {
        _list = old._list;
        _list->set_owner(*this);
        keep_state();
    }
}

}  // namespace engine
