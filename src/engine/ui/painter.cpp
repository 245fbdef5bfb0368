#include "engine/ui/painter.h"

#include <cmath>
#include <utility>

namespace engine {
namespace {

// Turning alone changes the last digits.
bool same_scale(float a, float b) { return std::abs(a - b) <= b * 1e-4f; }

}  // namespace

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
    auto add_children = [&](bool behind) {
        for (Control& child : control.shown()) {
            if (child._behind_parent == behind) {
                add(child, to_pixels, tint, inner);
            }
        }
    };
    add_children(true);
    if (!out_of_sight) {
        paint(control, length(to_pixels.y));
        control.show_on(*_sheet, to_pixels, tint * control._own_tint, clip.number);
    }
    add_children(false);
    control.show_above(*_sheet, to_pixels, tint, inner.number);
}

// Lines and letters are sharp at the scale for which they were painted. While the scale moves, they are left as they
// are, and are painted anew where it comes to rest.
void Painter::paint(Control& control, float scale) {
    bool at_rest = same_scale(std::exchange(control._seen_scale, scale), scale);
    if (!control._needs_paint && !same_scale(control._drawn_scale, scale)) {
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
