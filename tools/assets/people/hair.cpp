#include "assets/people/hair.h"

#include "assets/kit/forms.h"
#include "assets/kit/light.h"
#include "assets/kit/motion.h"
#include "assets/people/tailor.h"

namespace assets {
namespace {

const Paint HAIR{"#9384a0"_color, "#ffffff"_color};
constexpr Vec3 MIDDLE{0, 14.8f, -0.1f};  // of the head

// A place on the head: 0 degrees around is the front, 90 its left side; 90 degrees up is the crown.
struct Spot {
    float around, up, lift;
};

Vec3 direction(float around, float up) {
    around = radians(around);
    up = radians(up);
    return {std::sin(around) * std::cos(up), std::sin(up), std::cos(around) * std::cos(up)};
}

Vec3 on_head(const Body& body, Spot spot) {
    Vec3 out = direction(spot.around, spot.up);
    return meet(body.head, MIDDLE + out * 6, -out) + out * spot.lift;
}

// From its root to its tip. Lies flat on the head.
struct Lock {
    std::vector<Spot> spots;
    float width, thickness;
};

Shape make(const Body& body, const Lock& lock) {
    std::vector<Vec3> through;
    for (const Spot& spot : lock.spots) {
        through.push_back(on_head(body, spot));
    }
    constexpr int PIECES = 5;
    std::vector<Vec3> line = curve(through, PIECES);
    // Seen from its tip: left edge, ridge, right edge.
    std::vector<std::vector<Vec3>> rings;
    std::vector<float> tones;
    for (int i = 0; i <= PIECES; ++i) {
        float along = float(i) / PIECES;
        Vec3 way = normalized(line[size_t(std::min(i + 1, PIECES))] - line[size_t(std::max(i - 1, 0))]);
        Vec3 out = normalized(line[size_t(i)] - MIDDLE);
        out = normalized(out - way * dot(out, way));
        Vec3 side = cross(out, way);
        // Widest in the middle, pointed at the end.
        float full = i == PIECES ? 0.02f : spread({0.7f, 0.95f, 1, 0.9f, 0.62f, 0.1f}, along);
        Vec3 wide = side * (lock.width / 2 * full), high = out * (lock.thickness * (0.35f + 0.65f * full));
        Vec3 at = line[size_t(i)];
        rings.push_back({at + wide - high * 0.4f, at + wide * 0.55f + high * 0.75f,
                         at + high * (i == PIECES ? 0.1f : 1.f), at - wide * 0.55f + high * 0.75f,
                         at - wide - high * 0.4f, at - high * 0.7f});
        for (float edge : {0.42f, 0.86f, 1.f, 0.86f, 0.42f, 0.1f}) {
            tones.push_back(edge - 0.42f * along * along);
        }
    }
    Shape shape = loft(rings, false).crease(100);
    for (size_t i = 0; i < tones.size() && i < shape.points.size(); ++i) {
        shape.points[i].tone = tones[i];
    }
    return shape;
}

Lock other_side(Lock lock) {
    for (Spot& spot : lock.spots) {
        spot.around = -spot.around;
    }
    return lock;
}

// Covers the head down to the hairline, which is given by places around the head and how far up it is there.
Shape cap(const Body& body, const std::vector<Vec2>& hairline, float lift) {
    constexpr int AROUND = 18, RINGS = 5;
    Shape shape;
    for (int ring = 0; ring <= RINGS; ++ring) {
        for (int i = 0; i < AROUND; ++i) {
            float around = 360 * float(i) / AROUND - 180;
            float end = through(around / 360 + 0.5f, hairline);
            float up = mix(88.f, end, std::pow(float(ring) / RINGS, 0.85f));
            shape.add_point(on_head(body, {around, up, ring == RINGS ? -0.05f : lift}),
                            0.8f - 0.4f * float(ring) / RINGS);
        }
    }
    for (int ring = 0; ring < RINGS; ++ring) {
        for (int i = 0; i < AROUND; ++i) {
            int next = (i + 1) % AROUND, a = ring * AROUND, b = a + AROUND;
            shape.add_face(a + i, b + i, b + next, a + next);
        }
    }
    std::vector<int> top;
    int crown = shape.add_point(on_head(body, {0, 90, lift}), 0.8f);
    for (int i = 0; i < AROUND; ++i) {
        shape.add_face(crown, i, (i + 1) % AROUND);
    }
    return shape.crease(180);
}

}  // namespace

Shape hair(const Body& body, int number) {
    (void)number;
    std::vector<Lock> locks, pairs;
    std::vector<Vec2> hairline;
    if (body.woman()) {
        hairline = {{0, -38}, {0.2f, -30}, {0.3f, 10}, {0.38f, 30}, {0.5f, 38}, {0.62f, 30}, {0.7f, 10}, {0.8f, -30}};
        pairs = {{{{50, 52, 0.2f}, {68, 5, 0.42f}, {58, -42, 0.45f}}, 1.7f, 0.3f},
                 {{{84, 50, 0.25f}, {94, 0, 0.45f}, {86, -46, 0.6f}}, 1.9f, 0.34f},
                 {{{120, 50, 0.25f}, {126, 0, 0.45f}, {118, -48, 0.7f}}, 2, 0.34f},
                 {{{155, 50, 0.25f}, {162, 0, 0.45f}, {158, -48, 0.7f}}, 2.1f, 0.34f}};
        locks = {{{{30, 64, 0.2f}, {44, 40, 0.42f}, {44, 6, 0.3f}}, 1.4f, 0.26f},
                 {{{-6, 64, 0.2f}, {-36, 42, 0.42f}, {-46, 6, 0.3f}}, 1.4f, 0.26f},
                 {{{22, 66, 0.22f}, {24, 42, 0.45f}, {24, 12, 0.3f}}, 1.35f, 0.28f},
                 {{{2, 66, 0.22f}, {-16, 42, 0.45f}, {-26, 12, 0.3f}}, 1.35f, 0.28f},
                 {{{12, 66, 0.25f}, {4, 42, 0.5f}, {-2, 14, 0.34f}}, 1.35f, 0.3f}};
    } else {
        hairline = {{0, -32}, {0.18f, -26}, {0.26f, 4}, {0.34f, 22}, {0.5f, 36}, {0.66f, 22}, {0.74f, 4}, {0.82f, -26}};
        pairs = {{{{66, 44, 0.2f}, {76, 18, 0.36f}, {68, -8, 0.25f}}, 1.25f, 0.25f},
                 {{{104, 44, 0.22f}, {116, 4, 0.42f}, {112, -30, 0.5f}}, 1.6f, 0.3f},
                 {{{140, 44, 0.22f}, {150, -4, 0.42f}, {146, -38, 0.55f}}, 1.7f, 0.3f}};
        locks = {{{{178, 46, 0.25f}, {180, -4, 0.45f}, {180, -42, 0.6f}}, 1.8f, 0.32f},
                 {{{-48, 58, 0.2f}, {-56, 36, 0.4f}, {-50, 6, 0.25f}}, 1.3f, 0.26f},
                 {{{34, 62, 0.2f}, {52, 38, 0.45f}, {56, 8, 0.25f}}, 1.4f, 0.28f},
                 {{{-40, 62, 0.2f}, {-34, 42, 0.5f}, {-26, 14, 0.32f}}, 1.35f, 0.28f},
                 {{{-36, 66, 0.22f}, {-12, 46, 0.6f}, {0, 16, 0.38f}}, 1.4f, 0.3f},
                 {{{-30, 70, 0.25f}, {14, 50, 0.7f}, {32, 16, 0.38f}}, 1.5f, 0.32f}};
    }
    Shape shape = cap(body, hairline, 0.26f);
    for (const Lock& lock : pairs) {
        shape.add(make(body, lock)).add(make(body, other_side(lock)));
    }
    for (const Lock& lock : locks) {
        shape.add(make(body, lock));
    }
    for (Point& point : shape.points) {
        point.tone += (point.at.y - 15.5f) * 0.05f;
    }
    shape.paint(HAIR);
    bind(shape, body.bones, "Bip01_Head");
    light(shape, {.reach = 1.5f, .corners = 0.6f, .from_above = 0.15f}, body.shadow);

    return shape;
}

}  // namespace assets
