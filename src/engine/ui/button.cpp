#include "engine/ui/button.h"

#include <algorithm>

namespace engine {

ButtonLook::ButtonLook(const StyleBox& box, Color ink)
    : normal{box, ink}, hover{box, ink}, pressed{box, ink}, disabled{box, ink} {}

ButtonLook::ButtonLook(Color fill, Color ink) {
    StyleBox box;
    box.fill = fill;
    box.set_border(fill.lightened(0.14f), 1);
    box.radius = 8;
    box.margins = {14, 9, 14, 9};
    *this = ButtonLook(box, ink);
    hover.box.fill = fill.lightened(0.1f);
    hover.box.border = fill.lightened(0.3f);
    pressed.box.fill = fill.darkened(0.25f);
    pressed.box.border = fill;
    disabled.box.fill = fill.faded(0.4f);
    disabled.box.border = fill.faded(0.4f);
    disabled.text = ink.faded(0.4f);
}

Button::Button(std::string text, float font_size) : _text(std::move(text)), _font_size(font_size) {
    set_margins(_look->normal.box.margins);
}

// ---- content

void Button::text_changed() {
    relayout();
    redraw();
}

void Button::set_text(std::string text) {
    if (_text != text) {
        _text = std::move(text);
        text_changed();
    }
}

void Button::set_font_size(float size) {
    _font_size = size;
    text_changed();
}

void Button::set_icon(Picture icon, Vec2 size, float gap) {
    _icon = std::move(icon);
    _icon_size = size;
    _icon_gap = gap;
    text_changed();
}

void Button::set_look(SharedLook<ButtonLook> look) {
    _look = std::move(look);
    set_margins(_look->normal.box.margins);
    text_changed();
}

void Button::set_align(TextAlign align) {
    _align = align;
    redraw();
}

void Button::set_wrap(bool wrap) {
    _wrap = wrap;
    text_changed();
}

void Button::set_overflow(Overflow overflow) {
    _overflow = overflow;
    text_changed();
}

void Button::set_disabled(bool disabled) {
    if (_disabled == disabled) {
        return;
    }
    _disabled = disabled;
    set_held(false, false);
    state_changed();
}

// ---- layout

float Button::icon_room() const { return _icon_size.x > 0 ? _icon_size.x + (_text.empty() ? 0 : _icon_gap) : 0; }

TextLayout Button::text_layout(float width) const {
    return TextLayout(font_of(_look->text), _text,
                      {.size = font_size(),
                       .width = width,
                       .wrap = _wrap,
                       .align = _align,
                       .overflow = _overflow,
                       .bold = _look->text.paint.bold});
}

Vec2 Button::text_size(float width) const {
    const FontPtr& font = font_of(_look->text);
    if (_text.empty() || !font) {
        return {};
    }
    bool as_it_comes = !_wrap && !_look->text.paint.bold;
    return as_it_comes ? measure(*font, _text, font_size()) : text_layout(_wrap ? width : 0).size();
}

float Button::inner_width() {
    bool may_be_narrow = _wrap || _overflow != Overflow::SHOW;
    return std::max(Container::inner_width(), icon_room() + (may_be_narrow ? 0 : text_size(0).x));
}

float Button::inner_height(float width) {
    return std::max({Container::inner_height(width), text_size(width - icon_room()).y, _icon_size.y});
}

// ---- look

const ButtonLook::State& Button::state() const {
    if (_disabled) {
        return _look->disabled;
    }
    return held() ? _look->pressed : _hovered ? _look->hover : _look->normal;
}

void Button::draw(Canvas& canvas) {
    canvas.box(state().box, {0, 0, size().x, size().y});
    draw_content(canvas, inside());
}

void Button::draw_content(Canvas& canvas, Rect room) const {
    if (_icon) {
        float spare = _text.empty() ? room.w - _icon_size.x : 0;
        Rect place{room.x + spare / 2, room.y + (room.h - _icon_size.y) / 2, _icon_size.x, _icon_size.y};
        canvas.picture(_icon, place, Color{1, 1, 1, _disabled ? 0.5f : 1}, PictureFit::CONTAIN);
    }
    if (!_text.empty()) {
        TextLayout text = text_layout(room.w - icon_room());
        TextPaint paint = _look->text.paint;
        paint.color = state().text;
        if (paint.color.a < 1) {
            paint.outline = 0;  // it would darken the letters from behind
        }
        canvas.text(text, {room.x + icon_room(), room.y + (room.h - text.size().y) / 2}, paint);
    }
}

// ---- the finger

void Button::set_held(bool held, bool over) {
    bool was_held = _held;
    if (_held == held && _over == over) {
        return;
    }
    _held = held;
    _over = over;
    state_changed();
    if (held != was_held) {
        (held ? went_down : went_up)();
    }
}

void Button::pointer(PointerEvent& event) {
    if (_disabled) {
        return;
    }
    switch (event.kind) {
        case PointerKind::PRESS:
            if (event.button == MouseButton::LEFT) {
                set_held(true, true);
            }
            break;
        case PointerKind::MOTION:
            set_held(_held, _held && covers(event.position));
            break;
        case PointerKind::RELEASE: {
            bool click = _held && covers(event.position);
            // Those who hear that it went up may free it, and then it was not clicked.
            Ref<Button> self = this;
            set_held(false, false);
            if (click && self) {
                clicked();
            }
            break;
        }
        case PointerKind::CANCEL:
            set_held(false, false);
            break;
        case PointerKind::HOVER:
        case PointerKind::LEAVE:
            if (_hovered != (event.kind == PointerKind::HOVER)) {
                _hovered = !_hovered;
                state_changed();
            }
            break;
        default:
            break;
    }
}

void Button::press() {
    if (!_disabled) {
        clicked();
    }
}

void Button::take_over(Control& old) {
    auto& other = static_cast<Button&>(old);
    _held = other._held && !_disabled;
    _over = other._over;
    _hovered = other._hovered;
    redraw();
}

}  // namespace engine
