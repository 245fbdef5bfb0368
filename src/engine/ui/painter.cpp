#include "engine/ui/painter.h"

#include <utility>

namespace engine {

void Painter::compose(Control& root, Vec2 size) {
    if (!_sheet) {
        _sheet = std::make_unique<Sheet>();
    }
    _sheet->begin(size);
    add(root, {}, {}, {Sheet::NO_CLIP, {0, 0, size.x, size.y}});
}

void Painter::show() {
    if (_sheet) {
        _sheet->draw();
    }
}

void Painter::add(Control& control, const Placement2& above, Color tint, const Clip& clip) {
    tint = tint * control._tint;
    if (tint.a <= 0) {
        return;
    }
    Placement2 to_pixels = above * control.placement();
    Rect covered = around(to_pixels, {0, 0, control._rect.w, control._rect.h});
    // What a container holds lies inside it, apart from shadows.
    constexpr float SHADOW = 64;
    bool out_of_sight = !covered.grown(SHADOW).overlaps(clip.rect);
    if (out_of_sight && (control._sized_by_children || control._clips)) {
        return;
    }
    Clip inner = clip;
    if (control._clips) {
        inner.rect = covered.cut(clip.rect);
        inner.number = _sheet->clip(covered, clip.number);
    }
    if (!out_of_sight) {
        paint(control, length(to_pixels.y));
        control.show_on(*_sheet, to_pixels, tint * control._own_tint, clip.number);
    }
    for (Control& child : control.shown()) {
        add(child, to_pixels, tint, inner);
    }
    control.show_above(*_sheet, to_pixels, tint, inner.number);
}

// Lines and letters are sharp at the scale for which they were painted. While the scale moves, they are left as they
// are, and are painted anew where it comes to rest.
void Painter::paint(Control& control, float scale) {
    bool at_rest = std::exchange(control._seen_scale, scale) == scale;
    if (!control._needs_paint && control._drawn_scale != scale) {
        control._needs_paint = at_rest;
        Control::_picture_is_old |= !at_rest;  // look again in the next frame
    }
    if (!control._needs_paint) {
        return;
    }
    control._needs_paint = false;
    control._drawn_scale = scale;
    control._drawing.clear();
    if (control._blank && !control.painted.heard()) {
        return;
    }
    Canvas canvas(control._drawing, scale);
    control.draw(canvas);
    control.painted(canvas);
}

}  // namespace engine
