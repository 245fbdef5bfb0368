#include "engine/ui/check_box.h"

#include <algorithm>

namespace engine {
namespace {

ButtonLook text_only() {
    ButtonLook look{StyleBox{.margins = {0, 4, 0, 4}}};
    look.disabled.text = look.normal.text.faded(0.4f);
    return look;
}

}  // namespace

CheckLook::CheckLook() {
    off.fill = neutral::HOLLOW;
    off.set_border(neutral::EDGE, 1.5f);
    off.radius = 6;
    on = off;
    on.fill = neutral::ACCENT;
    on.set_border(neutral::ACCENT, 1.5f);
}

CheckBox::CheckBox(std::string text, bool on) : Toggle(std::move(text), on) {
    static const SharedLook<ButtonLook> TEXT_ONLY = text_only();
    set_look(TEXT_ONLY);
    set_align(TextAlign::LEFT);
}

void CheckBox::set_look(SharedLook<CheckLook> look) {
    _look = std::move(look);
    relayout();
    redraw();
}

float CheckBox::inner_height(float width) { return std::max(_look->size, Toggle::inner_height(width - mark_room())); }

void CheckBox::draw(Canvas& canvas) {
    canvas.box(state().box, {0, 0, size().x, size().y});
    Rect room = inside();
    float size = _look->size;
    draw_mark(canvas, {room.x, room.y + (room.h - size) / 2, size, size});
    draw_content(canvas, {room.x + mark_room(), room.y, room.w - mark_room(), room.h});
}

void CheckBox::draw_mark(Canvas& canvas, Rect place) const {
    float opacity = disabled() ? 0.4f : 1;
    FlatBox box = on() ? _look->on : _look->off;
    box.fill = (held() ? box.fill.darkened(0.3f) : hovered() ? box.fill.lightened(0.12f) : box.fill).faded(opacity);
    box.border = box.border.faded(opacity);
    canvas.box(box, place);
    if (on()) {
        auto at = [&](float x, float y) { return place.position() + Vec2{x, y} * place.w; };
        const Vec2 tick[] = {at(0.24f, 0.52f), at(0.43f, 0.71f), at(0.77f, 0.31f)};
        canvas.path(tick, _look->tick.faded(opacity), place.w * 0.13f);
    }
}

}  // namespace engine
