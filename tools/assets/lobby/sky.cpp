/*
 * Paints the sky from back to front: the colours from top to horizon, stars, then glow and clouds
 * in one pass, and last the sun or moon. Clouds thus cover stars but never the disc. Places in the
 * Painting run from 0 to 1, while clouds and distances are reckoned in pixels of ART.
 */
#include "assets/lobby/keyart.h"

#include <algorithm>
#include <cmath>

namespace lobby {
namespace {

Color sky_color(const Hour& hour, float y) {
    float at = std::clamp(y / HORIZON, 0.f, 1.f);
    for (size_t i = 1; i < hour.sky.size(); ++i) {
        const auto& [from, above] = hour.sky[i - 1];
        const auto& [to, below] = hour.sky[i];
        // The first stop at or below this height ends the search, so the stops must be in rising
        // order. With stops at 0.3 and 0.62, y 320 gives 0.5 and blends these two.
        if (at <= to) {
            return mix(above, below, smooth_step(from, to, at));
        }
    }
    return hour.sky.back().second;
}

// Long banks, flatter towards the horizon.
float cloud_density(Vec2 p) {
    // The lower limit keeps the top from shrinking to a single row of the noise.
    float depth = std::clamp(p.y / HORIZON, 0.02f, 1.f);
    Vec2 at{p.x / mix(620.f, 300.f, depth), std::pow(depth, 1.5f) * 9.f};
    float bank = clouds(at, 5, 11);
    float wisp = clouds(at * Vec2{2.3f, 3.1f}, 4, 12);
    return bank + 0.35f * wisp;
}

void add_stars(Painting& art, const Hour& hour) {
    Dice dice("stars");
    for (int i = 0; i < 420; ++i) {
        float y = dice.real(0, 0.4f);
        // Stars fade downward; 0.42 lies just beyond the lowest y of 0.4, so none gets a negative
        // brightness.
        float bright = hour.stars * dice.real(0.25f, 1) * (1 - y / 0.42f);
        art.dot({dice.real(), y}, dice.real(0.0003f, 0.0009f), Color{1, 1, 1, bright}, 0.0006f);
    }
}

void add_moon_marks(Painting& art, const Hour& hour) {
    struct Mark {
        Vec2 at, radii;
    };
    const Mark marks[] = {{{-0.35f, -0.3f}, {0.3f, 0.24f}},
                          {{0.2f, -0.1f}, {0.26f, 0.2f}},
                          {{-0.1f, 0.4f}, {0.34f, 0.2f}},
                          {{0.42f, 0.35f}, {0.16f, 0.14f}},
                          {{0.3f, -0.5f}, {0.14f, 0.1f}}};
    for (const Mark& mark : marks) {
        // Sizes are measured in widths of the picture, so y offsets are stretched by 2400 / 1350,
        // about 1.78, to keep the marks in place on a round disc.
        Vec2 at = hour.sun / ART + mark.at * hour.sun_size * Vec2{1, ART.x / ART.y};
        art.oval(at, mark.radii * hour.sun_size, hour.glow.with_alpha(0.38f), hour.sun_size * 0.3f);
    }
}

}  // namespace

Painting paint_sky(const Hour& hour) {
    Painting art(int(ART.x), int(ART.y));
    art.fill([&](Vec2 at) { return sky_color(hour, at.y * ART.y); });
    add_stars(art, hour);
    art.change([&](Vec2 at, Color there) {
        Vec2 p = at * ART;
        if (p.y > HORIZON + 40) {
            return there;  // the valley covers it
        }
        float away = distance(p, hour.sun) / 1000;
        // Light spreads further along the horizon than up.
        float flat = length((p - hour.sun) * Vec2{0.6f, 1.5f}) / 1000;
        there = mix(there, hour.glow, 0.75f * std::exp(-away * 4.2f) + 0.4f * std::exp(-flat * 3.2f));

        float density = cloud_density(p);
        // Clouds thin out towards both ends: fully there down to y 510, gone at 650, and weaker
        // above 160.
        float cover = smooth_step(0.02f, 0.42f, density) * smooth_step(HORIZON + 10, HORIZON - 130, p.y) *
                      smooth_step(-60, 160, p.y);
        Vec2 to_sun = normalized(hour.sun - p) * 26;
        // Compares with the density 26 pixels nearer to the sun. If it is thinner there, the cloud
        // is lit: a difference of 0.1 gives 0.42 + 0.34 = 0.76, none gives 0.42.
        float lit = std::clamp(0.42f + (density - cloud_density(p + to_sun)) * 3.4f, 0.f, 1.f);
        Color cloud = mix(hour.cloud_shade, hour.cloud_light, lit);
        cloud = mix(cloud, hour.glow, 0.5f * std::exp(-away * 5));
        return mix(there, cloud, cover * 0.8f);
    });
    Vec2 sun = hour.sun / ART;
    // The wide, faint halo first, then the disc with its sharper edge over it.
    art.dot(sun, hour.sun_size * 1.9f, hour.sun_color.with_alpha(0.4f), hour.sun_size * 2.4f);
    art.dot(sun, hour.sun_size, hour.sun_color, hour.sun_size * 0.12f);
    if (hour.moon) {
        add_moon_marks(art, hour);
    }
    return art;
}

}  // namespace lobby
