#include "engine/ui/containers.h"

#include <algorithm>
#include <limits>

namespace engine {
namespace {

// The length that goes with a share of 1, when `room` is divided among some by their shares. Who needs more than
// that gets what is needed, and the others have the less. `each(use)` calls use(least length, share) for all.
template <class Each>
float length_of_share(float room, Each each) {
    float length = std::numeric_limits<float>::infinity();
    while (true) {
        float rest = room, shares = 0;
        each([&](float least, float share) {
            if (share <= 0 || least > length * share) {
                rest -= least;
            } else {
                shares += share;
            }
        });
        float next = shares > 0 ? std::max(rest, 0.f) / shares : 0;
        if (next >= length || shares == 0) {
            return next;
        }
        length = next;
    }
}

float length_of(float least, float share, float one_share) { return std::max(least, share * one_share); }

}  // namespace

// ---- one container for all: margins and a box

Container::Container() { size_by_children(); }

void Container::set_margins(const Margins& margins) {
    if (_margins != margins) {
        _margins = margins;
        relayout();
    }
}

void Container::set_box(const StyleBox& box) {
    set_margins(box.margins);
    if (!_box) {
        _box = std::make_unique<FlatBox>();
        set_blank(false);
    }
    if (static_cast<const FlatBox&>(box) != *_box) {
        *_box = box;
        redraw();
    }
}

void Container::draw(Canvas& canvas) {
    if (_box) {
        canvas.box(*_box, {0, 0, size().x, size().y});
    }
}

Rect Container::inside() const {
    return {_margins.left, _margins.top, std::max(0.f, size().x - _margins.width()),
            std::max(0.f, size().y - _margins.height())};
}

float Container::content_width() { return _margins.width() + inner_width(); }

float Container::content_height(float width) {
    return _margins.height() + inner_height(std::max(0.f, width - _margins.width()));
}

void Container::arrange() { arrange_inside(inside()); }

float Container::inner_width() {
    float widest = 0;
    for (Control& child : shown()) {
        widest = std::max(widest, child.least_width());
    }
    return widest;
}

float Container::inner_height(float width) {
    float highest = 0;
    for (Control& child : shown()) {
        highest = std::max(highest, child.least_height_within(width));
    }
    return highest;
}

void Container::arrange_inside(Rect room) {
    for (Control& child : shown()) {
        fit_child(child, room);
    }
}

void Centre::arrange_inside(Rect room) {
    for (Control& child : shown()) {
        Vec2 least = child.least_size();
        place_child(child, {room.x + (room.w - least.x) / 2, room.y + (room.h - least.y) / 2, least.x, least.y});
    }
}

void Aspect::arrange_inside(Rect room) {
    float width = std::min(room.w, room.h * _proportion);
    float height = width / _proportion;
    Container::arrange_inside({room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height});
}

// ---- rows and columns

float Line::gaps() const {
    int count = 0;
    for ([[maybe_unused]] Control& child : shown()) {
        ++count;
    }
    return _gap * float(std::max(0, count - 1));
}

float Line::inner_width() {
    if (_down) {
        return Container::inner_width();
    }
    float width = gaps();
    for (Control& child : shown()) {
        width += child.least_width();
    }
    return std::max(0.f, width);
}

float Line::inner_height(float width) {
    if (_down) {
        float height = gaps();
        for (Control& child : shown()) {
            height += child.least_height_within(width);
        }
        return std::max(0.f, height);
    }
    float one_share = share_length(width, 0);
    float highest = 0;
    for (Control& child : shown()) {
        float length = length_of(child.least_width(), child.share(), one_share);
        highest = std::max(highest, child.least_height_within(length));
    }
    return highest;
}

// The length along the line that goes with a share of 1.
float Line::share_length(float length, float width) const {
    return length_of_share(length - gaps(), [&](auto use) {
        for (Control& child : shown()) {
            use(_down ? child.least_height_within(width) : child.least_width(), child.share());
        }
    });
}

void Line::arrange_inside(Rect room) {
    float one_share = share_length(_down ? room.h : room.w, room.w);
    float at = _down ? room.y : room.x;
    for (Control& child : shown()) {
        float least = _down ? child.least_height_within(room.w) : child.least_width();
        float length = length_of(least, child.share(), one_share);
        fit_child(child, _down ? Rect{room.x, at, room.w, length} : Rect{at, room.y, length, room.h});
        at += length + _gap;
    }
}

Space::Space(float length) {
    set_pointer_mode(PointerMode::IGNORE);
    set_blank(true);
    set_least_size({length, length});
}

// ---- grid

Grid::Grid(int columns, float gap_across, float gap_down)
    : _columns(size_t(std::max(1, columns))), _gap_across(gap_across), _gap_down(gap_down) {}

void Grid::measure_columns() {
    std::ranges::fill(_columns, Measure{});
    size_t at = 0;
    for (Control& child : shown()) {
        Measure& column = _columns[at++ % _columns.size()];
        column.width = std::max(column.width, child.least_width());
        column.share = std::max(column.share, child.share());
    }
}

void Grid::widen_columns(float width) {
    float one_share = length_of_share(width - _gap_across * float(_columns.size() - 1), [&](auto use) {
        for (Measure& column : _columns) {
            use(column.width, column.share);
        }
    });
    for (Measure& column : _columns) {
        column.width = length_of(column.width, column.share, one_share);
    }
}

float Grid::inner_width() {
    measure_columns();
    float width = _gap_across * float(_columns.size() - 1);
    for (const Measure& column : _columns) {
        width += column.width;
    }
    return width;
}

float Grid::inner_height(float width) { return go_through({0, 0, width, 0}, false); }

void Grid::arrange_inside(Rect room) { go_through(room, true); }

// Row by row; gives the height of all.
float Grid::go_through(Rect room, bool placing) {
    measure_columns();
    widen_columns(room.w);
    float y = room.y;
    Shown cells = shown();
    for (auto first = cells.begin(); first != cells.end();) {
        float height = 0;
        auto cell = first;
        for (size_t i = 0; i < _columns.size() && cell != cells.end(); ++i, ++cell) {
            height = std::max(height, (*cell).least_height_within(_columns[i].width));
        }
        float x = room.x;
        for (size_t i = 0; placing && first != cell; ++i, ++first) {
            fit_child(*first, {x, y, _columns[i].width, height});
            x += _columns[i].width + _gap_across;
        }
        first = cell;
        y += height + _gap_down;
    }
    return std::max(0.f, y - room.y - _gap_down);
}

// ---- wrapping row

float WrappingRow::inner_width() { return Container::inner_width(); }

float WrappingRow::inner_height(float width) { return go_through({0, 0, width, 0}, false); }

void WrappingRow::arrange_inside(Rect room) { go_through(room, true); }

float WrappingRow::go_through(Rect room, bool placing) {
    float y = room.y;
    Shown cells = shown();
    for (auto first = cells.begin(); first != cells.end();) {
        float height = 0, used = 0;
        auto cell = first;
        for (; cell != cells.end(); ++cell) {
            float width = (*cell).least_width();
            if (cell != first && used + width > room.w) {
                break;
            }
            used += width + _gap_across;
            height = std::max(height, (*cell).least_height_within(width));
        }
        for (float x = room.x; placing && first != cell; ++first) {
            float width = (*first).least_width();
            fit_child(*first, {x, y, width, height});
            x += width + _gap_across;
        }
        first = cell;
        y += height + _gap_down;
    }
    return std::max(0.f, y - room.y - _gap_down);
}

}  // namespace engine
