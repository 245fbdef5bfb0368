#include "engine/ui/control.h"

#include "engine/base/time.h"
#include "engine/ui/ui.h"

#include <algorithm>

namespace engine {

Control::Control() : Node(Kind::CONTROL) {}

Control* Control::parent_control() const {
    Node* above = parent();
    return above && above->kind() == Kind::CONTROL ? static_cast<Control*>(above) : nullptr;
}

// ---- free placement

void Control::set_position(Vec2 position) {
    const Anchors& a = _anchors;
    bool stretched = a.left != a.right || a.top != a.bottom;
    Vec2 room = stretched ? size() : Vec2{a.from_right - a.from_left, a.from_bottom - a.from_top};
    set_anchors(Anchors::at({position.x, position.y, room.x, room.y}));
}

void Control::set_size(Vec2 size) {
    Anchors a = _anchors;
    a.right = a.left;
    a.bottom = a.top;
    a.from_right = a.from_left + size.x;
    a.from_bottom = a.from_top + size.y;
    set_anchors(a);
}

void Control::set_anchors(const Anchors& anchors) {
    _anchors = anchors;
    place_freely();
}

void Control::shrink_to_content() {
    Vec2 least = least_size();
    set_size({0, 0});
    if (take_place({_rect.x, _rect.y, least.x, least.y})) {
        rearrange();
    }
}

void Control::place_freely() {
    Control* above = parent_control();
    Rect room = _anchors.within(above ? above->size() : Vec2{});
    if (!_needs_layout) {
        if (take_place(fitted(room))) {
            rearrange();
        }
        return;
    }
    // The content is still being put together: the layout will measure it.
    take_place(room);
    if (above) {
        above->rearrange();
    }
}

// ---- sizes

void Control::set_least_size(Vec2 size) {
    if (_least != size) {
        _least = size;
        relayout();
    }
}

void Control::set_fit(Fit across, Fit down) {
    if (_fit_across != across || _fit_down != down) {
        _fit_across = across;
        _fit_down = down;
        relayout();
    }
}

void Control::set_share(float share) {
    if (_share != share) {
        _share = share;
        relayout();
    }
}

float Control::least_width() {
    if (_known_width < 0) {
        _known_width = std::max(_least.x, content_width());
    }
    return _known_width;
}

float Control::least_height(float width) {
    if (_known_height < 0 || _known_for != width) {
        _known_height = std::max(_least.y, content_height(width));
        _known_for = width;
    }
    return _known_height;
}

float Control::least_height_within(float room) {
    return least_height(_fit_across == Fit::FILL ? std::max(room, least_width()) : least_width());
}

Vec2 Control::least_size() {
    float width = least_width();
    return {width, least_height(width)};
}

// ---- layout

void Control::relayout() {
    _known_width = _known_height = -1;
    _needs_layout = _places_are_old = true;  // another text may be written on it
    Control* above = parent_control();
    if (!above) {
        return;
    }
    if (above->_sized_by_children) {
        above->relayout();
    } else {
        above->rearrange();
    }
}

// Its children want new places, while its own size stands.
void Control::rearrange() {
    _needs_layout = true;
    for (Control* above = parent_control(); above && !above->_needs_layout_below; above = above->parent_control()) {
        above->_needs_layout_below = true;
    }
}

void Control::lay_out_branch() {
    if (_needs_layout) {
        _needs_layout = false;
        arrange();
    }
    _needs_layout_below = false;
    for (Control& child : shown()) {
        if (child._needs_layout || child._needs_layout_below) {
            child.lay_out_branch();
        }
    }
}

void Control::arrange() {
    for (Control& child : shown()) {
        fit_child(child, child._anchors.within(size()));
    }
}

void Control::place_child(Control& child, Rect rect) { child.take_place(rect); }

void Control::fit_child(Control& child, Rect room) { child.take_place(child.fitted(room)); }

namespace {

// Where a length stands in the room for it.
float start_of(Fit fit, float from, float room, float length) {
    switch (fit) {
        case Fit::CENTRE:
            return from + (room - length) / 2;
        case Fit::END:
            return from + room - length;
        default:
            return from;
    }
}

}  // namespace

Rect Control::fitted(Rect room) {
    float width = _fit_across == Fit::FILL ? std::max(room.w, least_width()) : least_width();
    float least = least_height(width);
    float height = _fit_down == Fit::FILL ? std::max(room.h, least) : least;
    return {start_of(_fit_across, room.x, room.w, width), start_of(_fit_down, room.y, room.h, height), width, height};
}

// True when its size is another now.
bool Control::take_place(Rect rect) {
    if (_rect == rect) {
        return false;
    }
    bool other_size = _rect.size() != rect.size();
    _rect = rect;
    place_changed();
    if (other_size) {
        _needs_layout = true;
        _needs_paint = true;
        if (resized.heard()) {
            Ui::main().tell_resized(*this);
        }
    }
    return other_size;
}

void Control::children_changed() {
    place_changed();
    if (_sized_by_children) {
        relayout();
    } else {
        rearrange();
    }
}

void Control::visibility_changed() {
    if (Control* above = parent_control()) {
        above->children_changed();
    }
}

void Control::in_tree_changed() {
    _picture_is_old = _places_are_old = true;
    if (in_tree()) {
        _entered_in = frame_number();
    } else if (freed()) {
        Ui::main().departed(*this);
    }
}

// ---- look

void Control::picture_changed() { _picture_is_old |= in_tree(); }

void Control::place_changed() {
    picture_changed();
    _places_are_old |= in_tree();
}

void Control::redraw() {
    _needs_paint = true;
    if (!visible_in_tree()) {
        _drawing.clear();  // it may hold the last user of a large picture
    }
    picture_changed();
}

void Control::set_tint(Color tint) {
    if (_tint != tint) {
        _tint = tint;
        picture_changed();
    }
}

void Control::set_own_tint(Color tint) {
    if (_own_tint != tint) {
        _own_tint = tint;
        picture_changed();
    }
}

void Control::set_scale(Vec2 scale) {
    if (_scale != scale) {
        _scale = scale;
        place_changed();
    }
}

void Control::set_pivot(Vec2 fraction) {
    _pivot = fraction;
    place_changed();
}

void Control::set_clips(bool clips) {
    _clips = clips;
    place_changed();
}

void Control::show_on(Sheet& sheet, const Placement2& to_pixels, Color tint, int clip) {
    if (!_drawing.empty()) {
        sheet.add(_drawing, to_pixels, tint, clip);
    }
}

// ---- on the screen

Rect around(const Placement2& placement, Rect rect) {
    Vec2 a = placement * rect.position();
    Vec2 across = placement.x * rect.w, down = placement.y * rect.h;
    float left = a.x + std::min(across.x, 0.f) + std::min(down.x, 0.f);
    float top = a.y + std::min(across.y, 0.f) + std::min(down.y, 0.f);
    return {left, top, std::abs(across.x) + std::abs(down.x), std::abs(across.y) + std::abs(down.y)};
}

Placement2 Control::placement() const {
    if (_scale == Vec2{1, 1}) {
        return Placement2::moved(_rect.position());
    }
    Vec2 pivot = _pivot * size();
    return Placement2::moved(_rect.position() + pivot) * Placement2::sized(_scale) * Placement2::moved(-pivot);
}

Placement2 Control::to_screen() const {
    Placement2 all = placement();
    for (const Control* above = parent_control(); above; above = above->parent_control()) {
        all = above->placement() * all;
    }
    return all;
}

Rect Control::screen_rect() const { return around(to_screen(), {0, 0, _rect.w, _rect.h}); }

Rect Control::seen_rect() const {
    Rect seen = screen_rect();
    for (const Control* around = parent_control(); around; around = around->parent_control()) {
        seen = around->clips() ? seen.cut(around->screen_rect()) : seen;
    }
    return seen;
}

float Control::screen_scale() const { return length(to_screen().y); }

// ---- focus

bool Control::focused() const { return Ui::main().focus() == this; }

void Control::grab_focus() { Ui::main().set_focus(this); }

void Control::release_focus() {
    if (focused()) {
        Ui::main().set_focus(nullptr);
    }
}

}  // namespace engine
