// Pictures of soft, slightly raised forms in light from the upper left: icons, and whatever shall look like them.
//
//     Relief icon;                                                            // 100 wide and high
//     icon.add(Form::oval({50, 55}, {35, 30}), {.color = "#bb4a3b"_color});   // a body
//     icon.tint(Form::oval({50, 70}, {20, 8}), "#f4e6c9"_color);              // a pattern on it
//     icon.add(Form::line({{50, 28}, {56, 10}}, 6), {.color = "#6d4831"_color});
//     Image image = icon.picture(68).image();
//
// Everything in a look is in the same unit as the form, also where things are drawn smaller.
#pragma once

#include "assets/icons/form.h"
#include "assets/kit/painting.h"

namespace assets {

struct Look {
    Color color;
    Color low = {0, 0, 0, 0};  // its colour at the lower end; none: a bit deeper
    float round = 14;          // how far from the edge its surface begins to bend down
    float gloss = 0;           // 0.3 lacquer, 0.7 metal, 1 glass
    float rim = 2.6f;          // a line in a deeper tone along the edge
    float shadow = 1;          // on what lies below
};

class Relief {
public:
    // `pixels` are in a unit.
    explicit Relief(Vec2 size = {100, 100}, float pixels = 2);
    // Onto a picture, with a unit for each of its pixels.
    explicit Relief(Painting picture);

    // Everything until the matching `pop` is drawn there; the light stays where it is.
    Relief& push(Vec2 moved, float degrees = 0, float size = 1, bool mirrored = false);
    Relief& pop();

    Relief& add(const Form& form, const Look& look);
    // Only colour, and only on what is there already.
    Relief& tint(const Form& form, Color color, float softness = 0);
    // Colour that needs nothing below it and has no shape of its own: glows, mist, shine.
    Relief& lay(const Form& form, Color color, float softness = 0);
    Relief& glow(Vec2 middle, float radius, Color color);

    Painting& picture() { return _picture; }
    // Made smaller.
    Painting picture(int width) const;

private:
    struct Field;

    Field measure(const Form& form, float margin) const;
    Field surface(const Field& depth, float round) const;
    void shade_below(const Field& depth, float strength);
    Color lit(Color color, Vec3 normal, float gloss) const;
    // How large things are drawn at present.
    float scale() const { return length(_places.back().x); }

    Vec2 _size;
    float _pixels;
    Painting _picture;
    std::vector<Placement2> _places{Placement2()};
};

}  // namespace assets
