// A painted rectangle with room to keep free inside it: what panels, buttons and fields are made of.
#pragma once

#include "engine/render/canvas.h"

namespace engine {

struct Margins {
    float left = 0, top = 0, right = 0, bottom = 0;

    static constexpr Margins all(float m) { return {m, m, m, m}; }
    constexpr float width() const { return left + right; }
    constexpr float height() const { return top + bottom; }
    constexpr bool operator==(const Margins&) const = default;
};

struct StyleBox : FlatBox {
    Margins margins;

    bool operator==(const StyleBox&) const = default;
};

}  // namespace engine
