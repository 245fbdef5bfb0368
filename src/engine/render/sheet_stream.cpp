/*
 * Quads go one after another into a single array of corners, and a list of calls tells which
 * stretch of it is drawn with which textures. An open call gathers sources and quads until a ninth
 * source, an effect or a foreign call closes it; its quads show up in the list only after
 * `end_call`. Clipping works on the last quad alone, which is taken off the end, cut as an outline
 * and put back as none, one or several quads.
 */
#include "engine/render/sheet_stream.h"

#include <cstring>

namespace engine {
namespace {

// Mixes numbers of so many bits that lie side by side.
uint32_t mix_parts(uint32_t a, uint32_t b, float t, int bits) {
    uint32_t result = 0, mask = (1u << bits) - 1;
    for (int shift = 0; shift < 32; shift += bits) {
        // Each part is mixed on its own, as a mix of whole words would carry from one part into
        // the next.
        result |= uint32_t(std::lround(mix(float(a >> shift & mask), float(b >> shift & mask), t))) << shift;
    }
    return result;
}

// The ink is a number to look up and can't be blended, so `how` and `form` stay those of `a`.
SheetCorner between(const SheetCorner& a, const SheetCorner& b, float t) {
    SheetCorner c = a;
    c.x = mix(a.x, b.x, t);
    c.y = mix(a.y, b.y, t);
    c.place = mix_parts(a.place, b.place, t, 16);
    c.color = mix_parts(a.color, b.color, t, 8);
    return c;
}

// A convex outline that loses a few corners and gains others at each edge of the clip.
struct Outline {
    // Four corners and four cuts, each adding at most one, make eight at most.
    std::array<SheetCorner, 10> corners;
    size_t count = 0;

    void add(const SheetCorner& corner) {
        if (count < corners.size()) {
            corners[count++] = corner;
        }
    }

    // Keeps what is on the positive side; `side` gives the distance of a corner.
    template <class Side>
    void keep(Side side) {
        Outline rest;
        for (size_t i = 0; i < count; ++i) {
            const SheetCorner& a = corners[i];
            const SheetCorner& b = corners[(i + 1) % count];
            float da = side(a), db = side(b);
            if (da >= 0) {
                rest.add(a);
            }
            // The signs differ here, so the divisor is never zero. With distances 3 and -1 the new
            // corner lies 3/4 of the way to `b`.
            if ((da < 0) != (db < 0)) {
                rest.add(between(a, b, da / (da - db)));
            }
        }
        *this = rest;
    }
};

bool inside(const SheetCorner& c, const Rect& r) {
    return c.x >= r.x && c.y >= r.y && c.x <= r.right() && c.y <= r.bottom();
}

template <class Test>
bool all(const SheetCorner* quad, Test test) {
    return test(quad[0]) && test(quad[1]) && test(quad[2]) && test(quad[3]);
}

bool outside(const SheetCorner* quad, const Rect& r) {
    return all(quad, [&](auto& c) { return c.x <= r.x; }) || all(quad, [&](auto& c) { return c.y <= r.y; }) ||
           all(quad, [&](auto& c) { return c.x >= r.right(); }) ||
           all(quad, [&](auto& c) { return c.y >= r.bottom(); });
}

}  // namespace

void SheetStream::clear() {
    _size = 0;
    _calls.clear();
    _open = {};
}

// Pointers that `add_quad` gave out earlier are no longer valid after this.
void SheetStream::grow() {
    size_t room = std::max<size_t>(1024, _room * 2);
    std::unique_ptr<SheetCorner[]> corners(new SheetCorner[room * 4]);
    if (_size > 0) {
        std::memcpy(corners.get(), _corners.get(), _size * 4 * sizeof(SheetCorner));
    }
    _corners = std::move(corners);
    _room = room;
}

// Ask before `add_quad`: a ninth source closes the call, and the number counts only within the
// call that is open afterwards.
uint8_t SheetStream::ink_for(InkSource source) {
    for (size_t i = 0; i < _open.source_count; ++i) {
        if (_open.sources[i] == source) {
            return uint8_t(i);
        }
    }
    if (_open.source_count == _open.sources.size()) {
        end_call();
    }
    _open.sources[_open.source_count] = source;
    return uint8_t(_open.source_count++);
}

// A call without quads is dropped, along with its sources and effect.
void SheetStream::end_call() {
    _open.count = _size - _open.first;
    if (_open.count > 0) {
        _calls.push_back(std::move(_open));
    }
    _open = {.first = _size};
}

// No source is left after `end_call`, so the picture gets number 0.
void SheetStream::begin_effect(EffectCall effect, InkSource picture) {
    end_call();
    _open.effect = std::move(effect);
    ink_for(picture);
}

void SheetStream::add_call(std::function<void()> other) {
    end_call();
    _calls.push_back({.first = _size, .other = std::move(other)});
}

void SheetStream::cut_last(const Rect& clip) {
    const SheetCorner* last = &_corners[4 * (_size - 1)];
    if (all(last, [&](auto& c) { return inside(c, clip); })) {
        return;
    }
    --_size;
    if (outside(last, clip)) {
        return;
    }
    // Copied first, because `add_cut` writes over this place and may move the whole array.
    SheetCorner quad[4] = {last[0], last[1], last[2], last[3]};
    bool skewed = std::abs(quad[0].x + quad[2].x - quad[1].x - quad[3].x) > 0.01f ||
                  std::abs(quad[0].y + quad[2].y - quad[1].y - quad[3].y) > 0.01f;
    if (!skewed) {
        add_cut(quad, 4, clip);
        return;
    }
    // Colours run differently through its two triangles.
    SheetCorner second[3] = {quad[0], quad[2], quad[3]};
    add_cut(quad, 3, clip);
    add_cut(second, 3, clip);
}

void SheetStream::add_cut(const SheetCorner* corners, size_t count, const Rect& clip) {
    Outline rest;
    for (size_t i = 0; i < count; ++i) {
        rest.add(corners[i]);
    }
    rest.keep([&](const SheetCorner& c) { return c.x - clip.x; });
    rest.keep([&](const SheetCorner& c) { return c.y - clip.y; });
    rest.keep([&](const SheetCorner& c) { return clip.right() - c.x; });
    rest.keep([&](const SheetCorner& c) { return clip.bottom() - c.y; });
    // Five corners give the quads 0 1 2 3 and 0 3 4 4, where the repeated corner leaves a
    // triangle. Fewer than three corners give nothing.
    for (size_t i = 1; i + 1 < rest.count; i += 2) {
        SheetCorner* quad = add_quad();
        quad[0] = rest.corners[0];
        quad[1] = rest.corners[i];
        quad[2] = rest.corners[i + 1];
        quad[3] = rest.corners[std::min(i + 2, rest.count - 1)];
    }
}

}  // namespace engine
