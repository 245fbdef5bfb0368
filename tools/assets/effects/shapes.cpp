// Pictures that get their colour when they are used: white, and seen as much as they are opaque.
#include "assets/effects/effects.h"
#include "assets/kit/outline.h"
#include "assets/kit/painting.h"
#include "assets/kit/webp.h"

namespace assets {
namespace {

constexpr int SIZE = 128;

// Places from -1 to 1.
void save(const Folder& folder, const char* name, const std::function<float(Vec2)>& opacity, int size = SIZE) {
    // Every pixel asks `opacity` for its place, with y growing downwards. Shapes may give more
    // than 1, as `star` does in its middle. They are clamped first and only then faded, so that
    // the border still ends at 0.
    Painting picture(size, size);
    picture.fill([&](Vec2 at) {
        Vec2 place = at * 2 - Vec2{1, 1};
        // Nothing may touch the border, or the other side shows a line.
        float border = smooth_step(1, 0.94f, std::max(std::abs(place.x), std::abs(place.y)));
        return Color{1, 1, 1, std::clamp(opacity(place), 0.f, 1.f) * border};
    });
    save_webp(folder / "data/fx/efftex" / (std::string(name) + ".webp"), picture.image(), 88);
}

// A square of what is left to the rim: halfway out it is 0.5 * 0.5 = 0.25. Without the max it
// would grow again beyond the radius.
float soft_dot(Vec2 at, float radius = 1) { return std::pow(std::max(0.f, 1 - length(at) / radius), 2.f); }
// From -PI to PI, 0 to the right. Whoever folds it with fmod adds TAU first, because fmod keeps
// the sign.
float angle_of(Vec2 at) { return std::atan2(at.y, at.x); }
// 1 inside, 0 outside, smooth for a pixel or two.
float inside(float distance, float softness = 0.03f) { return smooth_step(softness, -softness, distance); }

// A core with a soft rim from 0.33 to 0.57 in a weaker glow. Taking the larger one keeps the core
// even, where a sum would not.
float ember(Vec2 at) { return std::max(inside(length(at) - 0.45f, 0.12f), 0.6f * soft_dot(at)); }

float star(Vec2 at) {
    // Powers below 1 pull the sides inwards: along an axis the sum reaches 1 at the border, but on
    // the diagonal already at 0.28, which leaves four thin points.
    float rays = std::pow(std::abs(at.x), 0.55f) + std::pow(std::abs(at.y), 0.55f);
    return smooth_step(1, 0.72f, rays) + 0.5f * soft_dot(at, 0.6f);
}

float ring(Vec2 at) {
    float r = length(at);
    // A faint veil from 0.2 outwards and a strong band near the rim. Their shares add up to 1, so
    // the ring is full at about 0.87 before the outer edge takes it away.
    return smooth_step(0.95f, 0.88f, r) * (0.25f * smooth_step(0.2f, 0.85f, r) + 0.75f * smooth_step(0.72f, 0.86f, r));
}

// Points of different lengths, as if drawn in one go.
float burst(Vec2 at) {
    // Made at the first call and kept, since this runs for every pixel.
    static const std::vector<Vec2> OUTLINE = [] {
        constexpr float TIPS[] = {0.95f, 0.7f, 0.9f, 0.62f, 0.94f, 0.74f, 0.86f, 0.66f, 0.92f};
        std::vector<Vec2> corners;
        for (size_t i = 0; i < std::size(TIPS) * 2; ++i) {
            float angle = TAU * float(i) / float(std::size(TIPS) * 2) + 0.2f;
            // Even corners are tips, odd ones the notches between them: corner 4 takes TIPS[2],
            // which is 0.9, and corner 5 lies at 0.4.
            float far = i % 2 ? 0.4f : TIPS[i / 2];
            corners.push_back(Vec2{std::cos(angle), std::sin(angle)} * far);
        }
        return corners;
    }();
    return inside(outline_distance(OUTLINE, at));
}

// A blade's way: thin where it began, wide at its end, with a sharp edge outside.
float arc(Vec2 at) {
    float r = length(at);
    // From -115 to 115 degrees becomes 0 to 1, so straight to the right is 0.5. The rest of the
    // circle has to leave here, as a power of a negative number below is not a number.
    float along = (angle_of(at) + radians(115)) / radians(230);
    if (along < 0 || along > 1) {
        return 0;
    }
    // Grows along the way and closes quickly in the last 14 percent.
    float width = 0.5f * std::pow(along, 0.8f) * smooth_step(1, 0.86f, along);
    // 0 at the outer edge, 1 where the blade ends inside. At its beginning the width is 0, hence
    // the smallest divisor.
    float depth = (0.94f - r) / std::max(0.001f, width);
    // The noise changes fast across the blade and slowly along it, so its streaks follow the
    // curve.
    float streaks = 0.72f + 0.28f * noise(Vec2{r * 16, along * 2}, 3);
    return smooth_step(-0.03f, 0.05f, depth) * std::pow(std::clamp(1 - depth, 0.f, 1.f), 1.3f) * streaks * 1.4f;
}

// Upright light: full at its foot, nothing at its top.
float beam(Vec2 at) {
    float high = (1 - at.y) / 2;
    // Half as wide as the light is here: 0.95 at the foot, 0.7 at the top.
    float side = std::abs(at.x) / (0.95f - 0.25f * high);
    float rays = 0.8f + 0.2f * std::cos(at.x * 22);
    return std::pow(std::max(0.f, 1 - side * side), 1.5f) * std::pow(1 - high, 1.2f) * rays;
}

float streak(Vec2 at) {
    // The small addition keeps the divisor above 0 at both ends, where the width vanishes.
    float thin = std::max(0.f, 1 - std::abs(at.x) / (0.3f * (1 - at.y * at.y) + 0.001f));
    return thin * (1 - std::abs(at.y));
}

// Upright, bent, with two sharp ends.
float cut(Vec2 at) {
    // The middle line lies at x = 0.08 halfway up and at -0.08 at both ends, so the bow stays
    // centred in the picture.
    float side = at.x - 0.16f * (1 - at.y * at.y) + 0.08f;
    float half = 0.11f * std::pow(std::max(0.f, 1 - at.y * at.y), 0.8f) + 0.001f;
    // Times 1.5 before the clamp makes the inner third fully opaque. The second part is a weak
    // glow three times as wide.
    return std::clamp(1.5f * (1 - std::abs(side) / half), 0.f, 1.f) +
           0.25f * std::max(0.f, 1 - std::abs(side) / (half * 3));
}

float crack(Vec2 at) {
    // The dice are thrown once for the whole picture, so that all pixels see the same lines.
    static const std::vector<std::vector<Vec2>> LINES = [] {
        Dice dice("crack");
        std::vector<std::vector<Vec2>> lines;
        for (int i = 0; i < 7; ++i) {
            // At most a quarter of a sector off, so neighbours start out at least 25 degrees
            // apart.
            float angle = TAU * (float(i) + dice.real(-0.25f, 0.25f)) / 7;
            std::vector<Vec2> line{{0, 0}};
            float reach = dice.real(0.7f, 0.94f);
            for (int step = 1; step <= 5; ++step) {
                // Each bend is measured from the first angle and not from the last step, so a line
                // can't curl away.
                float bent = angle + dice.real(-0.28f, 0.28f);
                line.push_back(Vec2{std::cos(bent), std::sin(bent)} * (reach * float(step) / 5));
            }
            float branch = angle + (dice.chance(0.5f) ? 0.5f : -0.5f);
            // The branch leaves the line at its second step, two fifths of the way out. It reads
            // `line`, so it has to come before the move.
            lines.push_back({line[2], Vec2{std::cos(branch), std::sin(branch)} * (reach * 0.75f)});
            lines.push_back(std::move(line));
        }
        return lines;
    }();
    float nearest = 1;
    for (const auto& line : LINES) {
        nearest = std::min(nearest, stroke_distance(line, {0.13f, 0.07f, 0.01f}, at));
    }
    return inside(nearest);
}

// A flower in a double ring, as painted on a temple's floor.
float ornament(Vec2 at) {
    float r = length(at), angle = angle_of(at);
    auto band = [&](float radius, float width) { return inside(std::abs(r - radius) - width, 0.02f); };
    // The cosine of four times the angle, without its sign, has eight peaks in a turn: eight
    // petals between 0.3 and 0.6.
    float flower = inside(std::abs(r - (0.3f + 0.3f * std::abs(std::cos(angle * 4)))) - 0.035f, 0.025f);
    // With the sine instead, the lobes of the heart point between the petals.
    float heart = inside(r - (0.1f + 0.14f * std::abs(std::sin(angle * 4))), 0.03f);
    // Folds the circle into 16 equal parts and measures from the middle of each. Times 0.77 turns
    // the angle into a length at that radius, or the pearls would not be round.
    float pearls = inside(length(Vec2{r - 0.77f, (std::fmod(angle + TAU, TAU / 16) - TAU / 32) * 0.77f}) - 0.06f);
    return std::max({band(0.91f, 0.035f), band(0.65f, 0.02f), flower, heart, pearls, 0.16f * inside(r - 0.9f)});
}

float chevron(Vec2 at) {
    // Points down, as y grows downwards; "rise" turns it over.
    const std::vector<Vec2> outline{{-0.8f, -0.35f}, {0, 0.1f},  {0.8f, -0.35f},
                                    {0.8f, 0.15f},   {0, 0.75f}, {-0.8f, 0.15f}};
    return inside(outline_distance(outline, at), 0.04f);
}

// Four corners around somebody.
float corners(Vec2 at) {
    // Folds the circle into quarters, from -45 to 45 degrees around right, down, left and up: 50
    // degrees becomes -40, which is 40 short of down.
    float r = length(at), angle = std::fmod(angle_of(at) + TAU + PI / 4, PI / 2) - PI / 4;
    float band = inside(std::abs(r - 0.8f) - 0.055f) * inside(std::abs(angle) - 0.5f, 0.05f);
    // A wedge between 0.55 and 0.8 that narrows to a point towards the middle.
    float tip = inside(std::abs(angle) * 0.9f - (r - 0.55f) * 0.6f, 0.02f) * inside(r - 0.8f) * inside(0.55f - r);
    return std::max({band, tip, 0.3f * smooth_step(0.3f, 0.8f, r) * inside(r - 0.8f)});
}

// Half as wide at this height, from its root (-1) to its tip (1).
float leaf_shape(Vec2 at, float wide, float widest) {
    // 0 at the lower end, y = 1, and 1 at the upper end. Callers stretch their places beyond that,
    // so the powers below need the max.
    float along = (1 - at.y) / 2;
    float half = wide * std::pow(std::max(0.f, along / widest), 0.7f);
    // Both halves give `wide` at `widest`, so they meet without a step.
    if (along > widest) {
        half = wide * std::pow(std::max(0.f, (1 - along) / (1 - widest)), 0.6f);
    }
    return inside(std::abs(at.x) - half + 0.02f);
}

// Bright as paper, with a shade of their own.
void save_shaded(const Folder& folder, const char* name, const std::function<Color(Vec2)>& color) {
    // No clamp and no fade at the border here, so a shape must end before it by itself. Times 1.04
    // in `petal` and `leaf` pulls their ends in to 0.96.
    Painting picture(SIZE, SIZE);
    picture.fill([&](Vec2 at) { return color(at * 2 - Vec2{1, 1}); });
    save_webp(folder / "data/fx/efftex" / (std::string(name) + ".webp"), picture.image(), 90);
}

Color grey(float light, float opacity) { return {light, light, light, opacity}; }

Color petal(Vec2 at) {
    // A circle cut out of the upper end.
    float notch = inside(0.16f - length(Vec2{at.x, at.y + 0.98f}), 0.04f);
    float light = 0.8f + 0.2f * smooth_step(0.9f, -0.6f, at.y) - 0.1f * smooth_step(0.08f, 0, std::abs(at.x));
    return grey(light, leaf_shape(at * 1.04f, 0.6f, 0.62f) * notch);
}

Color leaf(Vec2 at) {
    float vein = smooth_step(0.06f, 0.02f, std::abs(at.x));
    // Equal values run upwards from the vein on both sides, about 0.35 apart.
    float ribs = smooth_step(0.6f, 0.9f, std::cos((at.y + std::abs(at.x) * 0.8f) * 18));
    return grey(0.86f + (at.x > 0 ? 0.14f : 0) - 0.22f * vein - 0.1f * ribs, leaf_shape(at * 1.04f, 0.46f, 0.45f));
}

Color feather(Vec2 at) {
    Vec2 bent{at.x + 0.22f * at.y * at.y - 0.08f, at.y};
    float gap =
        smooth_step(0.9f, 1, std::cos((at.y - std::abs(bent.x)) * 13 + 1)) * smooth_step(0.05f, 0.2f, std::abs(bent.x));
    float quill = inside(std::abs(bent.x) - 0.035f, 0.02f) * inside(std::abs(at.y) - 0.95f);
    // Stretched and moved so that the vane ends at y = 0.75 and the bare quill goes on to 0.95.
    // The slits keep a fifth of the opacity.
    float vane = leaf_shape({bent.x, at.y * 1.12f + 0.16f}, 0.38f, 0.5f) * (1 - 0.8f * gap);
    return grey(1 - 0.2f * quill, std::max(vane, quill));
}

// Light that wanders over cloth and steel, and never goes out. Repeats on all sides.
void save_flow(const Folder& folder) {
    constexpr int TILES = 4;
    Painting picture(SIZE, SIZE);
    picture.fill([](Vec2 at) {
        // `at` runs from 0 to 1 here. Noise, cells and clouds all get TILES, and one without it
        // would show a seam where the picture repeats.
        Vec2 bent = at * TILES + Vec2{noise(at * TILES, 1, TILES), noise(at * TILES, 2, TILES)} * 0.35f;
        float line = smooth_step(0.22f, 0, cells(bent, 5, TILES).edge);
        float light = std::clamp(0.62f + 0.4f * line * line + 0.25f * clouds(at * TILES, 3, 9, TILES), 0.f, 1.f);
        return Color{light, light, light, 1};
    });
    save_webp(folder / "data/fx/efftex/level_flow.webp", picture.image(), 85);
}

}  // namespace

void make_shapes(const Folder& folder) {
    // `Show` asks for many of these pictures by name, so a new name has to change there too. The
    // lambda is needed because std::function doesn't know default arguments.
    save(folder, "dot", [](Vec2 at) { return soft_dot(at); }, 64);
    save(folder, "ember", ember, 64);
    save(folder, "star", star);
    save(folder, "ring", ring);
    save(folder, "burst", burst);
    save(folder, "cut", cut);
    save(folder, "arc", arc, 256);
    save(folder, "beam", beam);
    save(folder, "streak", streak, 64);
    save(folder, "crack", crack, 256);
    save(folder, "ornament", ornament, 256);
    save(folder, "chevron", chevron, 64);
    save(folder, "rise", [](Vec2 at) { return chevron({at.x, -at.y}); }, 64);
    save(folder, "corners", corners);
    // Without end along its length.
    Painting bolt(32, 8);
    bolt.fill([](Vec2 at) {
        // Depends on x alone, so every row is the same and the ends join. The clamp leaves a full
        // core over the middle quarter.
        float side = std::abs(at.x * 2 - 1);
        return Color{1, 1, 1, std::clamp(1.6f * std::pow(1 - side, 1.6f), 0.f, 1.f)};
    });
    save_webp(folder / "data/fx/efftex/bolt.webp", bolt.image(), 90);
    save_shaded(folder, "petal", petal);
    save_shaded(folder, "leaf", leaf);
    save_shaded(folder, "feather", feather);
    save_flow(folder);
}

}  // namespace assets
