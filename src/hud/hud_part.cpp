#include "hud/hud_part.h"

#include "style/fit_text.h"

namespace velkor {

HudPart::HudPart(HudFrame& frame, std::string part_name) : _frame(frame) {
    name = std::move(part_name);
    set_pointer_mode(PointerMode::IGNORE);
    set_blank(true);
}

void HudPart::build_anew() {
    free_children();
    _hits.clear();
    build();
}

void HudPart::set_spot(const HudSpot& spot) {
    _spot = spot;
    // Scaled around its middle, it would leave its corner.
    Vec2 back = size() / 2 * (1 - _built_scale);
    set_position(_built_at - back + spot.offset);
    set_scale(_built_scale * spot.scale);
    set_opacity(spot.opacity);
}

Rect HudPart::area() const {
    Vec2 shown = size() * scale(), middle = rect().centre();
    return {middle.x - shown.x / 2, middle.y - shown.y / 2, shown.x, shown.y};
}

void HudPart::stand(Rect rect, float scale) {
    _built_at = rect.position();
    _built_scale = scale;
    set_rect(rect);
    set_spot(_spot);
}

Rect HudPart::for_hand(Rect place) const {
    return {_frame.left_handed ? size().x - place.right() : place.x, place.y, place.w, place.h};
}

void HudPart::add_hit(Control& control, std::string action, Value argument) {
    _hits.push_back({&control, std::move(action), std::move(argument)});
}

Control& HudPart::add_room(Container& box) {
    auto& room = box.add<Control>();
    room.set_pointer_mode(PointerMode::IGNORE);
    return room;
}

PcBox& HudPart::add_box(Control& to, Rect rect, BoxKind kind, float radius) {
    auto& box = to.add<PcBox>(kind, radius);
    box.set_pointer_mode(PointerMode::IGNORE);
    box.set_rect(rect);
    return box;
}

FitText& HudPart::add_text(Control& to, Rect rect, std::string text, float font_size, Color color, TextAlign align,
                           float outline) {
    auto& label = to.add<FitText>(std::move(text), font_size);
    label.set_pointer_mode(PointerMode::IGNORE);
    label.set_paint({.color = VkTheme::map(color), .outline = outline / 2, .outline_color = {0, 0, 0, 0.85f}});
    label.set_align(align);
    label.set_rect(rect);
    return label;
}

}  // namespace velkor
