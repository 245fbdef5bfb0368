#include "engine/ui/text_page.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/ui/ui.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float CARET_WIDTH = 1.5f;
constexpr double BLINK = 1.06;       // seconds, half of them dark
constexpr double LONG_PRESS = 0.45;  // seconds
constexpr float SLOP = 8;            // a finger that moved further wants to scroll
constexpr std::string_view DOT = "•";

}  // namespace

// ---- how it looks

void TextPage::set_look(SharedLook<FieldLook> look) {
    _look = std::move(look);
    text_changed();
}

void TextPage::set_font_size(float size) {
    _font_size = size;
    text_changed();
}

void TextPage::set_centred(bool centred) {
    _centred = centred;
    text_changed();
}

void TextPage::set_masked(bool masked) {
    _masked = masked;
    text_changed();
}

void TextPage::set_placeholder(std::string text) {
    _placeholder = std::move(text);
    redraw();
}

void TextPage::set_composed(ComposedText composed) {
    _composed = std::move(composed);
    text_changed();
}

void TextPage::set_active(bool active, bool writing) {
    _active = active;
    _writing = active && writing;
    set_updating(_writing);
    caret_moved();
}

void TextPage::text_changed() {
    _laid_out_for = -1;
    relayout();
    caret_moved();
}

// A caret that moves can always be seen.
void TextPage::caret_moved() {
    _moved_at = now();
    _caret_shown = true;
    redraw();
}

void TextPage::update(double) {
    bool shown = std::fmod(now() - _moved_at, BLINK) < BLINK / 2;
    if (_caret_shown != shown) {
        _caret_shown = shown;
        redraw();
    }
}

// ---- layout

std::string TextPage::seen_text() const {
    std::string text = _text.text();
    if (!_composed.text.empty()) {
        text.insert(byte_index(text, _text.caret()), _composed.text);
    }
    if (!_masked) {
        return text;
    }
    std::string dots;
    for (size_t i = text_length(text); i > 0; --i) {
        dots += DOT;
    }
    return dots;
}

const TextLayout& TextPage::layout_for(float width) {
    if (_laid_out_for != width) {
        _laid_out_for = width;
        TextOptions options{.size = _font_size > 0 ? _font_size : size_of(_look->text)};
        options.width = std::max(0.f, width - CARET_WIDTH);
        options.wrap = _many_lines;
        options.align = _centred ? TextAlign::CENTRE : TextAlign::LEFT;
        _layout = TextLayout(font_of(_look->text), seen_text(), options);
    }
    return _layout;
}

const TextLayout& TextPage::layout() { return layout_for(size().x); }

float TextPage::content_width() { return _many_lines ? 0 : layout_for(0).size().x + CARET_WIDTH; }

float TextPage::content_height(float width) { return layout_for(width).size().y; }

float TextPage::text_top() { return _many_lines ? 0 : (size().y - layout().size().y) / 2; }

// ---- places

Rect TextPage::caret_area() {
    Caret caret = layout().caret(_text.caret() + uint32_t(std::max(0, _composed.caret)));
    return {caret.x, text_top() + caret.top, CARET_WIDTH, caret.height};
}

uint32_t TextPage::place_at(Vec2 point) {
    uint32_t place = layout().index_at(point - Vec2{0, text_top()});
    uint32_t composed = uint32_t(text_length(_composed.text));
    return place <= _text.caret() ? place : std::max(_text.caret(), place - std::min(place, composed));
}

void TextPage::put_caret(Vec2 point) {
    _text.move_caret(place_at(point));
    caret_moved();
    touched();
}

uint32_t TextPage::place_beside_line(int lines) {
    Rect caret = caret_area();
    float y = caret.centre().y + float(lines) * layout().line_height();
    if (y < text_top()) {
        return 0;
    }
    return y > text_top() + layout().size().y ? _text.length() : place_at({caret.x, y});
}

uint32_t TextPage::line_begin() { return place_at({0, caret_area().centre().y}); }

uint32_t TextPage::line_end() { return place_at({size().x, caret_area().centre().y}); }

// ---- drawing

void TextPage::draw(Canvas& canvas) {
    const TextLayout& written = layout();
    Vec2 at{0, text_top()};
    if (_text.text().empty() && _composed.text.empty()) {
        draw_placeholder(canvas, written, at);
    }
    draw_written(canvas, written, at);
    if (_writing && _caret_shown) {
        canvas.fill(caret_area(), _look->caret);
    }
}

// Behind the caret, and not at all where that stands in the middle.
void TextPage::draw_placeholder(Canvas& canvas, const TextLayout& written, Vec2 at) {
    constexpr float GAP = 2;
    if (_writing && _centred) {
        return;
    }
    TextPaint paint = _look->text.paint;
    paint.color = _look->placeholder;
    at.x += _writing ? CARET_WIDTH + GAP : 0;
    canvas.text(TextLayout(written.font(), _placeholder, written.options()), at, paint);
}

void TextPage::draw_written(Canvas& canvas, const TextLayout& written, Vec2 at) {
    if (_active && _text.has_selection()) {
        for (const Rect& area : written.selection(_text.selection_begin(), _text.selection_end())) {
            canvas.fill(area.moved(at), _look->selection);
        }
    }
    canvas.text(written, at, _look->text.paint);
    uint32_t caret = _text.caret(), composed = uint32_t(text_length(_composed.text));
    for (const Rect& area : written.selection(caret, caret + composed)) {
        canvas.fill({area.x, at.y + area.bottom() - 3, area.w, 1}, _look->text.paint.color);
    }
}

// ---- fingers and mice

// A mouse selects at once what it is drawn over. A finger taps, or rests until the word below it is selected and
// can then be drawn out; everything else that it does is scrolling.
void TextPage::pointer(PointerEvent& event) {
    if (event.button != MouseButton::LEFT) {
        return;
    }
    switch (event.kind) {
        case PointerKind::PRESS:
            press(event);
            break;
        case PointerKind::MOTION:
            if (_hold == Hold::SELECTING) {
                event.captured = true;
                _text.move_caret(place_at(event.position), true);
                caret_moved();
                selecting();
            } else if (distance(event.position, _pressed) > SLOP) {
                _waiting.cut();
            }
            break;
        case PointerKind::RELEASE:
            _waiting.cut();
            if (std::exchange(_hold, Hold::NONE) == Hold::TOUCHED) {
                put_caret(event.position);
            }
            break;
        case PointerKind::CANCEL:
            _waiting.cut();
            _hold = Hold::NONE;
            break;
        default:
            break;
    }
}

void TextPage::press(PointerEvent& event) {
    _pressed = event.position;
    if (event.device == PointerDevice::FINGER) {
        _hold = Hold::TOUCHED;
        after(_waiting, LONG_PRESS, [this] { select_word(_pressed); });
        return;
    }
    event.captured = true;
    _hold = Hold::SELECTING;
    if (Ui::main().taps_twice()) {
        select_word(event.position);
    } else {
        put_caret(event.position);
    }
}

void TextPage::select_word(Vec2 point) {
    _hold = Hold::SELECTING;
    _text.select_word(place_at(point));
    caret_moved();
    touched();
}

void TextPage::take_over(Control& old_control) {
    auto& old = static_cast<TextPage&>(old_control);
    _pressed = old._pressed;
    _hold = old._hold;
}

}  // namespace engine
