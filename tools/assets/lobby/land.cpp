/*
 * Paints the land between the sky and the viewer's hill: four ridges, then the valley with its
 * fields and the river. Both painters go over the picture pixel by pixel, leave what is above
 * their edge, and blend one soft pixel at it. Distance is shown by mixing in the haze of the hour,
 * more for what is far, and the glow is strongest near the x of the sun.
 */
#include "assets/lobby/keyart.h"

#include <algorithm>
#include <cmath>

namespace lobby {
namespace {

struct Ridge {
    float base, height;  // of its crest
    float width;         // of its waves
    float trees;         // how high they stand on it
    Color top, bottom;
    float haze;
    uint32_t seed;
};

float crest(const Ridge& ridge, float x) {
    float waves = clouds(Vec2{x / ridge.width, 0.37f * float(ridge.seed)}, 4, ridge.seed);
    // Round crowns side by side.
    float crowns = std::abs(std::sin(x / 13 + 3 * noise(Vec2{x / 40, 1}, ridge.seed)));
    // Decides where woods stand: 0 leaves the ridge bare, 1 gives trees of full height.
    float wood = smooth_step(-0.1f, 0.25f, noise(Vec2{x / 210, 5}, ridge.seed + 1));
    // Smaller y is higher, so waves and trees are subtracted.
    return ridge.base - ridge.height * (0.5f + 0.9f * waves) - ridge.trees * wood * (0.45f + 0.55f * crowns);
}

void paint_ridge(Painting& art, const Hour& hour, const Ridge& ridge) {
    // The crest depends on x alone, so it is worked out once per column and not for each pixel.
    std::vector<float> crests(size_t(art.width()));
    for (size_t x = 0; x < crests.size(); ++x) {
        crests[x] = crest(ridge, float(x));
    }
    art.change([&](Vec2 at, Color there) {
        float x = at.x * ART.x, y = at.y * ART.y;
        // The limit keeps the index in range at the right edge; the picture must be as wide as
        // ART.
        float below = y - crests[size_t(std::min(x, ART.x - 1))];
        if (below < -1) {
            return there;
        }
        Color color = mix(ridge.top, ridge.bottom, std::clamp(below / 150, 0.f, 1.f)) * hour.shade;
        // Mist lies in the valleys, and light falls over the crest.
        float mist = std::clamp(ridge.haze + below / 260, 0.f, 1.f);
        color = mix(color, hour.haze, mist * 0.85f);
        float near_sun = std::exp(-std::abs(x - hour.sun.x) / 420);
        color = mix(color, hour.glow, near_sun * 0.4f * std::exp(-below / 34));
        return mix(there, color, std::clamp(below + 1, 0.f, 1.f));
    });
}

// Where the river runs, from the horizon to the viewer.
constexpr float RIVER_END = 1130;
// `depth` is 0 far away and 1 at RIVER_END. The bends swing wider as it grows.
float river_middle(float depth) { return 960 + 150 * std::sin(depth * 5.2f + 0.4f) * (0.25f + depth) - 70 * depth; }
// Half the width, as it is measured from the middle: 8 pixels at depth 0, 158 at depth 1.
float river_width(float depth) { return 8 + 150 * std::pow(depth, 1.6f); }

}  // namespace

void paint_hills(Painting& art, const Hour& hour) {
    // From far to near, as each ridge covers the one before: the crests get lower, the haze
    // thinner, and only the last two carry trees.
    const Ridge ridges[] = {
        {560, 190, 520, 0, "#8f86ad"_color, "#a99bb4"_color, 0.42f, 21},
        {608, 150, 430, 0, "#77759f"_color, "#958aa8"_color, 0.3f, 22},
        {640, 110, 380, 9, "#5f6d8c"_color, "#857f96"_color, 0.2f, 23},
        {668, 70, 460, 20, "#4f6a74"_color, "#73817a"_color, 0.1f, 24},
    };
    for (const Ridge& ridge : ridges) {
        paint_ridge(art, hour, ridge);
    }
}

void paint_valley(Painting& art, const Hour& hour) {
    art.change([&](Vec2 at, Color there) {
        float x = at.x * ART.x, y = at.y * ART.y;
        float edge = 668 + 10 * noise(Vec2{x / 260, 2}, 31);
        if (y < edge - 1) {
            return there;
        }
        float depth = std::clamp((y - 660) / (RIVER_END - 660), 0.f, 1.f);
        // Fields of all shapes with hedges between them, as they lie on the ground.
        Vec2 ground{(x - 1000) / (y - HORIZON + 26) * 2.1f, 620 / (y - HORIZON + 26)};
        // Dividing by the distance from the horizon lays the plane flat: ground.y is about 13.5 at
        // y 660 but 1.2 at y 1130, so far fields look small and crowded. The 26 keeps the divisor
        // well above 0. The noise bends the borders.
        ground.y += 0.35f * noise(ground * 0.8f, 31);
        Cell field = cells(ground * Vec2{1.1f, 1.9f}, 32);
        // Made anew from the id of the field, because all pixels of one field must pick the same
        // colour.
        Dice dice("field" + std::to_string(field.id));
        Color color = dice.pick({"#8aa45a"_color, "#c9b465"_color, "#a3ad5c"_color, "#7a9a58"_color, "#d6b96a"_color});
        // Furrows run along each field.
        float furrows = std::sin((ground.x * std::cos(float(field.id % 7)) + ground.y * 1.6f) * 46);
        color = color.darkened(0.05f + 0.05f * furrows * smooth_step(0.1f, 0.4f, depth));
        color = mix(color, "#55744a"_color, smooth_step(0.07f, 0.02f, field.edge) * 0.75f);
        color = color * mix(hour.light, hour.shade, 0.45f + 0.35f * clouds(Vec2{x / 300, depth * 5}, 3, 34));

        // 0 in the middle of the river and 1 at its edge. Water ends around 1, and the bank fades
        // out by 1.35.
        float off = std::abs(x - river_middle(depth)) / river_width(depth);
        float water = smooth_step(1.04f, 0.97f, off);
        float bank = smooth_step(1.35f, 1.04f, off) * (1 - water);
        color = mix(color, "#6c8a58"_color * hour.shade, bank * 0.7f);
        // It mirrors the sky, and the sun in a broken path.
        float ripple = noise(Vec2{x / (14 + 60 * depth), y / (2 + 6 * depth)}, 35);
        Color mirror = mix(hour.sky.back().second, hour.sky[1].second, std::clamp(depth * 1.5f, 0.f, 1.f));
        mirror = mix(mirror.darkened(0.12f), hour.sky[2].second, std::clamp(0.4f + 0.6f * ripple, 0.f, 1.f));
        // In the middle this is 1 far away and 0.6 at depth 1; there it ends at half the river's
        // half width, so the path narrows towards the viewer.
        float path = std::clamp(1.15f - off * 1.2f - depth * 0.55f, 0.f, 1.f);
        mirror = mix(mirror, hour.sun_color, path * smooth_step(-0.25f, 0.35f, ripple));
        color = mix(color, mirror, water);
        color = mix(color, hour.haze, std::exp(-depth * 5.5f) * 0.8f);
        float near_sun = std::exp(-std::abs(x - hour.sun.x) / 520);
        color = mix(color, hour.glow, 0.32f * near_sun * std::exp(-depth * 3.2f));
        return mix(there, color, std::clamp(y - edge + 1, 0.f, 1.f));
    });
}

}  // namespace lobby
