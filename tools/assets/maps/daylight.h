// The light of a map, as much of it as never moves.
//
// At every place it is told in two numbers: how much of the sun (or of lanterns) arrives, and how much of the sky. The
// mood of the map makes colours of them.
#pragma once

#include "assets/kit/light.h"
#include "assets/maps/divide.h"
#include "assets/maps/land.h"
#include "engine/render/image.h"

namespace maps {

struct Mood {
    Color sun;                       // in linear light, on a surface that faces it
    std::vector<Color> shade;        // of the sky: from the darkest corner to the open
    float direct = 1;                // how much of the sun there is; the rest of its colour comes from lamps
    Color props{1, 1, 1};            // for things that the game lights as if it were day
    Color cold{0.2f, 0.75f, 0.65f};  // of what glows without being warm
    Vec3 to_sun{-0.45f, 1, -0.35f};  // where the game has it

    Color light(float sun_share, float sky_share) const;
};

struct Lamp {
    Vec3 at;
    float reach = 40;
    float strength = 1;
    bool cold = false;  // shines only on the ground, in a colour of its own
};

struct Arriving {
    float sun = 0, sky = 1;
};

class Daylight {
public:
    Daylight(const Land& land, const Shape& things, const Mood& mood, std::vector<Lamp> lamps);

    // `fine` asks more often: for large pictures that show every flaw.
    Arriving at(Vec3 place, Vec3 normal) const;
    float sun(Vec3 place, Vec3 normal, int rays) const;
    float sky(Vec3 place, Vec3 normal, int rays) const;
    float lamps(Vec3 place, Vec3 normal, bool cold) const;

    // ---- for shapes whose points are close enough to carry it: their uv2 leads into `gradient`
    void fall_on(Shape& shape) const;
    // By their tone alone, which is cheap: for woods on far slopes.
    void brush(Shape& shape) const;
    // What shines by itself, as bright day and night.
    static void shine(Shape& shape);
    static constexpr Color GLOW{1.05f, 1.05f, 1.05f};
    // As by lamps: for rooms, into which the sky never shines.
    static void light_up(Shape& shape);
    Image gradient() const;

private:
    const Land& _land;
    Rays _things;
    Mood _mood;
    std::vector<Lamp> _lamps;
    std::vector<Vec3> _sun_ways;
};

// What lies on the ground: how much of the path, and the colour that its pictures are multiplied with.
struct Cover {
    float path = 0;
    Color tint;
};

// The picture of light on a square piece of ground, in the scale that maps expect, and in its opacity the paths.
Image ground_picture(const Daylight& daylight, const Mood& mood, const Land& land, Vec2 middle, float width, int size,
                     const std::function<Cover(Vec2)>& cover);

}  // namespace maps
