#include "engine/ui/afterimage.h"

#include "engine/base/time.h"
#include "engine/ui/control.h"
#include "engine/ui/pointers.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace engine {
namespace {

constexpr size_t NOBODY = 0, NOTHING = 1;  // what lies there takes the finger, and does nothing with it

size_t joined(size_t a, size_t b) { return a ^ (b + 0x9e3779b97f4a7c15 + (a << 6) + (a >> 2)); }

// Seconds and sums that are written on it count on.
size_t meaning_of(const Control& control) {
    if (!control.name.empty()) {
        return std::hash<std::string_view>()(control.name);
    }
    size_t all = 0;
    for (char letter : control.shown_text()) {
        all = letter >= '0' && letter <= '9' ? all : joined(all, size_t(letter));
    }
    return all;
}

}  // namespace

// What a control gets from those that hold it.
struct Afterimage::Above {
    Placement2 to_pixels;
    Rect clip;
    size_t names = 0;         // of all of them
    size_t meaning = NOBODY;  // of a press that it lets through
};

void Afterimage::add(const Control& control, Above above, Picture& picture) {
    above.to_pixels = above.to_pixels * control.placement();
    Rect place = around(above.to_pixels, {0, 0, control.size().x, control.size().y}).cut(above.clip);
    above.clip = control.clips() ? place : above.clip;
    if (above.clip.w <= 0 || above.clip.h <= 0) {
        return;
    }
    bool takes_finger = control.pointer_mode() != PointerMode::IGNORE, acts = takes_finger && control.acts();
    if (acts || !control.name.empty()) {
        above.names = joined(above.names, meaning_of(control));
    }
    if (acts) {
        above.meaning = above.names;
    } else if (control.pointer_mode() == PointerMode::STOP || (takes_finger && above.meaning == NOBODY)) {
        above.meaning = NOTHING;
    }
    if (takes_finger && place.w > 0 && place.h > 0) {
        picture.push_back({place, above.meaning});
    }
    for (const Control::Part& part : control.parts()) {
        picture.push_back({around(above.to_pixels, part.place).cut(above.clip), joined(above.names, part.meaning)});
    }
    for (const Control& child : control.shown()) {
        add(child, above, picture);
    }
}

size_t Afterimage::meaning_at(const Picture& picture, Vec2 pixel) {
    auto uppermost = std::ranges::find_if(picture | std::views::reverse,
                                          [pixel](const Seen& seen) { return seen.place.contains(pixel); });
    return uppermost == picture.rend() ? NOBODY : uppermost->meaning;
}

void Afterimage::look(const Control& root, std::optional<Vec2> tapped) {
    _spare.clear();
    add(root, {.to_pixels = {}, .clip = {0, 0, root.size().x, root.size().y}}, _spare);
    if (_moments.empty() || _spare != _moments.back().picture) {
        _moments.push_back({now(), std::exchange(_spare, {}), tapped});
    }
    while (_moments.size() > 1 && _moments[1].since <= now() - BLINK) {
        _spare = std::move(_moments.front().picture);
        _moments.erase(_moments.begin());
    }
}

void Afterimage::has_done(Vec2 tapped) {
    _done_there = tapped;
    _done_at = now();
}

bool Afterimage::holds(Vec2 pixel, double pressed_at) const {
    if (pressed_at < _done_at + BLINK && Pointers::is_one_place(pixel, _done_there)) {
        return false;
    }
    for (const Moment& moment : _moments | std::views::reverse) {
        if (meaning_at(moment.picture, pixel) != meaning_at(_moments.back().picture, pixel)) {
            return false;
        }
        bool is_own_doing = moment.tapped && !Pointers::is_one_place(pixel, *moment.tapped);
        if (is_own_doing || moment.since <= pressed_at - BLINK) {
            break;
        }
    }
    return true;
}

}  // namespace engine
