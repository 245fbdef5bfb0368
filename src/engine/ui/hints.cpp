#include "engine/ui/hints.h"

#include "engine/base/timers.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"

#include <algorithm>

namespace engine {
namespace {

constexpr double REST = 0.5;  // seconds

Control* with_hint(Control* at) {
    while (at && at->hint().empty()) {
        Node* above = at->parent();
        at = above && above->kind() == Node::Kind::CONTROL ? static_cast<Control*>(above) : nullptr;
    }
    return at;
}

StyleBox bubble_box() {
    StyleBox box;
    box.fill = "#10131cf0"_color;
    box.set_border("#5a6680"_color, 1);
    box.radius = 4;
    box.margins = {8, 4, 8, 4};
    return box;
}

}  // namespace

void Hints::follow(Control* control, Vec2 mouse) {
    Control* source = with_hint(control);
    _mouse = mouse;
    if (_bubble && _source == source) {
        return;
    }
    hide();
    _source = source;
    if (source) {
        after(_waiting, REST, [this] { show(); });
    }
}

void Hints::hide() {
    _waiting.cut();
    if (_bubble) {
        _bubble->free();
    }
}

void Hints::show() {
    if (!_source || !_source->visible_in_tree()) {
        return;
    }
    Control& root = Ui::main().root();
    auto& bubble = root.add<Panel>(bubble_box());
    bubble.set_pointer_mode(PointerMode::IGNORE);
    bubble.add<Label>(_source->hint(), 12.f);
    bubble.set_pivot({0, 0});
    bubble.set_scale(_source->screen_scale());
    bubble.shrink_to_content();
    // Below the mouse, but inside the window.
    constexpr Vec2 AWAY{12, 20};
    Vec2 room = root.size() - bubble.size() * bubble.scale();
    Vec2 place = _mouse + AWAY;
    bubble.set_position({std::max(0.f, std::min(place.x, room.x)), std::max(0.f, std::min(place.y, room.y))});
    _bubble = &bubble;
}

}  // namespace engine
