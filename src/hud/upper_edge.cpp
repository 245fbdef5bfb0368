#include "hud/upper_edge.h"

#include "items/vkh.h"
#include "windows/free_place.h"

#include <algorithm>
#include <iterator>
#include <span>

namespace velkor {
namespace {

constexpr AsideCosts BELOW{.up = 1e6f, .down = 1, .sideways = 4, .most = 1e5f};

Vec2 shown_size(Control& control) {
    return (control.size() == Vec2{} ? control.least_size() : control.size()) * control.scale();
}

// Handles reach further down than most boxes: they stand at the side where they cover less.
void choose_side(Vkh& handle, Vec2 place, const std::vector<Rect>& taken, Vec2 screen) {
    if (handle.dragged()) {
        return;  // they would run away from the finger
    }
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

bool shows(const Control* control) {
    const Vkh* handle = control ? Vkh::of(*control) : nullptr;
    return handle ? handle->want : control && control->visible();
}

Rect area_of(Vec2 corner, Vec2 size) { return {corner.x, corner.y, size.x, size.y}; }

// Boxes that were moved there and back differ in the last digits.
bool is_same(const Rect& a, const Rect& b) {
    constexpr float NOTHING = 0.01f;
    return std::max({std::abs(a.x - b.x), std::abs(a.y - b.y), std::abs(a.w - b.w), std::abs(a.h - b.h)}) < NOTHING;
}

std::vector<Rect> parts_at(Vec2 corner, Control& control) {
    const Vkh* handle = Vkh::of(control);
    return handle ? handle->areas(corner) : std::vector{area_of(corner, shown_size(control))};
}

// Where neither the box nor its handles, on the better side of it, cover anything.
std::optional<Vec2> place_for_all(Control& control, Vec2 wish, const std::vector<Rect>& taken, Vec2 screen) {
    Vkh* handle = Vkh::of(control);
    auto find = [&]() -> std::optional<Vec2> {
        std::vector<Rect> parts = parts_at(wish, control);  // a folded one's tag stands elsewhere than its corner
        std::optional<Vec2> free = free_place(parts, taken, screen, BELOW);
        return free ? std::optional(wish + (*free - parts.front().position())) : std::nullopt;
    };
    std::optional<Vec2> best = find();
    if (handle && !handle->dragged() && best != wish) {
        handle->handles_right = !handle->handles_right;
        std::optional<Vec2> other = find();
        if (other && (!best || BELOW.of(*other - wish) < BELOW.of(*best - wish))) {
            return other;
        }
        handle->handles_right = !handle->handles_right;
    }
    return best;
}

}  // namespace

// One that is drawn anew is still the same to the eye.
void UpperEdge::add(Box box, Control& control, Wish wish) {
    Entry& entry = _boxes[box];
    entry.control = &control;
    entry.wish = std::move(wish);
    arrange();
}

void UpperEdge::lay_over(Control& control, Wish wish) {
    _over = {&control, std::move(wish)};
    arrange();
}

float UpperEdge::end_of_over() const { return _over.control ? _over.control->rect().bottom() : 0; }

void UpperEdge::put(Box box, Vec2 place) {
    _boxes[box].put = place;
    arrange();
}

void UpperEdge::arrange(Vec2 screen, const std::vector<Rect>& taken) {
    _screen = screen;
    _fixed = taken;
    arrange();
}

std::vector<Rect> UpperEdge::boxes() const {
    std::vector<Rect> all;
    for (const Entry& entry : _boxes) {
        add_areas(entry, all);
    }
    add_areas(_over, all);
    return all;
}

Vec2 UpperEdge::beside_all(const Rect& words, std::vector<Rect> others) const {
    constexpr AsideCosts NEAR{.sideways = 2, .gap = 1};
    std::ranges::copy(boxes(), std::back_inserter(others));
    std::vector<Rect> all = others;
    std::ranges::copy(_fixed, std::back_inserter(all));
    if (std::optional<Vec2> free = free_place(words, all, _screen, NEAR)) {
        return *free;
    }
    // Fingers go through them, so better over a button than over other words.
    return free_place(words, others, _screen, NEAR).value_or(words.position());
}

void UpperEdge::add_areas(const Entry& entry, std::vector<Rect>& all) {
    Control* control = entry.control.get();
    if (!control || !static_cast<Control*>(control->parent())->visible_in_tree()) {
        return;
    }
    Vec2 corner = control->position();
    if (const Vkh* handle = Vkh::of(*control)) {
        std::ranges::copy(handle->want ? handle->areas(corner) : std::vector<Rect>(), std::back_inserter(all));
    } else if (control->visible()) {
        all.push_back(area_of(corner, shown_size(*control)));
    }
}

void UpperEdge::arrange() {
    if (!std::ranges::equal(situation(), _situation, is_same)) {
        // Nobody moves for one that finds no place anyhow.
        int without_place = find_places(true);
        if (without_place > 0 && find_places(false) >= without_place) {
            find_places(true);
        }
        _situation = situation();
    }
    for (const Entry& entry : _boxes) {
        Vkh* handle = entry.control ? Vkh::of(*entry.control) : nullptr;
        if (handle) {
            handle->def_pos = entry.to;
            entry.has_room ? handle->fits() : void();
        } else if (entry.control) {
            entry.control->set_position(entry.to);
        }
    }
    if (_over.control) {
        std::vector<Rect> taken = _fixed;
        add_areas(_boxes[BUFFS], taken);
        Vec2 size = shown_size(*_over.control), wish = _over.wish(_screen, size);
        _over.control->set_position(free_place(area_of(wish, size), taken, _screen, BELOW).value_or(wish));
    }
}

std::vector<Rect> UpperEdge::situation() const {
    std::vector<Rect> all = _fixed;
    all.push_back(area_of({}, _screen));
    for (const Entry& entry : _boxes) {
        Control* control = entry.control.get();
        if (!shows(control)) {
            all.emplace_back();
            continue;
        }
        const Vkh* handle = Vkh::of(*control);
        Vec2 size = shown_size(*control);
        all.push_back(area_of(entry.wish(_screen, size), size));
        all.push_back(area_of(entry.put.value_or(Vec2{}), {}));
        if (handle) {
            std::ranges::copy(handle->areas(handle->moved() ? control->position() : Vec2{}), std::back_inserter(all));
        }
    }
    return all;
}

int UpperEdge::find_places(bool keeping) {
    std::vector<Rect> taken = _fixed;
    std::vector<Entry*> free;
    for (Entry& entry : _boxes) {
        Control* control = entry.control.get();
        Vkh* handle = control ? Vkh::of(*control) : nullptr;
        if (!shows(control)) {
            entry.aside.reset();
            entry.put = control ? entry.put : std::nullopt;
        } else if (handle && handle->moved()) {
            handle->set_crowded(false);
            choose_side(*handle, control->position(), _fixed, _screen);
            std::ranges::copy(handle->areas(control->position()), std::back_inserter(taken));
        } else if (entry.put) {
            Vec2 size = shown_size(*control), room = _screen - size;
            entry.to = {std::clamp(entry.put->x, 0.f, std::max(room.x, 0.f)),
                        std::clamp(entry.put->y, 0.f, std::max(room.y, 0.f))};
            taken.push_back(area_of(entry.to, size));
        } else {
            free.push_back(&entry);
        }
    }
    if (keeping) {
        std::vector<Entry*> standing;
        for (Entry* entry : free) {
            if (keeps_place(*entry, taken)) {
                standing.push_back(entry);
            }
        }
        for (Entry* entry : standing) {
            come_nearer(*entry, taken);
            entry->has_room = true;
            std::erase(free, entry);
        }
    }
    int without_place = 0;
    for (Entry* entry : free) {
        bool found = find_place(*entry, taken);
        entry->has_room = found;
        without_place += !found;
        // Whoever makes room for a moment comes back to where he was.
        if (keeping && found) {
            entry->aside = entry->to - entry->wish(_screen, shown_size(*entry->control));
        }
    }
    return without_place;
}

bool UpperEdge::keeps_place(Entry& entry, std::vector<Rect>& taken) const {
    Control& control = *entry.control;
    const Vkh* handle = Vkh::of(control);
    if (!entry.aside || (handle && handle->crowded())) {
        return false;
    }
    Vec2 size = shown_size(control), to = entry.wish(_screen, size) + *entry.aside;
    std::vector<Rect> parts = parts_at(to, control);
    Rect screen = area_of({}, _screen);
    auto is_free = [&](const Rect& part) {
        return part.cut(screen) == part &&
               std::ranges::none_of(taken, [&](const Rect& other) { return other.overlaps(part); });
    };
    if (!std::ranges::all_of(parts, is_free)) {
        return false;
    }
    entry.to = to;
    std::ranges::copy(parts, std::back_inserter(taken));
    return true;
}

// Who had to stand aside comes back, but doesn't hop about for a few units.
void UpperEdge::come_nearer(Entry& entry, std::vector<Rect>& taken) const {
    constexpr float WORTH_IT = 16;
    if (BELOW.of(*entry.aside) < WORTH_IT) {
        return;
    }
    Control& control = *entry.control;
    Vkh* handle = Vkh::of(control);
    bool right = handle && handle->handles_right;
    for (const Rect& part : parts_at(entry.to, control)) {
        std::erase(taken, part);
    }
    Vec2 wish = entry.to - *entry.aside;
    std::optional<Vec2> place = place_for_all(control, wish, taken, _screen);
    if (place && BELOW.of(*place - wish) + WORTH_IT <= BELOW.of(*entry.aside)) {
        entry.to = *place;
        entry.aside = *place - wish;
    } else if (handle) {
        handle->handles_right = right;
    }
    std::ranges::copy(parts_at(entry.to, control), std::back_inserter(taken));
}

bool UpperEdge::find_place(Entry& entry, std::vector<Rect>& taken) const {
    Control& control = *entry.control;
    Vkh* handle = Vkh::of(control);
    Vec2 size = shown_size(control), wish = entry.wish(_screen, size);
    if (handle) {
        handle->handles_right = false;
        handle->set_crowded(false);
    }
    if (std::optional<Vec2> place = place_for_all(control, wish, taken, _screen)) {
        entry.to = *place;
        std::ranges::copy(parts_at(entry.to, control), std::back_inserter(taken));
        return true;
    }
    Rect box = area_of(wish, size);
    if (handle) {
        // Its handles need room as well, if only across: they are as high as a box of several lines.
        handle->handles_right = false;
        for (const Rect& part : handle->areas(wish)) {
            float right = std::max(box.right(), part.right());
            box.x = std::min(box.x, part.x);
            box.w = right - box.x;
        }
    }
    std::optional<Vec2> free = free_place(box, taken, _screen, BELOW);
    bool found = bool(free);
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
    Vec2 aside = free.value_or(box.position()) - box.position();
    entry.to = wish + aside;
    if (handle) {
        choose_side(*handle, entry.to, taken, _screen);
        std::ranges::copy(handle->areas(entry.to), std::back_inserter(taken));
    } else {
        taken.push_back(area_of(entry.to, size));
    }
    return found;
}

}  // namespace velkor
