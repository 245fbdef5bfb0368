#include "assets/maps/props.h"

#include "assets/kit/forms.h"
#include "assets/kit/solid.h"

namespace maps {

using namespace colors;

namespace {

const Paint ROPE{"#a58a5e"_color, "#d8c08d"_color};
const Paint IRON{"#4d4550"_color, "#8a8590"_color};

}  // namespace

Shape barrel() {
    Shape shape =
        lathe({{0, 0}, {3, 0}, {3.8f, 3}, {3.9f, 4.5f}, {3.8f, 6}, {3, 9}, {2.5f, 9}, {2.5f, 8.4f}, {0, 8.4f}}, 10);
    shape = toned(shape, WOOD, 0.3f, 0.8f);
    for (float high : {2.f, 7.f}) {
        shape.add(lathe({{3.5f, high - 0.45f}, {3.75f, high - 0.45f}, {3.75f, high + 0.45f}, {3.5f, high + 0.45f}}, 10)
                      .paint(IRON));
    }
    return shape;
}

Shape crate(float size) {
    float h = size / 2;
    Shape shape = toned(box({size * 0.94f, size * 0.94f, size * 0.94f}), WOOD, 0.2f, 0.5f);
    for (float x : {-h, h}) {
        for (float z : {-h, h}) {
            shape.add(beam({x, -h, z}, {x, h, z}, size * 0.14f, WOOD));
        }
        for (float y : {-h, h}) {
            shape.add(beam({-h, y, x}, {h, y, x}, size * 0.14f, WOOD));
            shape.add(beam({x, y, -h}, {x, y, h}, size * 0.14f, WOOD));
        }
    }
    return shape.move({0, h, 0});
}

Shape sack() {
    Shape shape = lathe({{0, 0}, {2.8f, 0}, {3.4f, 1.6f}, {2.9f, 4.2f}, {1, 5.4f}, {1.6f, 6.4f}, {0, 6.2f}}, 8);
    return toned(shape.rough(0.3f, 3), PAPER, 0.1f, 0.7f);
}

Shape jar(float height, Paint paint) {
    std::vector<Vec2> outline{{0, 0},     {0.28f, 0}, {0.5f, 0.3f},  {0.48f, 0.55f}, {0.26f, 0.82f},
                              {0.34f, 1}, {0.24f, 1}, {0.2f, 0.85f}, {0, 0.8f}};
    for (Vec2& p : outline) {
        p = p * height;
    }
    return toned(lathe(outline, 10), paint, 0.1f, 0.9f);
}

Shape bucket() {
    Shape shape =
        toned(lathe({{0, 0}, {1.5f, 0}, {2, 3.6f}, {1.7f, 3.6f}, {1.5f, 2.6f}, {0, 2.6f}}, 8), WOOD, 0.3f, 0.8f);
    return shape.add(tube(curve({{-1.9f, 3.4f, 0}, {0, 5.2f, 0}, {1.9f, 3.4f, 0}}, 5), {0.2f}, 4).paint(IRON));
}

Shape bench(float width) {
    Shape shape = toned(box({width, 1.1f, 5}, 0.25f).move({0, 5, 0}), WOOD, 0.5f, 0.8f);
    for (float x : {-0.38f, 0.38f}) {
        shape.add(toned(box({1.4f, 4.6f, 4}, 0.2f).move({x * width, 2.3f, 0}), OLD_WOOD, 0.2f, 0.6f));
    }
    return shape;
}

Shape stool() {
    Shape shape = toned(cylinder(2.4f, 1, 8, 0.2f).move({0, 5, 0}), BRICK, 0.5f, 0.8f);
    for (int i = 0; i < 3; ++i) {
        float a = float(i) * TAU / 3;
        Vec3 way{std::sin(a), 0, std::cos(a)};
        shape.add(beam(way * 2.4f, way * 1.4f + Vec3{0, 5, 0}, 0.7f));
    }
    return shape;
}

Shape flower_pot(Dice& dice) {
    Shape shape = jar(4.2f);
    Paint petals = dice.pick({Paint("#e46a4a"_color, "#ffb07a"_color), Paint("#c98ad0"_color, "#f0d0f4"_color),
                              Paint("#e8b13c"_color, "#ffe79a"_color)});
    for (int i = 0; i < 7; ++i) {
        Vec2 off = dice.in_circle(2);
        shape.add(ball(1.25f, 1)
                      .scale({1, 0.8f, 1})
                      .move({off.x, dice.real(5, 6.4f), off.y})
                      .paint(petals)
                      .tone([](Vec3 at, Vec3) { return (at.y - 4.6f) / 2.4f; }));
    }
    return shape.add(
        toned(ball(2.2f, 2).scale({1, 0.6f, 1}).move({0, 4.6f, 0}), {"#4c7c4a"_color, "#93b65a"_color}, 0.1f, 0.9f));
}

Shape pumpkin(float size) {
    Shape shape = ball(size, 2).form([&](Vec3 p) {
        float ribs = 1 + 0.09f * std::cos(8 * std::atan2(p.x, p.z));
        return Vec3{p.x * ribs, p.y * 0.72f + size * 0.66f, p.z * ribs};
    });
    shape = toned(shape, {"#c0632f"_color, "#f2a24e"_color}, 0.1f, 0.9f);
    return shape.add(beam({0, size * 1.2f, 0}, {size * 0.2f, size * 1.75f, 0}, size * 0.22f, {"#5e7a42"_color}));
}

Shape log_pile(Dice& dice) {
    Shape shape;
    for (int row = 0; row < 3; ++row) {
        for (int i = 0; i < 5 - row; ++i) {
            float r = dice.real(1.4f, 1.7f);
            Shape log = cylinder(r, dice.real(13, 15), 7).turn({0, 0, 90}).move({7, 0, 0}).paint(OLD_WOOD);
            for (Face& face : log.faces) {
                if (std::abs(log.normal(face).x) > 0.9f) {
                    face.paint = Paint("#c99a68"_color, "#e8c493"_color);
                }
            }
            float tone = dice.real(0.3f, 0.7f);
            shape.add(log.tone([&](Vec3, Vec3) { return tone; })
                          .move({0, 1.6f + float(row) * 2.7f, (float(i) - float(4 - row) / 2) * 3.3f}));
        }
    }
    return shape;
}

// Sheaves in layers around a pole: the ends of each lie ragged over the one below.
Shape haystack(Dice& dice) {
    constexpr int AROUND = 14;
    struct Layer {
        float low, wide, high, narrow;
    };
    Shape shape;
    for (Layer layer : {Layer{0.4f, 9.4f, 6, 7}, Layer{4.4f, 8.6f, 9.6f, 5.2f}, Layer{8, 6.8f, 13, 3},
                        Layer{11.4f, 4.6f, 17, 0.7f}}) {
        std::vector<std::vector<Vec3>> rings(4);
        std::vector<float> tones;
        for (int i = 0; i < AROUND; ++i) {
            float angle = TAU * float(i) / AROUND, out = dice.real(0.94f, 1.06f),
                  drop = i % 2 ? 1.5f : dice.real(-0.2f, 0.5f);
            Vec3 way{std::sin(angle), 0, std::cos(angle)};
            rings[0].push_back(way * (layer.wide * 0.8f) + Vec3{0, layer.low + 1.2f, 0});
            rings[1].push_back(way * (layer.wide * out) + Vec3{0, layer.low - drop, 0});
            rings[2].push_back(way * (mix(layer.wide, layer.narrow, 0.4f) * out) +
                               Vec3{0, mix(layer.low, layer.high, 0.55f), 0});
            rings[3].push_back(way * layer.narrow + Vec3{0, layer.high, 0});
            tones.push_back(dice.real(-0.12f, 0.12f));
        }
        Shape sheaves = loft(rings, false).crease(60).paint(THATCH);
        for (size_t i = 0; i < sheaves.points.size(); ++i) {
            constexpr std::array TONES{0.f, 0.75f, 0.5f, 0.18f};
            sheaves.points[i].tone = TONES[i / AROUND] + tones[i % AROUND] + layer.low * 0.015f;
        }
        shape.add(sheaves);
    }
    shape.add(ring(1.2f, 0.4f, 8, 4).move({0, 16.2f, 0}).paint(BRICK));
    return shape.add(beam({0, 14, 0}, {0.6f, 21, 0}, 0.8f));
}

Shape basket(Dice& dice, Paint content) {
    Shape shape = toned(lathe({{0, 0}, {2.2f, 0}, {3.2f, 3}, {2.8f, 3}, {2.4f, 2.2f}, {0, 2.2f}}, 9), ROPE, 0.1f, 0.8f);
    for (int i = 0; i < 9; ++i) {
        Vec2 off = dice.in_circle(2);
        shape.add(ball(1.1f, 1).move({off.x, dice.real(2.5f, 3.4f), off.y}).paint(content).tone([](Vec3 at, Vec3) {
            return (at.y - 2) / 2.2f;
        }));
    }
    return shape;
}

Shape cart(Dice& dice) {
    Shape shape = toned(box({12, 1, 18}, 0.2f).move({0, 6, 0}), WOOD, 0.5f, 0.7f);
    for (float side : {-1.f, 1.f}) {
        shape.add(toned(box({0.9f, 4, 18}, 0.2f).move({side * 5.8f, 8, 0}), WOOD, 0.3f, 0.9f));
        shape.add(beam({side * 4, 6, 8}, {side * 3.4f, 4.5f, 21}, 1));
        Shape wheel = ring(4.4f, 0.7f, 10, 4).turn({0, 0, 90}).paint(OLD_WOOD);
        for (int i = 0; i < 4; ++i) {
            float a = float(i) * PI / 4;
            Vec3 way{0, std::sin(a) * 4.3f, std::cos(a) * 4.3f};
            wheel.add(beam(-way, way, 0.7f));
        }
        shape.add(wheel.move({side * 7.2f, 4.9f, -2}));
    }
    shape.add(toned(box({12, 4, 0.9f}, 0.2f).move({0, 8, -8.8f}), WOOD, 0.3f, 0.9f));
    for (int i = 0; i < 5; ++i) {
        shape.add(pumpkin(dice.real(1.8f, 2.6f)).move({dice.real(-3.5f, 3.5f), 6.4f, dice.real(-6.5f, 6.5f)}));
    }
    return shape;
}

Shape signpost() {
    Shape shape = beam({0, -1, 0}, {0, 17, 0}, 1.3f);
    float turn = 0;
    for (float high : {14.5f, 11.f}) {
        Shape board = plate({{-1, -1.3f}, {7, -1.3f}, {9, 0}, {7, 1.3f}, {-1, 1.3f}}, 0.7f, 0.12f)
                          .paint(WOOD)
                          .tone([](Vec3, Vec3) { return 0.8f; });
        shape.add(board.move({0, 0, 0.9f}).turn({0, turn, 0}).move({0, high, 0}));
        turn += 130;
    }
    return shape;
}

Shape washing_line(float width, const std::vector<Color>& cloths, Dice& dice) {
    float half = width / 2, high = 17;
    Shape shape = beam({-half, -1, 0}, {-half, high + 1, 0}, 1.2f);
    shape.add(beam({half, -1, 0}, {half, high + 1, 0}, 1.2f));
    auto rope = [&](float x) { return high - 1.8f * (1 - x * x / half / half); };
    std::vector<Vec3> line;
    for (int i = 0; i <= 8; ++i) {
        float x = (float(i) / 4 - 1) * half;
        line.push_back({x, rope(x), 0});
    }
    shape.add(tube(line, {0.18f}, 4).paint(ROPE));
    float step = width / float(cloths.size());
    for (size_t i = 0; i < cloths.size(); ++i) {
        float left = -half + (float(i) + 0.12f) * step, wide = step * 0.76f, drop = dice.real(7.5f, 11),
              wind = dice.real(1, 2.4f);
        Shape cloth;
        for (int y = 0; y <= 4; ++y) {
            for (int x = 0; x <= 3; ++x) {
                float across = left + wide * float(x) / 3, down = float(y) / 4;
                float out = wind * down * down + 0.5f * std::sin(float(x) * 2 + float(i)) * down;
                cloth.add_point({across, rope(across) - drop * down, out}, 0.8f - 0.5f * down + 0.2f * float(x % 2));
            }
        }
        for (int y = 0; y < 4; ++y) {
            for (int x = 0; x < 3; ++x) {
                int a = y * 4 + x;
                cloth.add_face(a, a + 4, a + 5, a + 1);
            }
        }
        shape.add(cloth.thicken(0.15f).paint({cloths[i].darkened(0.2f), cloths[i].lightened(0.25f)}).crease(100));
    }
    return shape;
}

Shape boat() {
    std::vector<std::vector<Vec3>> rings;
    for (int i = 0; i <= 8; ++i) {
        float along = float(i) / 4 - 1, wide = 4.6f * std::sqrt(std::max(0.03f, 1 - std::pow(std::abs(along), 2.6f)));
        float lift = 5 * std::pow(std::abs(along), 3.f), z = along * 19;
        rings.push_back({{-wide, 4 + lift, z},
                         {-wide * 0.8f, 1.2f + lift * 0.8f, z},
                         {0, lift * 0.7f, z},
                         {wide * 0.8f, 1.2f + lift * 0.8f, z},
                         {wide, 4 + lift, z},
                         {wide * 0.84f, 4 + lift, z},
                         {wide * 0.6f, 2 + lift * 0.8f, z},
                         {0, 1.2f + lift * 0.7f, z},
                         {-wide * 0.6f, 2 + lift * 0.8f, z},
                         {-wide * 0.84f, 4 + lift, z}});
    }
    Shape shape = toned(loft(rings), {"#7d4f3a"_color, "#c88a58"_color}, 0.1f, 0.9f);
    for (float z : {-6.f, 5.f}) {
        shape.add(toned(box({7.5f, 0.7f, 2.4f}, 0.15f).move({0, 3.2f, z}), WOOD, 0.7f, 0.9f));
    }
    return shape;
}

Shape kite(Paint paint, Paint other) {
    // Like a star with a round tail, as they are flown in the dry season.
    Shape shape;
    std::vector<Vec2> outline;
    for (int i = 0; i < 10; ++i) {
        float a = float(i) * TAU / 10, r = i % 2 ? 5.5f : (i == 5 ? 9.f : 11.f);
        outline.push_back(Vec2{-std::sin(a), std::cos(a)} * r);
    }
    shape = plate(outline, 0.4f).paint(paint).tone([](Vec3 at, Vec3) { return 0.5f + at.y / 24; });
    shape.add(cylinder(3.6f, 0.7f, 12).turn({90, 0, 0}).move({0, 0, 0.3f}).paint(other));
    std::vector<Vec3> tail;
    for (int i = 0; i <= 14; ++i) {
        float t = float(i);
        tail.push_back({1.6f * std::sin(t * 0.9f) * (0.3f + t * 0.1f), -8 - t * 3, t * 0.9f});
    }
    return shape.add(ribbon(tail, {1.2f, 1.6f, 1.4f, 0.6f}, {0, 0, 1}, 1).thicken(0.1f).paint(other));
}

Shape fence() {
    Shape shape = toned(box({1.5f, 10, 1.5f}).move({-6, 4, 0}), WOOD, 0.1f, 0.8f);
    for (float high : {3.6f, 6.8f}) {
        shape.add(toned(box({12.6f, 1.1f, 0.8f}).move({0, high, 0}), WOOD, 0.4f, 0.8f));
    }
    return shape;
}

Thing lantern_post() {
    Shape post =
        toned(lathe({{0, -1}, {1.6f, -1}, {1.5f, 1.5f}, {0.8f, 2.4f}, {0.65f, 24}, {0, 24.6f}}, 7), BRICK, 0.1f, 0.7f);
    post.add(
        tube(curve({{0, 21.5f, 0}, {0, 25, 1.4f}, {0, 25.5f, 4.2f}, {0, 24.4f, 5}}, 6), {0.5f, 0.35f}, 5).paint(BRICK));
    return Thing(post).add(lantern(2.6f), Placement::moved({0, 24.6f, 4.8f}));
}

Thing well() {
    Shape shape = lathe({{0, -1}, {7, -1}, {7, 5.6f}, {7.5f, 5.8f}, {7.5f, 7}, {5.2f, 7}, {5.2f, 1}, {0, 1}}, 14);
    shape.paint(STONE).tone(
        [](Vec3 at, Vec3 n) { return 0.2f + at.y * 0.07f + 0.2f * n.y + 0.25f * noise(at * 0.45f); });
    shape.paint("#2f747c"_color, Solid::drum({0, 1, 0}, 5.1f, 0.3f));
    for (float side : {-1.f, 1.f}) {
        shape.add(beam({side * 6.3f, 6, 0}, {side * 6.3f, 21, 0}, 1.5f));
    }
    shape.add(beam({-7, 17, 0}, {7, 17, 0}, 1.3f, WOOD));
    shape.add(tube({{0.5f, 17, 0}, {0.5f, 11, 0}}, {0.2f}, 4).paint(ROPE))
        .add(bucket(), Placement::moved({0.5f, 6.5f, 0}));
    Dice dice("well");
    Roof roof{.length = 20, .span = 17, .rise = 8, .paint = TEAL_TILES, .tile = 5, .finials = false};
    return shape.add(roof.shape(dice).move({0, 19.5f, 0}));
}

}  // namespace maps
