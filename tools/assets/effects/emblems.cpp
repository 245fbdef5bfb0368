// Signs above a head: cream outline, one strong colour, readable at the size of a thumb nail.
#include "assets/effects/effects.h"
#include "assets/kit/forms.h"
#include "assets/kit/outline.h"
#include "assets/kit/painting.h"
#include "assets/kit/webp.h"

namespace assets {
namespace {

constexpr Color CREAM = "#fff8e4"_color, INK = "#4a3040"_color;

// One filled shape of the sign, in places from -1 to 1 with y down.
struct Ink {
    std::vector<Vec2> line;
    // The number of widths need not match the points: the quill of up_feather has three points and
    // two widths.
    std::vector<float> widths;  // none: the line is the border of an area
    Color color;
};

float distance_to(const Ink& ink, Vec2 at) {
    return ink.widths.empty() ? outline_distance(ink.line, at) : stroke_distance(ink.line, ink.widths, at);
}

// Goes over the inks twice for a place: the smallest distance to them gives outline and
// background, then the fills are laid on top in list order. A later ink hides earlier ones, so
// details such as pages and pupils must come last.
void save(const Folder& folder, const char* name, const std::vector<Ink>& inks) {
    Painting picture(96, 96);
    picture.fill([&](Vec2 at) {
        // With places from 0 to 1 coming in, this gives -1.06 to 1.06: a small margin around the
        // shapes, and pixels 2.12 / 96, about 0.022, wide.
        Vec2 place = (at * 2 - Vec2{1, 1}) * 1.06f;
        float nearest = 10;
        for (const Ink& ink : inks) {
            nearest = std::min(nearest, distance_to(ink, place));
        }
        // The outline runs around the shapes taken together, so no line parts those that touch. It
        // is cream up to a distance of 0.09, dark from 0.12, and fades away between 0.15 and 0.19.
        Color color = mix(CREAM, INK, smooth_step(0.09f, 0.12f, nearest));
        color.a = smooth_step(0.19f, 0.15f, nearest);
        for (const Ink& ink : inks) {
            // Distances are below 0 inside. The edge goes from nothing at 0.02 outside to full at
            // 0.02 inside, about two pixels, with half on the border itself.
            color = ink.color.faded(smooth_step(0.02f, -0.02f, distance_to(ink, place))).over(color);
        }
        return color;
    });
    save_webp(folder / "data/fx/efftex" / (std::string(name) + ".webp"), picture.image(), 90);
}

std::vector<Vec2> round(Vec2 middle, Vec2 radii, float from = 0, float to = 360) {
    std::vector<Vec2> line;
    // Both ends count, which makes 25 points: a full turn closes by repeating its first one, while
    // a part of a turn stays open as a stroke. As y points down, angles run clockwise from the
    // right, and 90 is the lowest point.
    for (int i = 0; i <= 24; ++i) {
        float angle = radians(mix(from, to, float(i) / 24));
        line.push_back(middle + Vec2{std::cos(angle) * radii.x, std::sin(angle) * radii.y});
    }
    return line;
}

std::vector<Vec2> blob(const std::vector<Vec2>& through) { return curve(through, int(through.size()) * 6, true); }

void make_lotus(const Folder& folder) {
    std::vector<Ink> lotus;
    // Outer petals come first and the upright one last, so that it lies in front of its
    // neighbours.
    for (float lean : {-62.f, 62.f, -32.f, 32.f, 0.f}) {
        // For a lean of 0, up is (0, -1), and the petal reaches from the root at y = 0.55 to 0.55
        // - 1.15 = -0.6.
        Vec2 up{std::sin(radians(lean)), -std::cos(radians(lean))}, side{up.y, -up.x}, root{0, 0.55f};
        Color color = lean == 0 ? "#ffd0e0"_color : std::abs(lean) < 50 ? "#ff9fc0"_color : "#ec6f9c"_color;
        Vec2 belly = root + up * 0.6f;
        lotus.push_back({blob({root, belly + side * 0.24f, root + up * 1.15f, belly - side * 0.24f}), {}, color});
    }
    save(folder, "up_lotus", lotus);
}

// What happened to somebody: quests, lessons, crafts, treasure.
void make_news(const Folder& folder) {
    constexpr Color GOLDEN = "#f5a623"_color, GREENISH = "#45b35c"_color, BLUISH = "#3d8fe8"_color;
    // The dot below is a stroke of almost no length, 0.02, so its width alone gives it a shape.
    save(folder, "sign_quest",
         {{{{0, -0.7f}, {0, 0.2f}}, {0.2f, 0.1f}, GOLDEN}, {{{0, 0.6f}, {0, 0.62f}}, {0.14f}, GOLDEN}});
    save(folder, "sign_done", {{{{-0.55f, 0.05f}, {-0.15f, 0.5f}, {0.6f, -0.5f}}, {0.15f}, GREENISH}});
    // The pages start 0.04 to either side of the middle, so a blue strip 0.08 wide stays between
    // them as the spine.
    save(folder, "sign_book",
         {{{{-0.75f, -0.45f}, {0, -0.3f}, {0.75f, -0.45f}, {0.75f, 0.45f}, {0, 0.6f}, {-0.75f, 0.45f}}, {}, BLUISH},
          {{{-0.6f, -0.3f}, {-0.04f, -0.18f}, {-0.04f, 0.44f}, {-0.6f, 0.32f}}, {}, CREAM},
          {{{0.6f, -0.3f}, {0.04f, -0.18f}, {0.04f, 0.44f}, {0.6f, 0.32f}}, {}, CREAM}});
    save(folder, "sign_hammer",
         {{{{-0.45f, 0.7f}, {0.25f, -0.2f}}, {0.1f}, "#a8683c"_color},
          {{{-0.2f, -0.62f}, {0.1f, -0.8f}, {0.75f, -0.05f}, {0.48f, 0.22f}}, {}, "#7d8a9c"_color}});
    save(folder, "sign_heart",
         {{blob({{0, 0.68f},
                 {-0.68f, 0},
                 {-0.6f, -0.5f},
                 {-0.22f, -0.58f},
                 {0, -0.28f},
                 {0.22f, -0.58f},
                 {0.6f, -0.5f},
                 {0.68f, 0}}),
           {},
           "#f0506c"_color}});
    // A bundle with a ribbon.
    save(folder, "sign_treasure",
         {{blob({{-0.68f, 0.4f},
                 {-0.5f, -0.1f},
                 {0, -0.25f},
                 {0.5f, -0.1f},
                 {0.68f, 0.4f},
                 {0.35f, 0.72f},
                 {-0.35f, 0.72f}}),
           {},
           GOLDEN},
          {{{-0.4f, -0.6f}, {0, -0.25f}, {0.4f, -0.6f}}, {0.1f, 0.13f, 0.1f}, GOLDEN},
          {{{-0.25f, -0.22f}, {0.25f, -0.22f}}, {0.1f}, "#e23c4e"_color}});
}

}  // namespace

// Other steps ask for these pictures by name: blessings put "up_" before theirs, events and marks
// spell out "sign_". A name changed here must change there too.
void make_emblems(const Folder& folder) {
    constexpr Color GOLDEN = "#f5a623"_color, REDDISH = "#ea4a3c"_color, GREENISH = "#45b35c"_color;
    constexpr Color BLUISH = "#3d8fe8"_color, VIOLET = "#8a5bd6"_color;
    save(folder, "up_shield",
         {{{{-0.6f, -0.6f}, {0, -0.75f}, {0.6f, -0.6f}, {0.55f, 0.15f}, {0, 0.75f}, {-0.55f, 0.15f}}, {}, GOLDEN},
          {{{0, -0.5f}, {0, 0.45f}}, {0.07f, 0.04f}, CREAM}});
    // The lower corners of the snow lie on the slopes, so that it does not stick out: at x = 0.42
    // the right slope is at about y = -0.23.
    save(folder, "up_peak",
         {{{{-0.78f, 0.55f}, {-0.25f, -0.3f}, {-0.02f, 0}, {0.25f, -0.6f}, {0.78f, 0.55f}}, {}, "#b07a48"_color},
          {{{0.25f, -0.6f}, {0.42f, -0.24f}, {0.25f, -0.32f}, {0.08f, -0.22f}}, {}, CREAM}});
    save(
        folder, "up_eye",
        {{blob({{-0.8f, 0}, {-0.35f, -0.38f}, {0.35f, -0.38f}, {0.8f, 0}, {0.35f, 0.38f}, {-0.35f, 0.38f}}), {}, CREAM},
         {round({0, 0}, {0.34f, 0.34f}), {}, GREENISH},
         {round({0, 0}, {0.15f, 0.17f}), {}, INK}});
    save(folder, "up_flame",
         {{blob({{0, 0.72f},
                 {-0.52f, 0.35f},
                 {-0.42f, -0.15f},
                 {-0.12f, -0.4f},
                 {-0.02f, -0.8f},
                 {0.32f, -0.35f},
                 {0.52f, 0.1f},
                 {0.42f, 0.52f}}),
           {},
           REDDISH},
          {blob({{0, 0.6f}, {-0.24f, 0.35f}, {0, -0.1f}, {0.24f, 0.35f}}), {}, "#ffc83d"_color}});
    save(folder, "up_aim",
         {{round({0, 0}, {0.5f, 0.5f}), {0.1f}, BLUISH},
          {{{0, -0.8f}, {0, -0.25f}}, {0.08f}, BLUISH},
          {{{0, 0.8f}, {0, 0.25f}}, {0.08f}, BLUISH},
          {{{-0.8f, 0}, {-0.25f, 0}}, {0.08f}, BLUISH},
          {{{0.8f, 0}, {0.25f, 0}}, {0.08f}, BLUISH}});
    save(folder, "up_feather",
         {{blob({{-0.45f, 0.5f}, {-0.38f, -0.1f}, {0.05f, -0.62f}, {0.6f, -0.72f}, {0.5f, -0.1f}, {0, 0.4f}}),
           {},
           "#5cc8a8"_color},
          {{{-0.7f, 0.75f}, {-0.2f, 0.15f}, {0.4f, -0.5f}}, {0.07f, 0.04f}, CREAM}});
    save(folder, "up_hat",
         {{{{-0.42f, 0.3f}, {-0.48f, -0.65f}, {0.48f, -0.65f}, {0.42f, 0.3f}}, {}, VIOLET},
          {{{-0.75f, 0.4f}, {0.75f, 0.4f}}, {0.14f}, VIOLET},
          {{{-0.44f, 0.1f}, {0.44f, 0.1f}}, {0.09f}, "#ffc83d"_color}});
    // The arcs share one middle and narrow as they grow. At 35 degrees the widest reaches 0.72 up
    // and down; at 50 it would reach 0.96 and come close to the edge of the picture.
    save(folder, "up_roar",
         {{round({-0.6f, 0}, {0.45f, 0.45f}, -50, 50), {0.11f}, REDDISH},
          {round({-0.6f, 0}, {0.85f, 0.85f}, -45, 45), {0.11f}, REDDISH},
          {round({-0.6f, 0}, {1.25f, 1.25f}, -35, 35), {0.11f}, REDDISH}});
    save(folder, "up_flag",
         {{{{-0.5f, 0.8f}, {-0.5f, -0.75f}}, {0.08f}, "#8a5a38"_color},
          {blob({{-0.42f, -0.7f},
                 {0.1f, -0.6f},
                 {0.7f, -0.72f},
                 {0.55f, -0.3f},
                 {0.7f, 0.08f},
                 {0.1f, 0.15f},
                 {-0.42f, 0.05f}}),
           {},
           GOLDEN}});
    // The open arc from 110 to 190 degrees puts the gleam at the lower left.
    save(folder, "up_dew",
         {{blob({{0, -0.78f}, {0.3f, -0.15f}, {0.5f, 0.3f}, {0, 0.74f}, {-0.5f, 0.3f}, {-0.3f, -0.15f}}),
           {},
           "#4cc4e0"_color},
          {round({-0.05f, 0.25f}, {0.28f, 0.28f}, 110, 190), {0.06f}, CREAM}});
    make_lotus(folder);
    make_news(folder);
}

}  // namespace assets
