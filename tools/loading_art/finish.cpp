/*
 * Paints a sky where the photo is transparent, grades the colours, and adds glow and a darker
 * edge. paint_sky makes the background; finish lays the graded photo over it and in the same pass
 * gathers the lamps in a picture with a quarter of the width and height. Two blurs of that picture
 * become their glow. Places are shares of the picture, but the sky measures in widths where shapes
 * have to stay round.
 */
#include "loading_art/finish.h"

#include <cmath>

namespace loading_art {
namespace {

Color brightened(Color there, Color by, float strength) {
    // Adds light without going past 1: 0.5 on 0.5 gives 1 - 0.5 * 0.5 = 0.75. `strength` is
    // captured by reference, so the alpha multiplied in below counts.
    auto add = [&](float a, float b) { return 1 - (1 - a) * (1 - std::clamp(b * strength, 0.f, 1.f)); };
    strength *= by.a;
    return {add(there.r, by.r), add(there.g, by.g), add(there.b, by.b), there.a};
}

Color blend(const std::vector<Color>& colors, float along) {
    float at = std::clamp(along, 0.f, 1.f) * float(colors.size() - 1);
    // Needs two colours or more. With four, 0.5 gives 1.5, halfway between the second and the
    // third; the limit leaves a next colour at the very end.
    auto first = std::min(size_t(at), colors.size() - 2);
    return mix(colors[first], colors[first + 1], at - float(first));
}

// Only lanterns and windows are that warm and that bright.
float lamp(Color color) {
    // The limits for blue run backwards, so more blue counts less: (1, 0.8, 0.5) gives 1, white
    // gives 0.
    return smooth_step(0.8f, 0.97f, color.r) * smooth_step(0.55f, 0.72f, color.g) * smooth_step(0.82f, 0.6f, color.b);
}

// Only where the photo lets it through.
Painting paint_sky(const Painting& photo, const Hour& hour) {
    float high = float(photo.height()) / float(photo.width());
    Vec2 sun = hour.sun * Vec2{1, high};
    return Painting(photo).change([&](Vec2 at, Color there) {
        if (there.a >= 1) {
            return there;
        }
        Color color = blend(hour.sky, at.y / 0.55f);
        Vec2 place = at * Vec2{1, high};
        float near_sun = std::exp(-length((place - sun) * Vec2{1, 1.5f}) * 4.5f);
        color = brightened(color, hour.glow, near_sun);
        if (hour.stars > 0) {
            Cell star = cells(place * 70, 5);
            float size = float(star.id % 97) / 97;
            // Below the middle of the picture the last factor is negative, hence the maximum with
            // 0 further down.
            float bright = smooth_step(0.05f + 0.05f * size, 0, star.middle) * size * hour.stars * (1 - at.y / 0.5f);
            color = brightened(color, {1, 0.97f, 0.88f}, std::max(bright, 0.f));
        }
        color = mix(color, "#fffdf0"_color,
                    hour.disc > 0 ? smooth_step(hour.disc, hour.disc * 0.86f, length(place - sun)) : 0);
        // Clouds lie flatter the nearer they are to the horizon.
        float far = 1 / (0.12f + std::max(0.f, 0.55f - at.y));
        auto thick = [&](Vec2 p) {
            Vec2 on_sky{(p.x - 0.5f) * far * 1.3f, far * 2.3f};
            return clouds(on_sky, 5, 11) + 0.35f * clouds(on_sky * 0.35f, 2, 12);
        };
        float here = thick(at);
        // With `clouds` at 0.5 the cover begins at a thickness of 0.07 and is full at 0.37.
        float cover = smooth_step(0.32f - hour.clouds * 0.5f, 0.62f - hour.clouds * 0.5f, here);
        float towards_sun = thick(at + normalized(hour.sun - at) * 0.012f);
        Color cloud =
            mix(hour.cloud_shade, hour.cloud_light, std::clamp(0.55f + (here - towards_sun) * 2.4f, 0.f, 1.f));
        cloud = brightened(cloud, hour.glow, near_sun * 0.8f);
        return mix(color, cloud, cover * 0.88f * smooth_step(0.55f, 0.4f, at.y));
    });
}

}  // namespace

Painting finish(const Painting& photo, const Hour& hour) {
    Painting picture = paint_sky(photo, hour);
    Painting lamps(photo.width() / 4, photo.height() / 4);
    for (int y = 0; y < photo.height(); ++y) {
        for (int x = 0; x < photo.width(); ++x) {
            Color color = photo.pixel(x, y);
            float own_light = lamp(color) * color.a;
            Color graded = color * hour.light;
            float dark = 1 - std::max({graded.r, graded.g, graded.b});
            // Squared, so that mostly the darkest colours change: with an alpha of 0.6 black takes
            // 0.6 of `dark`, a brightest channel of 0.5 only 0.15.
            graded = mix(graded, hour.dark, dark * dark * hour.dark.a).with_alpha(color.a);
            // Lamps keep the colour of the photo, otherwise the light of the night would turn them
            // blue.
            picture.pixel(x, y) = mix(graded, color, own_light).over(picture.pixel(x, y));
            // Sixteen pixels share one. If a side is no multiple of 4, the rest at the edge has
            // none and is skipped.
            if (x / 4 < lamps.width() && y / 4 < lamps.height()) {
                Color& sum = lamps.pixel(x / 4, y / 4);
                sum = {1, 0.74f, 0.36f, sum.a + own_light / 16};
            }
        }
    }
    // Copied before the first blur, otherwise the wide glow would be blurred twice.
    Painting wide = lamps;
    lamps.blur(0.008f);
    wide.blur(0.035f);
    Vec2 sun = hour.sun;
    return picture.change([&](Vec2 at, Color there) {
        there = brightened(there, {1, 0.74f, 0.36f}, hour.lamps * (lamps.at(at).a * 0.9f + wide.at(at).a * 1.6f));
        float near_sun = std::exp(-length((at - sun) * Vec2{1, 0.8f}) * 3.2f);
        there = brightened(there, hour.glow, near_sun * 0.5f);
        float edge = length((at - Vec2{0.5f, 0.5f}) * Vec2{1, 0.9f});
        return there.darkened(0.34f * smooth_step(0.42f, 0.8f, edge)).with_alpha(1);
    });
}

}  // namespace loading_art
