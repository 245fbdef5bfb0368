#include "hud/upper_edge.h"

#include "hud/free_place.h"
#include "ui_toolkit/vkh.h"

#include <algorithm>
#include <iterator>
#include <span>

namespace velkor {
namespace {

Vec2 shown_size(Control& control) {
    return (control.size() == Vec2{} ? control.least_size() : control.size()) * control.scale();
}

// Handles reach further down than most boxes: they stand at the side where they cover less.
void choose_side(Vkh& handle, Vec2 place, const std::vector<Rect>& taken, Vec2 screen) {
    auto covers = [&](bool right) {
        handle.handles_right = right;
        Rect part = handle.areas(place).back();
        float sum = std::max(0.f, part.right() - screen.x) * part.h;
        for (const Rect& other : taken) {
            float width = std::min(part.right(), other.right()) - std::max(part.x, other.x);
            float height = std::min(part.bottom(), other.bottom()) - std::max(part.y, other.y);
            sum += std::max(0.f, width) * std::max(0.f, height);
        }
        return sum;
    };
    handle.handles_right = covers(true) < covers(false);
}

}  // namespace

void UpperEdge::add(Box box, Control& control, Wish wish) {
    _boxes[box] = {&control, std::move(wish)};
    arrange();
}

void UpperEdge::arrange(Vec2 screen, std::vector<Rect> taken) {
    _screen = screen;
    _fixed = std::move(taken);
    arrange();
}

std::vector<Rect> UpperEdge::boxes() const {
    std::vector<Rect> all;
    for (const Entry& entry : _boxes) {
        Control* control = entry.control.get();
        if (!control || !static_cast<Control*>(control->parent())->visible_in_tree()) {
            continue;
        }
        Vec2 corner = control->position();
        if (const Vkh* handle = Vkh::of(*control)) {
            std::ranges::copy(handle->want ? handle->areas(corner) : std::vector<Rect>(), std::back_inserter(all));
        } else if (control->visible()) {
            Vec2 size = shown_size(*control);
            all.push_back({corner.x, corner.y, size.x, size.y});
        }
    }
    return all;
}

void UpperEdge::arrange() {
    std::vector<Rect> taken = _fixed;
    for (const Entry& entry : _boxes) {
        const Vkh* handle = entry.control ? Vkh::of(*entry.control) : nullptr;
        if (handle && handle->want && handle->moved()) {
            std::ranges::copy(handle->areas(entry.control->position()), std::back_inserter(taken));
        }
    }
    for (const Entry& entry : _boxes) {
        if (entry.control) {
            place(entry, taken);
        }
    }
}

void UpperEdge::place(const Entry& entry, std::vector<Rect>& taken) const {
    constexpr AsideCosts BELOW{.up = 1e6f, .down = 1, .sideways = 4, .most = 1e5f};
    Control& control = *entry.control;
    Vkh* handle = Vkh::of(control);
    if (handle) {
        handle->handles_right = false;
        handle->set_crowded(false);
    }
    if (handle ? !handle->want || handle->moved() : !control.visible()) {
        return;
    }
    Vec2 size = shown_size(control), wish = entry.wish(_screen, size);
    Rect box{wish.x, wish.y, size.x, size.y};
    if (handle) {
        // Its handles need room as well, if only across: they are as high as a box of several lines.
        for (const Rect& part : handle->areas(wish)) {
            float right = std::max(box.right(), part.right());
            box.x = std::min(box.x, part.x);
            box.w = right - box.x;
        }
    }
    std::optional<Vec2> free = free_place(box, taken, _screen, BELOW);
    if (!free && handle && handle->set_crowded(true)) {
        box = handle->areas(wish).front();
        free = free_place(box, taken, _screen, BELOW);
    }
    if (!free && !_fixed.empty()) {
        // A high box on a low screen: better over the middle of the world, which comes last, than over a button.
        std::vector<Rect> buttons = taken;
        buttons.erase(buttons.begin() + std::ptrdiff_t(_fixed.size()) - 1);
        free = free_place(box, buttons, _screen, BELOW);
    }
    if (!free) {
        // And better over a button than over another box.
        free = free_place(box, std::span(taken).subspan(_fixed.size()), _screen, BELOW);
    }
    Vec2 corner = free.value_or(box.position());
    Vec2 to = wish + corner - box.position();
    if (handle) {
        handle->def_pos = to;
        choose_side(*handle, to, taken, _screen);
        std::ranges::copy(handle->areas(to), std::back_inserter(taken));
    } else {
        control.set_position(to);
        taken.push_back({to.x, to.y, size.x, size.y});
    }
}

}  // namespace velkor
