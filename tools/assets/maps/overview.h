// A map from straight above, for the corner of the screen: north is up.
//
//     Overview overview({0, 0}, 2400, 1024);
//     overview.ground(color_at, height_at);
//     overview.add(houses);
//     save_webp(folder / "minimap.webp", overview.image());
#pragma once

#include "assets/kit/shape.h"
#include "engine/render/image.h"

#include <functional>
#include <vector>

namespace maps {

using namespace assets;

class Overview {
public:
    Overview(Vec2 middle, float width, int size);

    void ground(const std::function<Color(Vec2 at)>& color, const std::function<float(Vec2 at)>& height);
    // The highest is seen.
    void add(const Shape& shape);
    Image image() const;

private:
    static constexpr int FINE = 2;  // drawn so much larger, for smooth edges

    void draw(const std::array<Vec3, 3>& corners, const std::array<Color, 3>& colors);

    Vec2 _corner;
    float _scale;  // pixels in a unit
    int _side;
    std::vector<Color> _colors;
    std::vector<float> _heights;
};

}  // namespace maps
