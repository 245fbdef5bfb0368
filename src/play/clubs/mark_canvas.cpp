/*
 * Shows the editor's pixels as a grid of large squares and turns presses and strokes into mk_touch
 * calls with the number of the pixel. The pixels stay with the editor, whose drawn event asks for
 * a new drawing. The canvas itself remembers only whether a stroke is under way, and take_over()
 * hands that to its successor so that a rebuilt page does not break the stroke.
 */
#include "play/clubs/mark_canvas.h"

#include "play/clubs/mark_editor.h"

namespace velkor {
namespace {

constexpr float PIXEL = 14;

}  // namespace

MarkCanvas::MarkCanvas(MarkEditor& editor) : _editor(editor) {
    name = "mark canvas";
    keep_state();
    set_pointer_mode(PointerMode::STOP);
    set_fit(Fit::CENTRE, Fit::START);
    editor.drawn.connect(life, [this] { redraw(); });
}

float MarkCanvas::content_width() { return PIXEL * MARK_WIDTH; }
float MarkCanvas::content_height(float) { return PIXEL * MARK_HEIGHT; }

// Taken from the real size and not from PIXEL, so drawing and touch still agree when the layout
// gives another size.
Vec2 MarkCanvas::cell() const { return {size().x / MARK_WIDTH, size().y / MARK_HEIGHT}; }

void MarkCanvas::draw(Canvas& canvas) {
    constexpr Color EDGE{1, 1, 1, 0.08f};
    Vec2 one = cell();
    const MarkPixels& pixels = _editor.pixels();
    for (size_t i = 0; i < pixels.size(); ++i) {
        // Pixels lie row after row: number MARK_WIDTH is the first of the second row. The top byte
        // is then set to full, so each square is drawn opaque.
        size_t column = i % MARK_WIDTH, row = i / MARK_WIDTH;
        canvas.fill({float(column) * one.x, float(row) * one.y, one.x, one.y}, Color::argb(0xff000000 | pixels[i]));
    }
    // One line more than there are columns, to close the right edge; the rows below do the same.
    for (int i = 0; i <= MARK_WIDTH; ++i) {
        canvas.line({float(i) * one.x, 0}, {float(i) * one.x, size().y}, EDGE);
    }
    for (int i = 0; i <= MARK_HEIGHT; ++i) {
        canvas.line({0, float(i) * one.y}, {size().x, float(i) * one.y}, EDGE);
    }
}

// With squares 14 wide, x = -5 is cut to column 0 and still draws, while x = -15 gives -1 and
// counts as outside. The result is then -1, which is passed to mk_touch as it is.
int MarkCanvas::pixel_under(Vec2 point) const {
    Vec2 one = cell();
    // Cut towards zero, so that a finger that slips over the edge a little still draws.
    int column = int(point.x / one.x), row = int(point.y / one.y);
    bool inside = column >= 0 && column < MARK_WIDTH && row >= 0 && row < MARK_HEIGHT;
    return inside ? row * MARK_WIDTH + column : -1;
}

void MarkCanvas::pointer(PointerEvent& event) {
    if (event.left_press()) {
        // Asked before mk_touch, which may change the editor's state. A press that picks a colour
        // starts no stroke, so moving on afterwards paints nothing.
        _draws = !_editor.picks();
        event.handled = event.captured = true;
        _editor.mk_touch(pixel_under(event.position), true);
    } else if (event.kind == PointerKind::MOTION && _draws) {
        _editor.mk_touch(pixel_under(event.position), false);
    } else if (event.kind == PointerKind::RELEASE || event.kind == PointerKind::CANCEL) {
        _draws = false;
    }
}

void MarkCanvas::take_over(Control& old) { _draws = static_cast<MarkCanvas&>(old)._draws; }

}  // namespace velkor
