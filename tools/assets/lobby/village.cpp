#include "assets/lobby/keyart.h"

#include <algorithm>
#include <cmath>

namespace lobby {
namespace {

// Things that stand in the valley; the further down in the picture, the nearer and larger.
struct Thing {
    enum Kind { HOUSE, HALL, TREE, LAMP };
    Kind kind;
    Vec2 foot;
    int variant = 0;
};

float scale_at(float y) { return (y - HORIZON + 36) / 225; }

// ---- houses, a hundred wide

void draw_roof(Sketch& sketch, Vec2 middle, Vec2 half, Color tiles, Color light) {
    // The slopes hang through a little, and the eaves turn up.
    auto edge = [&](float side) {
        std::vector<Vec2> points;
        for (float t : {0.f, 0.15f, 0.4f, 0.7f, 1.f}) {
            float out = half.x * (0.52f + 0.48f * std::pow(t, 1.5f));
            points.push_back(middle + Vec2{side * out, half.y * t - (t == 1 ? half.y * 0.05f : 0)});
        }
        return points;
    };
    std::vector<Vec2> outline = edge(-1), right = edge(1);
    outline.insert(outline.end(), right.rbegin(), right.rend());
    sketch.shape(outline, Fill::down(tiles.lightened(0.16f), tiles.darkened(0.22f)));
    for (float t : {0.3f, 0.55f, 0.8f}) {
        float out = half.x * (0.5f + 0.46f * std::pow(t, 1.5f)), y = middle.y + half.y * t;
        sketch.line({{middle.x - out, y}, {middle.x, y + 1}, {middle.x + out, y}}, tiles.darkened(0.45f).faded(0.35f),
                    1.3f);
    }
    float ridge = half.x * 0.52f;
    sketch.line({middle + Vec2{-ridge - 7, -5}, middle + Vec2{-ridge + 4, 0}, middle + Vec2{ridge - 4, 0},
                 middle + Vec2{ridge + 7, -5}},
                light, 3);
}

void draw_window(Sketch& sketch, Sketch& lights, Vec2 middle, Vec2 half, Color shutters) {
    Rect pane{middle.x - half.x, middle.y - half.y, half.x * 2, half.y * 2};
    for (float side : {-1.f, 1.f}) {
        float x = side < 0 ? pane.x - half.x * 0.85f : pane.right();
        sketch.box({x, pane.y, half.x * 0.85f, pane.h}, shutters, 1);
    }
    sketch.box(pane.grown(1.4f), "#6d4831"_color, 1);
    lights.box(pane, Fill::down("#ffd27a"_color, "#ffb252"_color), 1);
    sketch.box(pane, "#ffc46a"_color, 1);
}

void draw_house(Sketch& sketch, Sketch& lights, const Hour& hour, const Thing& thing) {
    const Color roofs[] = {"#d0683f"_color, "#c45a3c"_color, "#da7c48"_color, "#4d8c87"_color};
    Color tiles = roofs[thing.variant % 4], shutters = thing.variant % 2 ? "#4d8c87"_color : "#a8573f"_color;
    Color light = hour.glow.faded(0.9f);
    bool tall = thing.kind == Thing::HALL;
    float wall = tall ? 66 : 44;

    sketch.shape({{-46, 0}, {46, 0}, {66, 30}, {-26, 30}}, Color{0.2f, 0.14f, 0.24f, 0.26f});
    sketch.box({-47, -7, 94, 9}, "#a4968a"_color, 2);
    sketch.box({-44, -wall - 6, 88, wall}, Fill::down("#c9a98e"_color, "#f2dfc0"_color));
    for (float x : {-43.f, -15.f, 13.f, 41.f}) {
        sketch.box({x - 1.6f, -wall - 6, 3.2f, wall}, "#7d5640"_color);
    }
    if (tall) {
        draw_roof(sketch, {0, -46}, {62, 13}, tiles, "#00000000"_color);
        draw_window(sketch, lights, {0, -58}, {6, 7}, shutters);
        draw_window(sketch, lights, {-28, -58}, {5, 6}, shutters);
        draw_window(sketch, lights, {28, -58}, {5, 6}, shutters);
    }
    draw_window(sketch, lights, {-29, -25}, {6, 8}, shutters);
    draw_window(sketch, lights, {27, -25}, {6, 8}, shutters);
    sketch.box({-8.5f, -30, 15, 25}, "#6d4831"_color, 2);
    lights.box({-6.5f, -28, 11, 22}, Fill::down("#ffcf78"_color, "#f0953f"_color), 2);
    draw_roof(sketch, {0, -wall - (tall ? 42 : 46.f)}, {66, tall ? 44.f : 48.f}, tiles, light);
    sketch.box({18, -wall - 52, 9, 18}, Fill::down("#b9a594"_color, "#8f7b70"_color), 1);
}

// ---- trees, a hundred high

void draw_tree(Sketch& sketch, const Hour& hour, const Thing& thing) {
    const Color crowns[] = {"#6f9a52"_color, "#5c8a50"_color, "#86a552"_color, "#e07a4c"_color, "#a890cc"_color};
    Color crown = crowns[thing.variant % 5];
    Dice dice("tree" + std::to_string(int(thing.foot.x)));
    sketch.oval({14, 6}, {44, 9}, Color{0.2f, 0.14f, 0.24f, 0.25f});
    sketch.shape({{-5, 0}, {5, 0}, {3, -42}, {-3, -42}}, "#6b4a3a"_color);
    struct Puff {
        Vec2 at;
        float size;
    };
    const Puff puffs[] = {{{-22, -46}, 23}, {{22, -48}, 24}, {{0, -42}, 24},
                          {{-12, -68}, 25}, {{14, -70}, 24}, {{0, -84}, 19}};
    for (const Puff& puff : puffs) {
        Vec2 at = puff.at + dice.in_circle(3);
        sketch.oval(at, {puff.size, puff.size * 0.9f}, Fill::down(crown.lightened(0.1f), crown.darkened(0.34f)));
    }
    for (size_t i = 3; i < std::size(puffs); ++i) {
        Vec2 at = puffs[i].at + Vec2{-2, -7};
        sketch.oval(at, {puffs[i].size * 0.7f, puffs[i].size * 0.5f}, mix(crown, hour.glow, 0.5f).faded(0.5f));
    }
}

void draw_lamp(Sketch& sketch, Sketch& lights) {
    sketch.line({{0, 0}, {0, -46}, {9, -50}}, "#5b4038"_color, 2.4f);
    sketch.oval({9, -40}, {6.5f, 8}, "#ffb85c"_color);
    lights.oval({9, -40}, {6.5f, 8}, Fill::down("#ffe7a8"_color, "#ff9f45"_color));
}

void draw_lantern_string(Sketch& sketch, Sketch& lights, Vec2 from, Vec2 to, float size) {
    constexpr int COUNT = 7;
    auto at = [&](float t) { return mix(from, to, t) + Vec2{0, 4 * size * 5 * t * (1 - t)}; };
    sketch.line({at(0), at(0.25f), at(0.5f), at(0.75f), at(1)}, "#4a3540"_color.faded(0.8f), size * 0.22f);
    for (int i = 1; i < COUNT; ++i) {
        Vec2 middle = at(float(i) / COUNT) + Vec2{0, size * 1.1f};
        const Color papers[] = {"#ffca6e"_color, "#ff8d5c"_color, "#ffe3a0"_color};
        sketch.oval(middle, {size * 0.85f, size}, papers[i % 3]);
        lights.oval(middle, {size * 0.85f, size}, papers[i % 3]);
    }
}

std::vector<Thing> things() {
    std::vector<Thing> all{
        {Thing::HALL, {500, 812}, 0},   {Thing::HOUSE, {390, 780}, 1},  {Thing::HOUSE, {590, 764}, 2},
        {Thing::HOUSE, {300, 850}, 3},  {Thing::HOUSE, {430, 896}, 0},  {Thing::HOUSE, {240, 790}, 2},
        {Thing::HOUSE, {470, 738}, 1},  {Thing::HOUSE, {690, 732}, 0},  {Thing::HOUSE, {360, 728}, 3},
        {Thing::HOUSE, {1180, 772}, 2}, {Thing::HOUSE, {1320, 806}, 0}, {Thing::HOUSE, {1230, 872}, 1},
        {Thing::HOUSE, {1470, 772}, 3}, {Thing::HOUSE, {1095, 736}, 0}, {Thing::HOUSE, {1390, 742}, 1},
        {Thing::LAMP, {590, 850}, 0},   {Thing::LAMP, {855, 842}, 0},   {Thing::LAMP, {1120, 860}, 0},
        {Thing::LAMP, {800, 770}, 0},   {Thing::LAMP, {1075, 790}, 0},
    };
    Dice dice("trees of the valley");
    for (int i = 0; i < 120; ++i) {
        float y = 700 + 330 * std::pow(dice.real(), 1.4f);
        Vec2 foot{dice.real(-40, 2440), y};
        bool on_water = std::abs(foot.x - 980) < 120 + (y - 700) * 0.75f;
        bool in_view = foot.x > 560 && foot.x < 1420 && foot.y > 800;
        bool on_house = std::ranges::any_of(all, [&](const Thing& other) {
            return other.kind <= Thing::HALL && std::abs(other.foot.x - foot.x) < 95 * scale_at(other.foot.y) &&
                   foot.y > other.foot.y - 10 && foot.y < other.foot.y + 70;
        });
        if (!on_water && !on_house && !in_view) {
            all.push_back({Thing::TREE, foot, dice.chance(0.12f) ? 3 + dice.integer(0, 1) : dice.integer(0, 2)});
        }
    }
    std::ranges::sort(all, {}, [](const Thing& thing) { return thing.foot.y; });
    return all;
}

// Colours of the hour, and of the air between.
void lay_in_light(Painting& art, const Painting& drawn, const Hour& hour) {
    art.change([&](Vec2 at, Color there) {
        Color color = drawn.at(at);
        if (color.a <= 0) {
            return there;
        }
        float depth = std::clamp((at.y * ART.y - HORIZON) / 320, 0.f, 1.f);
        Vec2 to_sun = normalized(hour.sun - at * ART) * (1 + 3 * depth) / ART;
        float rim = std::clamp(color.a - drawn.at(at + to_sun).a, 0.f, 1.f);
        Color lit = color * mix(hour.shade, hour.light, 0.35f);
        lit = mix(lit, hour.glow, rim * 0.7f);
        lit = mix(lit, hour.haze, 0.5f * std::exp(-depth * 2.6f));
        return lit.with_alpha(color.a).over(there);
    });
}

}  // namespace

// Lamps are seen through their own glow.
void add_lights(Painting& art, Painting lights, float strength) {
    Painting near = lights, far = lights;
    near.blur(0.004f);
    far.blur(0.02f);
    art.change([&](Vec2 at, Color there) {
        auto add = [&](const Painting& from, float share) {
            Color c = from.at(at);
            there = {there.r + c.r * c.a * share, there.g + c.g * c.a * share, there.b + c.b * c.a * share, 1};
        };
        add(far, 0.9f * strength);
        add(near, 0.6f * strength);
        Color lamp = lights.at(at);
        return mix(there, lamp.with_alpha(1), lamp.a * std::min(1.f, strength));
    });
}

void paint_village(Painting& art, const Hour& hour) {
    Sketch sketch(ART), lights(ART);
    for (const Thing& thing : things()) {
        float scale = scale_at(thing.foot.y);
        sketch.push(thing.foot, scale);
        lights.push(thing.foot, scale);
        switch (thing.kind) {
            case Thing::HOUSE:
            case Thing::HALL:
                draw_house(sketch, lights, hour, thing);
                break;
            case Thing::LAMP:
                draw_lamp(sketch, lights);
                break;
            default:
                draw_tree(sketch, hour, thing);
        }
        sketch.pop();
        lights.pop();
    }
    draw_lantern_string(sketch, lights, {430, 800}, {590, 792}, 5);
    draw_lantern_string(sketch, lights, {340, 842}, {480, 848}, 6);
    draw_lantern_string(sketch, lights, {1120, 806}, {1320, 795}, 5);
    draw_lantern_string(sketch, lights, {1230, 812}, {1400, 770}, 4);
    lay_in_light(art, sketch.paint(), hour);
    add_lights(art, lights.paint(), hour.lanterns);
}

}  // namespace lobby
