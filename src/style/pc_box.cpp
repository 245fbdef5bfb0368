/*
 * Paints panels in two manners, chosen by `VkTheme::is_pc` at each painting: the classic one with
 * hard lines of light and shadow, the other with glow, sheen and theme colours. Both lay the fill
 * before the light on the edge and the border, so that the lines stay on top. `paint` and
 * `draw_border` are static and take what they need from the BoxPaint and the theme, so other
 * controls can use them too.
 */
#include "style/pc_box.h"

#include "style/press_flash.h"

namespace velkor {
namespace {

constexpr Color WARNING = "#2a1820"_color;
constexpr Color WARNING_EDGE = "#8a3a3a"_color;

bool is_flat(BoxKind kind) { return kind == BoxKind::FLAT || kind == BoxKind::WARN; }

void fill(Canvas& canvas, Rect rect, const BoxPaint& paint, float radius) {
    if (is_flat(paint.kind)) {
        Color color = paint.kind == BoxKind::WARN ? WARNING : VkTheme::map(paint.flat);
        canvas.box({.fill = color, .radius = radius}, rect);
    } else {
        canvas.gradient(rect, VkTheme::stops(paint.kind), radius);
    }
}

void draw_line_around(Canvas& canvas, Rect rect, Color color, float radius) {
    FlatBox border{.radius = radius};
    border.set_border(color, 1);
    canvas.box(border, rect);
}

void paint_classic(Canvas& canvas, Rect rect, const BoxPaint& paint) {
    float r = paint.radius;
    fill(canvas, rect, paint, r);
    if (paint.bevel && !is_flat(paint.kind)) {
        Color light = paint.kind == BoxKind::ON ? "#d8b04a"_color : "#7c7c7c"_color;
        // Both lines begin and end one radius in from the sides, to keep off the round corners: in
        // a box 100 wide with radius 3 they are 94 long.
        canvas.fill({rect.x + r, rect.y + 1, rect.w - 2 * r, 1}, light);
        canvas.fill({rect.x + r, rect.bottom() - 2, rect.w - 2 * r, 1}, "#0a0a0a"_color);
    }
    PcBox::draw_border(canvas, rect, paint);
}

// A line that is brightest in its middle.
void underline(Canvas& canvas, Rect rect) {
    Color bright = VkTheme::t().acc.faded(0.75f), clear = bright.with_alpha(0);
    float half = rect.w / 2, y = rect.bottom() - 1.75f;
    canvas.gradient({rect.x, y, half, 1.5f}, clear, bright);
    canvas.gradient({rect.x + half, y, half, 1.5f}, bright, clear);
}

// Black lines of the classic look are coloured ones here.
Color edge_color(const BoxPaint& paint) {
    if (paint.kind == BoxKind::WARN) {
        return WARNING_EDGE;
    }
    Vec3 hsv = paint.border.to_hsv();
    // The default border #0e0e0e has no saturation and a value of about 0.055, so it becomes the
    // theme's line colour. A lighter grey such as #5c5c5c (0.36) is mapped instead, and so is a
    // border with no alpha.
    bool nearly_black = hsv.y < 0.12f && hsv.z < 0.14f;
    return paint.border.a > 0 && nearly_black ? VkTheme::t().line : VkTheme::map(paint.border);
}

void paint_rich(Canvas& canvas, Rect rect, const BoxPaint& paint) {
    const Theme& theme = VkTheme::t();
    float r = VkTheme::radius(paint.kind, paint.radius);
    if (paint.kind == BoxKind::ON) {
        canvas.box({.radius = r, .shadow = theme.glow, .shadow_size = 5}, rect);
    }
    fill(canvas, rect, paint, r);
    if (paint.bevel && !is_flat(paint.kind) && rect.h > 8) {
        Color light = paint.kind == BoxKind::ON ? Color{1, 1, 1, 0.45f} : theme.sheen;
        canvas.fill({rect.x + 0.8f * r, rect.y + 1, rect.w - 1.6f * r, 1}, light);
    }
    // Boxes of the kind HD get no border: wider than 40 they have the bright underline, narrower
    // ones neither.
    if (paint.kind != BoxKind::HD) {
        PcBox::draw_border(canvas, rect, paint);
    } else if (rect.w > 40) {
        underline(canvas, rect);
    }
}

}  // namespace

void PcBox::paint(Canvas& canvas, Rect rect, const BoxPaint& paint) {
    VkTheme::is_pc() ? paint_classic(canvas, rect, paint) : paint_rich(canvas, rect, paint);
}

void PcBox::draw_border(Canvas& canvas, Rect rect, const BoxPaint& paint) {
    if (VkTheme::is_pc()) {
        draw_line_around(canvas, rect, paint.kind == BoxKind::WARN ? WARNING_EDGE : paint.border, paint.radius);
    } else {
        // Works the radius out from the unchanged `paint.radius`, just as `paint_rich` does; one
        // already converted by the caller would go through `VkTheme::radius` twice.
        draw_line_around(canvas, rect, edge_color(paint), VkTheme::radius(paint.kind, paint.radius));
    }
}

void PcBox::set_kind(BoxKind kind) {
    if (_paint.kind != kind) {
        _paint.kind = kind;
        redraw();
    }
}

void PcBox::flash() { press_flash(*this, 1, 0.8f); }

}  // namespace velkor
