#include "assets/maps/plants.h"

#include "assets/kit/forms.h"
#include "assets/maps/leaves.h"

namespace maps {
namespace {

const Paint GRASS{"#7f9d55"_color, "#c3d27c"_color};

Vec3 away(float angle, float far, float high) { return {std::sin(angle) * far, high, std::cos(angle) * far}; }

// One blade of grass; its tip hangs outwards.
void add_blade(Shape& shape, Vec3 foot, float angle, float tall, float wide, float lean) {
    Vec3 side = away(angle + PI / 2, wide / 2, 0);
    int a = shape.add_point(foot - side, 0), b = shape.add_point(foot + side, 0);
    Vec3 half = foot + away(angle, lean * 0.3f, tall * 0.6f);
    int c = shape.add_point(half + side * 0.8f, 0.5f), tip = shape.add_point(foot + away(angle, lean, tall), 1);
    shape.add_face(a, b, c);
    shape.add_face(a, c, tip);
}

}  // namespace

Shape tuft(Dice& dice, Paint paint) {
    Shape shape;
    for (int i = 0; i < 5; ++i) {
        float angle = float(i) * 2.4f;
        add_blade(shape, away(angle, dice.real(0.3f, 1.6f), -0.2f), angle + dice.real(-0.5f, 0.5f),
                  dice.real(2.6f, 4.4f), 1.2f, dice.real(0.8f, 2));
    }
    return shape.paint(paint);
}

Shape tall_grass(Dice& dice, float reach) {
    constexpr float WIND = 1.1f;
    Shape shape, ears;
    // There are so many that each has to do with one triangle.
    auto add = [](Shape& to, Vec3 foot, float angle, float tall, float wide, float lean) {
        Vec3 side = away(angle + PI / 2 + 0.5f, wide / 2, 0);
        int a = to.add_point(foot - side, 0), b = to.add_point(foot + side, 0.15f);
        to.add_face(a, b, to.add_point(foot + away(angle, lean, tall), 1));
    };
    for (int i = 0; i < 17; ++i) {
        Vec2 at = dice.in_circle(reach);
        float tall = dice.real(4, 8) * (1 - 0.35f * length(at) / reach);
        Vec3 foot{at.x, -0.5f, at.y};
        add(shape, foot, WIND + dice.real(-0.9f, 0.9f), tall, 1.3f, tall * dice.real(0.2f, 0.5f));
        if (i % 4 == 0) {
            add(ears, foot, WIND, tall * 1.4f, 0.9f, tall * 0.6f);
        }
    }
    return shape.paint({"#7d9a4c"_color, "#d6d27c"_color}).add(ears.paint({"#a99a4e"_color, "#f3dc9a"_color}));
}

// Three leaves on each stalk, close to the ground, and a blossom here and there.
Shape clover(Dice& dice, float reach) {
    Shape shape, blossoms;
    for (int i = 0; i < 11; ++i) {
        Vec2 at = dice.in_circle(reach);
        float high = dice.real(0.7f, 1.7f), turn = dice.real(0, TAU), size = dice.real(1.1f, 1.6f);
        Vec3 stalk{at.x, high, at.y};
        for (int k = 0; k < 3; ++k) {
            float angle = turn + TAU * float(k) / 3;
            int middle = shape.add_point(stalk, 0.1f),
                left = shape.add_point(stalk + away(angle + 0.45f, size, 0.1f), 0.8f),
                right = shape.add_point(stalk + away(angle - 0.45f, size, 0.1f), 0.6f);
            shape.add_face(middle, right, left);
        }
        if (i % 6 == 0) {
            blossoms.add(
                lathe({{0.35f, 0}, {0.85f, 0.5f}, {0.55f, 1.15f}, {0, 1.35f}}, 6).move(stalk + Vec3{0, 0.7f, 0}));
        }
    }
    blossoms.tone([&](Vec3, Vec3 normal) { return 0.5f + 0.5f * normal.y; }).paint({"#d9a6c4"_color, "#fff2f4"_color});
    return shape.paint({"#4f8a4c"_color, "#a9cf7c"_color}).add(blossoms);
}

Shape rice_plant(Dice& dice) {
    Shape shape;
    for (int i = 0; i < 5; ++i) {
        float angle = float(i) * 2.4f;
        add_blade(shape, away(angle, 0.5f, 0), angle, dice.real(4, 5.6f), 0.95f, dice.real(1, 2.2f));
    }
    return shape.paint({"#6f9c42"_color, "#d3dc72"_color});
}

Shape flowers(Dice& dice, Paint petals, Paint heart) {
    Shape shape, heads;
    int count = dice.integer(4, 6);
    for (int i = 0; i < count; ++i) {
        Vec2 at = dice.in_circle(5);
        float tall = dice.real(2.2f, 4), size = dice.real(1.1f, 1.5f), turn = dice.real(0, TAU);
        Vec3 foot{at.x, -0.2f, at.y}, top{at.x, tall, at.y}, side = away(turn, 0.2f, 0);
        int a = shape.add_point(foot - side, 0), b = shape.add_point(foot + side, 0), c = shape.add_point(top, 0.6f);
        shape.add_face(a, b, c);
        a = shape.add_point(foot - side * 2, 0);
        b = shape.add_point(foot + side * 2, 0);
        shape.add_face(a, b, shape.add_point(foot + away(turn + 2, 1.4f, tall * 0.7f), 1));
        int middle = heads.add_point(top, 0.2f), first = middle + 1;
        for (int k = 0; k < 10; ++k) {
            int petal = k / 2;
            float half = k % 2 ? 0.36f : -0.36f;
            heads.add_point(top + away(turn + TAU * float(petal) / 5 + half, size * 1.05f, 0.35f), 1);
        }
        for (int k = 0; k < 10; k += 2) {
            heads.add_face(middle, first + k, first + k + 1).paint = petals;
        }
        int ring = int(heads.points.size());
        for (int k = 0; k < 3; ++k) {
            heads.add_point(top + away(turn + TAU * float(k) / 3, 0.6f, 0.45f), 0.7f);
        }
        heads.add_face(ring, ring + 1, ring + 2).paint = heart;
    }
    return shape.paint(GRASS).add(heads);
}

Shape fern(Dice& dice, Paint paint) {
    Shape shape;
    for (int i = 0; i < 7; ++i) {
        float angle = TAU * float(i) / 7 + dice.real(-0.2f, 0.2f), length = dice.real(5, 7.5f);
        shape.add(blade(
            curve({{0, 0, 0}, away(angle, length * 0.45f, length * 0.6f), away(angle, length, length * 0.35f)}, 3),
            {0.4f, 2.2f, 1.8f, 0.3f}, 0.4f));
    }
    return shape.paint(paint);
}

Shape reeds(Dice& dice) {
    Shape shape;
    for (int i = 0; i < 9; ++i) {
        Vec2 at = dice.in_circle(3.5f);
        add_blade(shape, {at.x, -3, at.y}, dice.real(0, TAU), dice.real(10, 15), 0.8f, dice.real(0.5f, 3));
    }
    shape.paint({"#5c8448"_color, "#bccb70"_color});
    for (int i = 0; i < 3; ++i) {
        Vec2 at = dice.in_circle(2.5f);
        float tall = dice.real(10, 12.5f);
        shape.add(tube({{at.x, -3, at.y}, {at.x, tall, at.y}}, {0.16f}, 3).paint({"#5c8448"_color}));
        shape.add(tube({{at.x, tall - 0.6f, at.y}, {at.x, tall + 2.6f, at.y}}, {0.6f}, 5)
                      .paint({"#6d4831"_color, "#9a6a45"_color}));
    }
    return shape;
}

Shape lily_pads(Dice& dice) {
    Shape shape;
    for (int i = 0; i < 5; ++i) {
        Vec2 at = dice.in_circle(9);
        float size = dice.real(2.6f, 4.4f), turn = dice.real(0, TAU), height = 0.25f + 0.06f * float(i);
        int middle = shape.add_point({at.x, height, at.y}, 0.25f), first = int(shape.points.size());
        for (int k = 0; k <= 9; ++k) {
            // A wedge is missing, as on every lotus leaf that floats.
            Vec3 edge = away(turn + (TAU - 0.55f) * float(k) / 9, size, height + 0.25f);
            shape.add_point(edge + Vec3{at.x, 0, at.y}, 0.8f);
        }
        for (int k = 0; k < 9; ++k) {
            shape.add_face(middle, first + k, first + k + 1).paint = Paint("#4f8a5a"_color, "#9cc878"_color);
        }
    }
    // One in bloom.
    Vec2 at = dice.in_circle(5);
    for (int ring = 0; ring < 2; ++ring) {
        for (int k = 0; k < 6; ++k) {
            float angle = TAU * (float(k) + 0.5f * float(ring)) / 6, out = ring ? 1.3f : 2.4f,
                  high = ring ? 3.4f : 2.2f;
            Vec3 middle{at.x, 0.5f, at.y};
            int a = shape.add_point(middle, 0), tip = shape.add_point(middle + away(angle, out, high), 1);
            int b = shape.add_point(middle + away(angle + 0.45f, out * 0.7f, high * 0.45f), 0.5f),
                c = shape.add_point(middle + away(angle - 0.45f, out * 0.7f, high * 0.45f), 0.5f);
            shape.add_face(a, c, tip, b).paint = Paint("#d66a94"_color, "#ffd9e0"_color);
            shape.add_face(a, b, tip, c).paint = Paint("#d66a94"_color, "#ffd9e0"_color);
        }
    }
    return shape;
}

Shape mushroom(Dice& dice, float height, int segments, Paint cap, Paint stem) {
    float wide = height * dice.real(0.38f, 0.5f), lean = dice.real(-0.12f, 0.12f) * height;
    Shape shape = tube(curve({{0, -1, 0}, {lean * 0.2f, height * 0.4f, 0}, {lean, height * 0.75f, 0}}, segments / 3),
                       {height * 0.13f, height * 0.08f, height * 0.07f}, segments - 1)
                      .paint(stem);
    Shape top = lathe({{0, height * 0.72f},
                       {wide * 0.6f, height * 0.68f},
                       {wide, height * 0.62f},
                       {wide * 0.93f, height * 0.76f},
                       {wide * 0.62f, height * 0.93f},
                       {0, height}},
                      segments);
    top.paint(cap).tone([&](Vec3 at, Vec3) { return (at.y / height - 0.6f) / 0.4f; }).crease(100);
    return shape.add(top.move({lean, 0, 0}));
}

Shape rock(Dice& dice, Paint paint) {
    Vec3 size{dice.real(4.4f, 6), dice.real(3.2f, 4.6f), dice.real(4, 5.4f)};
    auto seed = uint32_t(dice.integer(0, 9999));
    Shape shape = ball(1, 3).form([&](Vec3 p) {
        // Flat sides with soft edges.
        for (uint32_t i = 0; i < 6; ++i) {
            Dice side("side" + std::to_string(seed + i));
            Vec3 way = side.direction();
            float over = dot(p, way) - side.real(0.62f, 0.8f);
            p = p - way * (std::max(0.f, over) * 0.85f);
        }
        p = p * (1 + 0.12f * noise(p * 1.3f, seed));
        return Vec3{p.x * size.x, (p.y + 0.45f) * size.y, p.z * size.z};
    });
    shape.remove([](Vec3 middle, Vec3) { return middle.y < -0.8f; });
    return shape.drop_loose_points().paint(paint).crease(38).tone(
        [&](Vec3 at, Vec3 n) { return 0.2f + 0.08f * at.y + 0.35f * std::max(0.f, n.y); });
}

}  // namespace maps
