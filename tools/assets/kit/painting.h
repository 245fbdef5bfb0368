// Pictures painted by code: ground, cloth, faces, icons.
//
//     Painting grass(512, 512);
//     grass.fill([](Vec2 at) { return mix("#7fae4a"_color, "#93bd55"_color, 0.5f + clouds(at * 8, 4, 1, 8)); });
//     grass.wraps = true;                                              // what leaves on one side comes in on the other
//     for (int i = 0; i < 900; ++i) grass.stroke({root, tip}, {0.004f, 0}, blade);
//     Image image = grass.image();
//
// Places go from 0 to 1 across and down, lengths are shares of the width. Edges are always smooth.
#pragma once

#include "assets/kit/chance.h"
#include "engine/render/image.h"

#include <functional>
#include <vector>

namespace assets {

class Painting {
public:
    Painting(int width, int height, Color background = {0, 0, 0, 0});
    explicit Painting(const Image& image);

    bool wraps = false;

    int width() const { return _width; }
    int height() const { return _height; }
    Color& pixel(int x, int y) { return _pixels[size_t(y) * size_t(_width) + size_t(x)]; }
    const Color& pixel(int x, int y) const { return _pixels[size_t(y) * size_t(_width) + size_t(x)]; }
    // Mixed from its neighbours.
    Color at(Vec2 place) const;

    // ---- everywhere
    Painting& fill(const std::function<Color(Vec2 at)>& color);
    // Gets what is there, gives what shall be there.
    Painting& change(const std::function<Color(Vec2 at, Color there)>& color);
    Painting& blur(float radius);

    // ---- shapes lie over what is there. `softness` is how wide their edges fade
    Painting& dot(Vec2 middle, float radius, Color color, float softness = 0);
    Painting& oval(Vec2 middle, Vec2 radii, Color color, float softness = 0, float degrees = 0);
    // Widths are spread evenly over the line and mixed in between.
    Painting& stroke(const std::vector<Vec2>& line, const std::vector<float>& widths, Color color, float softness = 0);
    Painting& area(const std::vector<Vec2>& outline, Color color, float softness = 0);
    Painting& lay(const Painting& other, Rect place = {0, 0, 1, 1}, float opacity = 1);

    Image image() const;

private:
    // `distance` is asked in shares of the width, both across and down.
    void paint(Box around, Color color, float softness, const std::function<float(Vec2)>& distance);
    Vec2 stretched(Vec2 place) const { return {place.x, place.y * float(_height) / float(_width)}; }
    std::vector<Vec2> stretched(std::vector<Vec2> places) const;

    int _width, _height;
    std::vector<Color> _pixels;
};

}  // namespace assets
