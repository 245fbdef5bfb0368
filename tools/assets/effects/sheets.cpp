// Small films: frames from left to right, then down.
#include "assets/effects/effects.h"
#include "assets/kit/outline.h"
#include "assets/kit/painting.h"
#include "assets/kit/webp.h"

namespace assets {
namespace {

// `frame` gets its place from -1 to 1, its number, and how far the film is.
void save_sheet(const Folder& folder, const char* name, int side, int cell,
                const std::function<Color(Vec2 at, int number, float time)>& frame) {
    Painting sheet(side * cell, side * cell);
    sheet.fill([&](Vec2 at) {
        Vec2 in_cells = at * float(side);
        // A place of exactly 1 would give a column or row that doesn't exist.
        int column = std::min(side - 1, int(in_cells.x)), row = std::min(side - 1, int(in_cells.y));
        int number = row * side + column;
        Vec2 place = (in_cells - Vec2{float(column), float(row)}) * 2 - Vec2{1, 1};
        // 0 in the first frame and 1 in the last, so `side` has to be at least 2; with 1 this
        // would divide by 0.
        Color color = frame(place, number, float(number) / float(side * side - 1));
        // Every frame fades at its own border, or its neighbours would shine in.
        color.a *= smooth_step(0.98f, 0.9f, std::max(std::abs(place.x), std::abs(place.y)));
        return color;
    });
    save_webp(folder / "data/fx/efftex" / (std::string(name) + ".webp"), sheet.image(), 85);
}

struct Puff {
    Vec2 at;
    float radius;
};

// A cloud out of balls, lit from above, that holes eat up.
Color smoke(Vec2 at, float time) {
    // One ball in the middle and six around it, thrown once, so that the same cloud grows through
    // all frames.
    static const std::vector<Puff> PUFFS = [] {
        Dice dice("smoke");
        std::vector<Puff> puffs{{{0, 0.05f}, 0.5f}};
        for (int i = 0; i < 6; ++i) {
            float angle = TAU * (float(i) + dice.real(-0.2f, 0.2f)) / 6;
            puffs.push_back({Vec2{std::cos(angle), std::sin(angle)} * 0.42f, dice.real(0.28f, 0.44f)});
        }
        return puffs;
    }();
    // From 0.72 to 1.12, quick at first: a quarter through the film it is already 0.92.
    float grown = 0.72f + 0.4f * std::sqrt(time);
    float best = -1, light = 0, weights = 0;
    for (const Puff& puff : PUFFS) {
        Vec2 from = at / grown - puff.at;
        float depth = puff.radius - length(from);
        best = std::max(best, depth);
        // Balls melt into each other, so that no seams show.
        float weight = std::exp(depth * 14);
        // The deeper a place lies in a ball, the more that ball's light counts. These are never 0
        // in sum, as exp is above 0.
        weights += weight;
        light += weight * (0.94f - 0.16f * from.y / puff.radius);
    }
    float shade = std::clamp(light / weights - 0.08f * at.y, 0.72f, 1.f);
    float holes = clouds(at * 1.6f + Vec2{7, time * 1.5f}, 2, 4) * 0.5f + 0.5f;
    // Nothing is eaten before 0.4. At the end it is about 1.12, so only the highest values of the
    // noise are left.
    float eaten = smooth_step(0.4f, 1.15f, time) * 1.25f;
    return {shade, shade, shade, smooth_step(0, 0.09f, best) * smooth_step(eaten - 0.2f, eaten + 0.05f, holes + 0.12f)};
}

// Another jagged line in every frame, with a thin light around it.
float lightning(Vec2 at, int number, int lines, float width) {
    // Thrown again for every pixel, but named after the frame, so a whole frame agrees on its
    // lines. Another order of throws gives other pictures.
    Dice dice("lightning " + std::to_string(number));
    float seen = 0;
    for (int i = 0; i < lines; ++i) {
        float angle = dice.real(0, TAU), reach = dice.real(0.6f, 0.9f);
        Vec2 way{std::cos(angle), std::sin(angle)}, side{-way.y, way.x};
        std::vector<Vec2> line;
        for (int step = 0; step <= 5; ++step) {
            // Both ends stay on the straight line, and only the four points between them bend.
            float bend = step % 5 == 0 ? 0 : dice.real(-0.26f, 0.26f);
            // Goes through the middle, from -reach at step 0 to +reach at step 5.
            line.push_back(way * (reach * (float(step) / 2.5f - 1)) + side * bend);
        }
        float away = stroke_distance(line, {width * 0.3f, width, width * 0.3f}, at);
        seen = std::max({seen, smooth_step(0.04f, -0.01f, away), 0.4f * std::pow(std::max(0.f, 1 - away / 0.3f), 3.f)});
    }
    return seen;
}

}  // namespace

void make_sheets(const Folder& folder) {
    // `Show::smoke` counts on 4 by 4 frames under this name.
    save_sheet(folder, "smoke", 4, 64, [](Vec2 at, int, float time) { return smoke(at, time); });
    save_sheet(folder, "lightning_new03", 4, 64,
               [](Vec2 at, int number, float) { return Color{1, 1, 1, lightning(at, number, 1, 0.06f)}; });
    // Nine frames. The 50 keeps their dice apart from those of the sheet above, which uses 0 to
    // 15.
    save_sheet(folder, "eff_lightning11", 3, 64,
               [](Vec2 at, int number, float) { return Color{1, 1, 1, lightning(at, number + 50, 2, 0.045f)}; });
}

}  // namespace assets
