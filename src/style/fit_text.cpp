/*
 * Fits text into a given room in two ways: `cut_name` shortens the name and keeps what follows it
 * whole, while `FitText` tries smaller letters first and leaves the rest to the ellipsis. Both
 * build a TextLayout and ask whether it was cut. `FitText` does this anew at each drawing.
 */
#include "style/fit_text.h"

#include "engine/base/text.h"

namespace velkor {

std::string cut_name(std::string_view name, std::string_view rest, float font_size, float width) {
    TextOptions room{.size = font_size, .width = width, .overflow = Overflow::ELLIPSIS};
    TextLayout whole(default_font(), name, {.size = font_size});
    std::string line = format("%s%s", name, rest);
    // Takes one place at a time off the end of the name and measures the whole line again. `end`
    // counts in the full name, not in the shortened line. At 0 it stops, and the ellipsis with
    // `rest` is returned even if that is too wide.
    for (auto end = uint32_t(text_length(name)); end > 0 && TextLayout(default_font(), line, room).cut();) {
        end = whole.before(end);
        line = format("%s…%s", text_cut(name, end), rest);
    }
    return line;
}

void FitText::set_text(std::string text) {
    if (_text != text) {
        _text = std::move(text);
        redraw();
    }
}

void FitText::set_paint(const TextPaint& paint) {
    _paint = paint;
    redraw();
}

void FitText::set_color(Color color) {
    _paint.color = color;
    redraw();
}

void FitText::set_align(TextAlign across, Fit down) {
    _align = across;
    _align_down = down;
    redraw();
}

void FitText::set_lines(int lines) {
    _lines = lines;
    redraw();
}

TextLayout FitText::fitted() const {
    constexpr float SMALLEST = 0.5f, STEP = 0.04f;
    TextOptions options{.width = size().x, .wrap = _lines > 1, .align = _align, .overflow = Overflow::ELLIPSIS};
    options.max_lines = _lines;
    options.bold = _paint.bold;
    TextLayout layout;
    // Tries at most 13 sizes, down to 0.52 of the full one, as the next step, 0.48, is under
    // SMALLEST: 15 becomes 7.8 at the least. The first that fits wins; if none does, the last
    // layout is returned with its ellipsis.
    for (float part = 1; part >= SMALLEST; part -= STEP) {
        options.size = _font_size * part;
        layout = TextLayout(default_font(), _text, options);
        // One line may reach a little over the room: its letters don't.
        if (!layout.cut() && (_lines == 1 || layout.size().y <= size().y + 1)) {
            break;
        }
    }
    return layout;
}

void FitText::draw(Canvas& canvas) {
    if (_text.empty() || !default_font()) {
        return;
    }
    TextLayout layout = fitted();
    float spare = size().y - layout.size().y;
    float top = _align_down == Fit::END ? spare : _align_down == Fit::CENTRE ? spare / 2 : 0;
    canvas.text(layout, {0, top}, _paint);
}

}  // namespace velkor
