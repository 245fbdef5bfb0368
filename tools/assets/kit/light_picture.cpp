/*
 * Paints the light of sky and sun on a shape into one picture, tracing rays against the things
 * around it. light_picture() first paints two grey pictures, one with the open share of the sky
 * and one with the sun that arrives; a third pass reads both at each spot, colours them and adds
 * them up. Rays are tested against `around` alone, so a surface shades itself only if it is part
 * of that.
 */
#include "assets/kit/light_picture.h"

#include "assets/kit/paint_on.h"
#include "assets/kit/painting.h"

namespace assets {
namespace {

// So much light is white; the rest is kept for what is brighter than its texture.
constexpr float MOST_LIGHT = 4.59f;

// The colours of the light in maps without such pictures.
constexpr Color FROM_BELOW{0.38f, 0.40f, 0.46f};
constexpr Color FROM_ABOVE{1, 0.97f, 0.92f};
constexpr Color SUN{1, 0.93f, 0.82f};
constexpr float SKY_STRENGTH = 0.62f;
constexpr float SUN_STRENGTH = 0.55f;

float sky(const Spot& spot, const Rays& around, float reach) {
    constexpr int RAYS = 40;
    float hidden = 0;
    for (Vec3 way : sky_directions(spot.normal, RAYS)) {
        Rays::Hit hit = around.hit(spot.at + spot.normal * 0.05f, way, reach);
        hidden += hit.far >= 0 ? 1 - hit.far / reach : 0;
    }
    return 1 - hidden / RAYS;
}

float sun(const Spot& spot, const Rays& around, const LightPictureOptions& options) {
    constexpr int RAYS = 6;
    float arrives = 0;
    Vec3 to_sun = normalized(options.to_sun);
    for (Vec3 way : sky_directions(to_sun, RAYS)) {
        arrives += !around.blocked(spot.at + spot.normal * 0.05f, normalized(to_sun + way * options.soft));
    }
    float shadow = 1 - arrives / RAYS;
    // With three of six rays blocked the shadow is 0.5, and 1 - 0.5 * 0.85 = 0.575 of the sun is
    // left; 0.15 stays even in full shadow. Surfaces turned away from the sun get 0.
    return std::max(0.f, dot(spot.normal, to_sun)) * (1 - shadow * options.shadow);
}

}  // namespace

Image light_picture(const Shape& shape, int size, const Rays& around, const LightPictureOptions& options) {
    // The sky changes slowly from place to place: a quarter of the pixels in each direction is enough.
    auto grey = [](float value) { return Color{value, value, value}; };
    Painting open(paint_spots(
        shape, std::max(16, size / 4), [&](const Spot& spot) { return grey(sky(spot, around, options.reach)); }, true));
    Painting bright(paint_spots(shape, size, [&](const Spot& spot) { return grey(sun(spot, around, options)); }, true));
    bright.blur(1.5f / float(size));
    return Painting(paint_spots(
                        shape, size,
                        [&](const Spot& spot) {
                            Color above = mix(FROM_BELOW, FROM_ABOVE, spot.normal.y * 0.5f + 0.5f);
                            float from_sky = SKY_STRENGTH * open.at(spot.uv).r,
                                  from_sun = SUN_STRENGTH * bright.at(spot.uv).r;
                            auto sum = [&](float a, float b) {
                                // Added up as linear light and only then encoded as sRGB. Red with
                                // both sources at full is 0.62 + 0.55 = 1.17, which the division
                                // brings to about 0.25.
                                return to_srgb((a * from_sky + b * from_sun) / MOST_LIGHT);
                            };
                            return Color{sum(above.r, SUN.r), sum(above.g, SUN.g), sum(above.b, SUN.b)};
                        },
                        true))
        .image();
}

}  // namespace assets
