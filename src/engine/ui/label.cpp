#include "engine/ui/label.h"

namespace engine {

Label::Label(std::string text, float font_size) : _text(std::move(text)) {
    _style.size = font_size;
    set_pointer_mode(PointerMode::IGNORE);
}

// ---- what it says and how

void Label::text_changed() {
    _laid_out_for = -1;
    relayout();
    redraw();
}

void Label::set_text(std::string text) {
    if (_text != text) {
        _text = std::move(text);
        text_changed();
    }
}

void Label::set_style(const TextStyle& style) {
    if (_style != style) {
        _style = style;
        text_changed();
    }
}

void Label::set_font_size(float size) {
    if (_style.size != size) {
        _style.size = size;
        text_changed();
    }
}

void Label::set_color(Color color) {
    if (_style.paint.color != color) {
        _style.paint.color = color;
        redraw();
    }
}

void Label::set_outline(float width, Color color) {
    _style.paint.outline = width;
    _style.paint.outline_color = color;
    redraw();
}

void Label::set_bold(bool bold) {
    if (_style.paint.bold != bold) {
        _style.paint.bold = bold;
        text_changed();
    }
}

void Label::set_shadow(Vec2 offset, Color color) {
    _style.paint.shadow = offset;
    _style.paint.shadow_color = color;
    redraw();
}

void Label::set_align(TextAlign across, Fit down) {
    _align = across;
    _align_down = down;
    text_changed();
}

void Label::set_wrap(bool wrap, int max_lines) {
    _wrap = wrap;
    _max_lines = max_lines;
    text_changed();
}

void Label::set_line_spacing(float spacing) {
    _line_spacing = spacing;
    text_changed();
}

void Label::set_overflow(Overflow overflow) {
    _overflow = overflow;
    text_changed();
}

// ---- layout

const TextLayout& Label::layout_for(float width) {
    // One layout serves every width when nothing depends on it.
    bool any_width = !_wrap && _align == TextAlign::LEFT && _overflow == Overflow::SHOW;
    width = any_width ? 0 : width;
    if (_laid_out_for != width) {
        _laid_out_for = width;
        _layout = TextLayout(font_of(_style), _text,
                             {.size = size_of(_style),
                              .width = width,
                              .wrap = _wrap,
                              .align = _align,
                              .overflow = _overflow,
                              .line_spacing = _line_spacing,
                              .max_lines = _max_lines,
                              .bold = _style.paint.bold});
    }
    return _layout;
}

const TextLayout& Label::layout() { return layout_for(size().x); }

float Label::content_width() {
    bool may_be_narrow = _wrap || _overflow != Overflow::SHOW;
    return may_be_narrow ? 0 : layout_for(0).size().x;
}

float Label::content_height(float width) { return layout_for(width).size().y; }

float Label::text_top() {
    float spare = size().y - layout().size().y;
    return _align_down == Fit::CENTRE ? spare / 2 : _align_down == Fit::END ? spare : 0;
}

void Label::draw(Canvas& canvas) { canvas.text(layout(), {0, text_top()}, _style.paint); }

}  // namespace engine
