// All paints of a model in one small picture: a square for each, across by tone, down by light.
#pragma once

#include "assets/kit/shape.h"
#include "engine/render/image.h"

#include <functional>
#include <map>
#include <vector>

namespace assets {

class Paints {
public:
    // All paints must be known before anyone asks for places.
    void add(const Paint& paint);

    Vec2 place(const Paint& paint, float tone, float light) const;
    Image image() const;
    // Light grey where the squares of these paints lie, black elsewhere. White would hide the paint below the glow, and
    // that of low grades is darker than most paints.
    Image mask(const std::function<bool(const Paint&)>& wanted) const;

private:
    int side() const;  // squares in a row
    Image squares(const std::function<Color(const Paint&, Vec2 place)>& color) const;

    std::map<std::pair<uint32_t, uint32_t>, int> _numbers;
    std::vector<Paint> _paints;
};

}  // namespace assets
