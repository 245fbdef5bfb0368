#include "engine/ui/scroll.h"

#include "engine/base/time.h"
#include "engine/tree/tree.h"
#include "engine/ui/ui.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace engine {
namespace {

// In units of the content, and seconds.
constexpr float SLOP = 8;
constexpr float FASTEST = 7000;
constexpr float SLOWEST = 12;
constexpr float SLOWEST_START = 4 * SLOWEST;
constexpr float FAST = 60;         // a press on a list that is faster only stops it
constexpr double SLOWING = 0.998;  // each millisecond
constexpr float WHEEL_STEP = 60;
constexpr float MOVABLE = 0.5f;

// The speed is taken over the last tenth of a second.
constexpr double SPEED_WINDOW = 0.1;

Vec2 kept_within(Vec2 offset, Vec2 most) {
    return {std::clamp(offset.x, 0.f, most.x), std::clamp(offset.y, 0.f, most.y)};
}

}  // namespace

// The area in which the press came down watches the finger, and may move an area further out with it.
struct ScrollArea::Gesture {
    struct Sample {
        double time;
        Vec2 at;
    };

    Vec2 pressed, last;  // in pixels
    std::vector<Sample> samples;
    int mover = -1;        // so many scroll areas further out; none yet
    bool ignored = false;  // nobody could move its way

    void add(double time, Vec2 at) {
        samples.push_back({time, at});
        while (samples.size() > 2 && time - samples[1].time > SPEED_WINDOW) {
            samples.erase(samples.begin());
        }
    }
    // In pixels a second; a finger that rested before it was lifted flings nothing.
    Vec2 speed(double time) const {
        const Sample &first = samples.front(), &newest = samples.back();
        double rested = time - newest.time, length = newest.time - first.time;
        if (rested >= std::clamp(2.5 * frame_seconds(), 0.06, 0.15) || length <= 0.004) {
            return {};
        }
        return (newest.at - first.at) / float(length);
    }
};

ScrollArea::ScrollArea(Ways ways) : _ways(ways) {
    set_clips(true);
    keep_state();
}

ScrollArea::~ScrollArea() = default;

// ---- layout

float ScrollArea::inner_width() { return _ways == ACROSS ? 0 : Container::inner_width(); }

float ScrollArea::inner_height(float width) {
    float content = Container::inner_height(width);
    return _ways == DOWN ? std::min(content, _most_height) : content;
}

void ScrollArea::arrange_inside(Rect room) {
    Vec2 content = room.size();
    if (_ways == ACROSS) {
        content.x = std::max(content.x, Container::inner_width());
    }
    if (_ways == DOWN) {
        content.y = std::max(content.y, Container::inner_height(content.x));
    }
    bool at_end = _offset.y >= _most_offset.y;
    _most_offset = content - room.size();
    Vec2 offset = _follows_end && at_end ? _most_offset : kept_within(_offset, _most_offset);
    bool moved = std::exchange(_offset, offset) != offset;
    _shown_offset = on_whole_pixels(offset);
    for (Control& child : shown()) {
        fit_child(child, {room.x - _shown_offset.x, room.y - _shown_offset.y, content.x, content.y});
    }
    if (moved && scrolled.heard()) {
        defer(life, [this] { scrolled(); });
    }
}

void ScrollArea::set_most_height(float height) {
    if (_most_height != height) {
        _most_height = height;
        relayout();
    }
}

// ---- the offset

void ScrollArea::set_offset(Vec2 offset) {
    _offset_set = true;
    take_offset(offset);
}

void ScrollArea::scroll_to_end() { set_offset({_offset.x, std::numeric_limits<float>::max()}); }

void ScrollArea::take_offset(Vec2 offset) {
    if (layout_pending()) {
        _offset = offset;  // how far it can go is not known yet
        return;
    }
    offset = kept_within(offset, _most_offset);
    if (_offset == offset) {
        return;
    }
    _offset = offset;
    Vec2 before = std::exchange(_shown_offset, on_whole_pixels(offset));
    for (Control& child : shown()) {
        place_child(child, child.rect().moved(before - _shown_offset));
    }
    scrolled();
}

// The player does it, and his eyes go with it. Only where it flies against its end he has seen nothing of what lies
// there, and may just have wanted to stop it.
void ScrollArea::move(Vec2 offset) {
    take_offset(offset);
    if (!fast()) {
        Ui::main().follows();
    }
}

// So that neighbouring lines and letters keep their distance while they move.
Vec2 ScrollArea::on_whole_pixels(Vec2 offset) const {
    float scale = std::max(screen_scale(), 0.01f);
    return {std::round(offset.x * scale) / scale, std::round(offset.y * scale) / scale};
}

void ScrollArea::reveal(const Control& inside) {
    Ui::main().lay_out();
    Placement2 to_own = to_screen().inverse() * inside.to_screen();
    Rect target = around(to_own, {0, 0, inside.size().x, inside.size().y});
    Rect room = this->inside();
    auto distance = [](float from, float length, float room_from, float room_length) {
        float before = from - room_from, behind = from + length - room_from - room_length;
        return before < 0 ? before : std::clamp(behind, 0.f, std::max(0.f, before));
    };
    set_offset(_offset +
               Vec2{distance(target.x, target.w, room.x, room.w), distance(target.y, target.h, room.y, room.h)});
}

// ---- gliding

// One that can move both ways counts as going down.
ScrollArea::Way ScrollArea::way() const {
    if (_ways == DOWN && _most_offset.y > MOVABLE) {
        return Way::DOWN;
    }
    return _ways == ACROSS && _most_offset.x > MOVABLE ? Way::ACROSS : Way::NONE;
}

bool ScrollArea::fast() const { return length(_velocity) > FAST; }

void ScrollArea::fling(Vec2 velocity) {
    (way() == Way::ACROSS ? velocity.y : velocity.x) = 0;
    float speed = length(velocity);
    if (speed < SLOWEST_START) {
        stop();
        return;
    }
    _velocity = speed > FASTEST ? velocity * (FASTEST / speed) : velocity;
    set_updating(true);
}

void ScrollArea::stop() {
    _velocity = {};
    set_updating(false);
}

void ScrollArea::update(double seconds) {
    Vec2 offset = _offset + _velocity * float(seconds);
    move(offset);
    _velocity *= float(std::pow(SLOWING, seconds * 1000));
    if (offset.x < 0 || offset.x > _most_offset.x) {
        _velocity.x = 0;
    }
    if (offset.y < 0 || offset.y > _most_offset.y) {
        _velocity.y = 0;
    }
    if (length(_velocity) < SLOWEST) {
        stop();
    }
}

// ---- the finger

bool ScrollArea::intercepts(const PointerEvent& event) {
    _bar_held = event.left_press() && event.device == PointerDevice::MOUSE && is_on_bar(event);
    if (!_bar_held && (!event.left_press() || !fast())) {
        return false;
    }
    begin(event);  // it stops under the finger, and follows it
    return true;
}

void ScrollArea::pointer(PointerEvent& event) {
    switch (event.kind) {
        case PointerKind::PRESS:
            if (event.left_press()) {
                begin(event);
                event.handled = true;
            }
            break;
        case PointerKind::MOTION:
            drag(event);
            break;
        case PointerKind::RELEASE:
        case PointerKind::CANCEL:
            let_go(event);
            break;
        case PointerKind::WHEEL:
            turn_wheel(event);
            break;
        default:
            break;
    }
}

// This area, or the one that is so many further out.
ScrollArea* ScrollArea::mover(int above) {
    ScrollArea* area = this;
    while (area && above-- > 0) {
        area = area->Node::above<ScrollArea>();
    }
    return area;
}

void ScrollArea::begin(const PointerEvent& event) {
    for (ScrollArea* area = this; area; area = area->above<ScrollArea>()) {
        area->stop();
    }
    _gesture = std::make_unique<Gesture>();
    _gesture->pressed = _gesture->last = event.screen_position;
    _gesture->add(event.time, event.screen_position);
}

bool ScrollArea::is_on_bar(const PointerEvent& event) const {
    constexpr float WIDTH = 9;  // easier to hit than to see
    Vec2 at = to_screen().inverse() * event.screen_position, bar = bar_at(size().y, _offset.y, _most_offset.y);
    return way() == Way::DOWN && Rect{size().x - WIDTH, bar.x, WIDTH, bar.y}.contains(at);
}

void ScrollArea::drag(PointerEvent& event) {
    if (_bar_held) {
        event.captured = true;
        float room = size().y, length = bar_at(room, _offset.y, _most_offset.y).y;
        move(_offset + Vec2{0, event.movement.y * _most_offset.y / std::max(room - length, 1.f)});
        return;
    }
    if (!_gesture || _gesture->ignored) {
        return;
    }
    Vec2 step = event.screen_position - std::exchange(_gesture->last, event.screen_position);
    _gesture->add(event.time, event.screen_position);
    if (_gesture->mover < 0) {
        take_hold(event);
        return;
    }
    if (ScrollArea* area = mover(_gesture->mover)) {
        Vec2 by = step / std::max(area->screen_scale(), 0.01f);
        (area->way() == Way::ACROSS ? by.y : by.x) = 0;
        area->move(area->_offset - by);
    }
}

// Beyond the slop the finger belongs to an area that can move its way; its button won't click, whoever is found.
void ScrollArea::take_hold(PointerEvent& event) {
    Vec2 total = event.screen_position - _gesture->pressed;
    if (length(total) / std::max(screen_scale(), 0.01f) < SLOP) {
        return;
    }
    event.captured = true;
    Way wanted = std::abs(total.y) >= std::abs(total.x) ? Way::DOWN : Way::ACROSS;
    int above = 0;
    ScrollArea* area = this;
    while (area && area->way() != wanted) {
        area = area->Node::above<ScrollArea>();
        ++above;
    }
    if (!area) {
        _gesture->ignored = true;
        return;
    }
    _gesture->mover = above;
    area->stop();
    area->began();
}

void ScrollArea::let_go(const PointerEvent& event) {
    _bar_held = false;
    std::unique_ptr<Gesture> gesture = std::move(_gesture);
    ScrollArea* area = gesture && gesture->mover >= 0 ? mover(gesture->mover) : nullptr;
    if (!area) {
        return;
    }
    if (event.kind == PointerKind::RELEASE) {
        area->fling(-gesture->speed(event.time) / std::max(area->screen_scale(), 0.01f));
    }
    area->ended();
}

void ScrollArea::turn_wheel(PointerEvent& event) {
    Vec2 by = event.wheel * WHEEL_STEP;
    if (way() == Way::ACROSS && by.x == 0) {
        by.x = by.y;
    }
    Vec2 before = _offset;
    stop();
    move(_offset + by);
    event.handled = _offset != before;
}

// ---- the thin marks at the edges that tell how much there is and where one is

Vec2 ScrollArea::bar_at(float room, float offset, float most) const {
    constexpr float LEAST_LENGTH = 16;
    float length = std::max(LEAST_LENGTH, room * room / (room + most));
    return {(room - length) * offset / std::max(most, MOVABLE), length};
}

void ScrollArea::show_above(Sheet& sheet, const Placement2& to_pixels, Color tint, int clip) {
    if (way() == Way::NONE) {
        return;
    }
    constexpr float WIDTH = 3;
    FlatBox look{.fill = {1, 1, 1, 0.35f}, .radius = WIDTH / 2};
    _marks.clear();
    Canvas canvas(_marks, length(to_pixels.y));
    if (_most_offset.y > MOVABLE) {
        Vec2 at = bar_at(size().y, _offset.y, _most_offset.y);
        canvas.box(look, {size().x - WIDTH - 1, at.x, WIDTH, at.y});
    }
    if (_most_offset.x > MOVABLE) {
        Vec2 at = bar_at(size().x, _offset.x, _most_offset.x);
        canvas.box(look, {at.x, size().y - WIDTH - 1, at.y, WIDTH});
    }
    sheet.add(_marks, to_pixels, tint, clip);
}

// ---- surviving a rebuild

void ScrollArea::take_over(Control& old_control) {
    auto& old = static_cast<ScrollArea&>(old_control);
    if (!_offset_set) {
        take_offset(old._offset);
    }
    if (Ui::main().holds(*this)) {
        _gesture = std::move(old._gesture);
    }
    if (old._velocity != Vec2{}) {
        _velocity = old._velocity;
        set_updating(true);
    }
}

}  // namespace engine
