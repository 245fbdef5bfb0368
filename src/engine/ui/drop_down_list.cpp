#include "engine/ui/drop_down_list.h"

#include "engine/base/time.h"
#include "engine/ui/scroll.h"
#include "engine/ui/ui.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float ROW_GAP = 2;
constexpr float EDGE = 8;  // that stays free around the screen

// Below the control if it has room there, else above it, else where it fits, and be it over the control.
float place_down(const Rect& control, float height, float screen, float gap) {
    if (control.bottom() + gap + height <= screen) {
        return control.bottom() + gap;
    }
    if (control.y - gap - height >= 0) {
        return control.y - gap - height;
    }
    return std::max(0.f, screen - height);
}

}  // namespace

DropDownList::DropDownList(DropDown& owner) : _owner(&owner), _owned_in(frame_number()) {
    set_anchors(Anchors::fill());
    set_pointer_mode(PointerMode::STOP);
    set_updating(true);

    // Everything here is in pixels, apart from what lies in the panel.
    float scale = std::max(owner.screen_scale(), 0.01f);
    float edge = EDGE * scale;
    Rect control = owner.screen_rect();
    Vec2 screen = Ui::main().root().size() - Vec2{0, Device::main().keyboard_height()};

    const DropDownLook& look = *owner._list_look;
    auto& panel = add<Panel>(look.box);
    panel.set_pointer_mode(PointerMode::STOP);
    panel.set_pivot({0, 0});
    panel.set_scale(scale);
    panel.set_least_size({control.w / scale, 0});
    auto& scroll = panel.add<ScrollArea>();
    scroll.set_most_height((screen.y - 2 * edge) / scale - look.box.margins.height());
    add_rows(scroll.add<Column>(ROW_GAP));
    scroll.set_offset({0, float(owner._selected - 2) * (look.row_height + ROW_GAP)});
    panel.shrink_to_content();

    Vec2 size = panel.size() * scale;
    float across = std::clamp(control.x, edge, std::max(edge, screen.x - edge - size.x));
    panel.set_position({across, place_down(control, size.y, screen.y - edge, scale * 4)});
}

void DropDownList::set_owner(DropDown& owner) {
    _owner = &owner;
    move_to(parent()->children().size());
}

void DropDownList::add_rows(Control& column) {
    const DropDownLook& look = *_owner->_list_look;
    for (int i = 0; i < int(_owner->_entries.size()); ++i) {
        auto& row = column.add<Button>(_owner->_entries[size_t(i)], _owner->font_size());
        row.set_look(i == _owner->_selected ? look.selected_row : look.row);
        row.set_align(TextAlign::LEFT);
        row.set_least_size({0, look.row_height});
        row.pressed.connect([this, i] { choose(i); });
    }
}

void DropDownList::choose(int index) {
    free();
    if (_owner) {
        _owner->choose(index);
    }
}

void DropDownList::pointer(PointerEvent& event) {
    if (event.kind == PointerKind::RELEASE) {
        free();
    }
}

// It goes with its control, but not in the frame in which the control's window is built anew.
void DropDownList::update(double) {
    if (_owner && _owner->visible_in_tree()) {
        _owned_in = frame_number();
    } else if (frame_number() > _owned_in + 1) {
        free();
    }
}

}  // namespace engine
