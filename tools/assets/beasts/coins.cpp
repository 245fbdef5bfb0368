// Money on the ground: three piles, in the lists that the game builds its meshes from, and the picture of a coin.
#include "assets/beasts/beasts.h"
#include "assets/kit/forms.h"
#include "assets/kit/painting.h"
#include "assets/kit/webp.h"
#include "assets/kit/workshop.h"

#include <fstream>
#include <map>
#include <sstream>

namespace beasts {
namespace {

using namespace assets;

constexpr float RADIUS = 0.85f, THICK = 0.24f;
constexpr int SIDES = 12;
// Where the picture has the face, and the edge.
constexpr Vec2 FACE{0.375f, 0.375f};
// At the rim of a coin the picture is read 0.35 from FACE, within the dot of 0.365 that picture()
// paints. With y from 0 to THICK the edge is read from 0.78 to 0.98, inside the strip that begins
// at 0.755.
constexpr float FACE_SIZE = 0.35f, EDGE = 0.78f;

Shape coin() {
    Shape shape = cylinder(RADIUS, THICK, SIDES).crease(40);
    for (Face& face : shape.faces) {
        for (int i = 0; i < face.size(); ++i) {
            Vec3 at = shape.points[size_t(face.point(i))].at;
            float around = std::atan2(at.x, at.z) / TAU + 0.5f;
            // Triangles count as the flat sides and anything else as the edge, so the two must
            // stay different in the cylinder.
            face.corners[size_t(i)].uv = face.size() == 3 ? FACE + Vec2{at.x, at.z} * (FACE_SIZE / RADIUS)
                                                          : Vec2{EDGE + 0.2f * at.y / THICK, around};
        }
    }
    return shape;
}

// Stacks that lean, and some that have rolled away.
Shape pile(int seed, float width, const std::vector<int>& stacks, int strays) {
    Dice dice("coins " + std::to_string(seed));
    Shape shape, one = coin();
    // How far out the middle of a coin may lie with its rim still inside the width: 3 / 2 - 0.85
    // leaves 0.65.
    float inner = width / 2 - RADIUS;
    for (size_t i = 0; i < stacks.size(); ++i) {
        float turn = TAU * float(i) / float(stacks.size()) + dice.real(0, 0.5f),
              out = stacks.size() > 1 ? inner * 0.55f : 0;
        Vec3 at{std::sin(turn) * out, 0, std::cos(turn) * out};
        for (int n = 0; n < stacks[i]; ++n) {
            Vec2 off = dice.in_circle(0.16f);
            // A copy, since turn() and move() change the shape they are called on. The braces make
            // the throws run from left to right, so their order is fixed.
            shape.add(Shape(one)
                          .turn({dice.real(-3, 3), dice.real(0, 360), dice.real(-3, 3)})
                          .move(at + Vec3{off.x, float(n) * THICK * 1.06f, off.y}));
        }
    }
    for (int i = 0; i < strays; ++i) {
        float turn = TAU * (float(i) + 0.5f) / float(strays);
        Vec3 at = Vec3{std::sin(turn), 0, std::cos(turn)} * inner;
        shape.add(Shape(one).turn({0, dice.real(0, 360), dice.real(8, 22)}).move(at + Vec3{0, 0.12f, 0}));
    }
    return shape;
}

// Corners at the same place, in space and in the picture, are one point. The game turns z round.
std::string as_lists(const Shape& shape) {
    // Corners are compared in thousandths: those that agree after rounding become one point, and
    // 0.1234 is written as 0.123.
    constexpr float FINE = 1000;
    std::map<std::array<int, 5>, size_t> points;
    std::ostringstream places, uvs, indices;
    auto number = [&](const Corner& corner) {
        Vec3 at = shape.points[size_t(corner.point)].at;
        const std::array<float, 5> exact{at.x, at.y, -at.z, corner.uv.x, corner.uv.y};
        std::array<int, 5> point{};
        std::transform(exact.begin(), exact.end(), point.begin(), [](float x) { return int(std::lround(x * FINE)); });
        // The size is read before the insertion and so is the new point's number. For a known
        // point fresh is false and nothing is written again.
        auto [found, fresh] = points.try_emplace(point, points.size());
        for (size_t i = 0; fresh && i < point.size(); ++i) {
            std::ostringstream& list = i < 3 ? places : uvs;
            list << (found->second || (i != 0 && i != 3) ? "," : "") << float(point[i]) / FINE;
        }
        return found->second;
    };
    for (const Face& face : shape.faces) {
        // Cuts the face into a fan: corners 0 1 2 3 give 0 1 2 and 0 2 3. This needs faces without
        // dents.
        for (int i = 2; i < face.size(); ++i) {
            indices << (indices.tellp() > 0 ? "," : "") << number(face.corners[0]) << ','
                    << number(face.corners[size_t(i) - 1]) << ',' << number(face.corners[size_t(i)]);
        }
    }
    return "[[" + places.str() + "],[" + uvs.str() + "],[" + indices.str() + "]]";
}

// A lantern in relief, and on the right the rim with its notches.
Image picture() {
    constexpr Color DARK = "#a86c28"_color, MIDDLE = "#d99a38"_color, BRIGHT = "#f4c65c"_color;
    // Clear, but in the colour of the coin, so that no foreign colour mixes in where its border is
    // softened.
    Painting coin(512, 512, MIDDLE.with_alpha(0));
    coin.dot(FACE, 0.365f, DARK)
        .dot(FACE, 0.345f, BRIGHT)
        .dot(FACE, 0.305f, DARK)
        .dot(FACE + Vec2{0, 0.008f}, 0.298f, MIDDLE);
    auto lantern = [&](Vec2 off, Color color) {
        Vec2 at = FACE + off;
        coin.oval(at + Vec2{0, 0.01f}, {0.145f, 0.125f}, color);
        coin.area(
            {at + Vec2{-0.1f, -0.105f}, at + Vec2{-0.06f, -0.16f}, at + Vec2{0.06f, -0.16f}, at + Vec2{0.1f, -0.105f}},
            color);
        coin.stroke({at + Vec2{0, -0.15f}, at + Vec2{0, -0.215f}}, {0.014f}, color);
        coin.stroke({at + Vec2{0, 0.12f}, at + Vec2{0, 0.225f}}, {0.03f, 0.045f}, color);
    };
    // The same lantern first in dark and slightly aside, so that a shadow is left beside the
    // bright one.
    lantern({0.007f, 0.012f}, DARK);
    lantern({0, 0}, BRIGHT);
    for (float x : {-0.07f, 0.f, 0.07f}) {
        coin.stroke(curve(std::vector<Vec2>{FACE + Vec2{x * 0.7f, -0.1f}, FACE + Vec2{x * 1.3f, 0.01f},
                                            FACE + Vec2{x * 0.7f, 0.12f}},
                          8),
                    {0.012f}, MIDDLE);
    }
    coin.area({{0.755f, 0}, {1, 0}, {1, 1}, {0.755f, 1}}, MIDDLE);
    // 36 notches over the full height are three for each of the 12 sides.
    for (int i = 0; i < 36; ++i) {
        float y = (float(i) + 0.5f) / 36;
        coin.stroke({{0.77f, y}, {1, y}}, {0.011f}, DARK);
    }
    Painting small(128, 128);
    return small.fill([&](Vec2 at) { return coin.at(at); }).image();
}

}  // namespace

void make_coins(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder / "data");
    std::ofstream file(folder / "data/moneygeo.json");
    // With the strays these are 5, 13 and 27 coins.
    file << '[' << as_lists(pile(1, 3, {2}, 3)) << ',' << as_lists(pile(2, 5, {4, 2, 3}, 4)) << ','
         << as_lists(pile(3, 7, {6, 4, 8, 3}, 6)) << ']';
    // One test is enough, as a stream that has failed once stays so through the later writes.
    if (!file) {
        fail("can't write the coins");
    }
    save_webp(folder / "ui/coin.webp", picture());
}

}  // namespace beasts
