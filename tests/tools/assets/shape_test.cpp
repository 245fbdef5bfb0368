#include "assets/kit/forms.h"
#include "assets/kit/paint_on.h"
#include "assets/kit/solid.h"
#include "assets/kit/unseen.h"

#include <gtest/gtest.h>

namespace assets {
namespace {

// Negative when the faces look inwards.
float volume(const Shape& shape) {
    float sum = 0;
    for (const Face& face : shape.faces) {
        auto at = [&](int i) { return shape.points[size_t(face.point(i))].at; };
        for (int i = 1; i + 1 < face.size(); ++i) {
            sum += dot(at(0), cross(at(i), at(i + 1))) / 6;
        }
    }
    return sum;
}

TEST(Shape, WhatNobodySeesIsLeftOut) {
    Shape chest = box({4, 4, 4}).move({0, 2, 0});
    chest.add(box({2, 2, 2}).move({0, 2, 0}));
    EXPECT_EQ(drop_unseen(chest).faces.size(), 5u) << "neither its content nor its bottom";
    Shape lamp = box({4, 4, 4}).move({0, 42, 0});
    EXPECT_EQ(drop_unseen(lamp).faces.size(), 6u) << "one walks below it";
}

TEST(Shape, FormsAreClosedAndLookOutwards) {
    const std::vector<Vec2> corner{{0, 0}, {4, 0}, {4, 1}, {1, 1}, {1, 4}, {0, 4}};
    const struct {
        const char* name;
        Shape shape;
        float volume;
    } CASES[] = {
        {"box", box({2, 3, 4}), 24},
        {"bevelled box", box({2, 3, 4}, 0.2f), 23.3f},
        {"ball", ball(2, 8), 33},
        {"drum", cylinder(1, 2, 64), 6.28f},
        {"cone", cone(1, 3, 64), 3.14f},
        {"ring", ring(4, 1, 48, 24), 78},
        {"plate", plate(corner, 1), 7},
        {"plate with a bevel", plate(corner, 1, 0.1f), 6.84f},
        {"tube", tube({{0, 0, 0}, {0, 5, 0}, {0, 5, 5}}, {1}, 32), 31.2f},
        {"mirrored", box({2, 2, 2}).move({1, 0, 0}).mirror(), 16},
        {"turned inside out by a mirror", box({2, 2, 2}).scale({-1, 1, 1}), 8},
        {"cloth", grid({4, 4}, 3, 3).thicken(0.2f), 3.2f},
        {"pebble", box({2, 2, 2}).subdivide(3), 2.66f},
        {"drawn skin", surface(Solid::ball({}, 3), {.edge = 0.6f}), 112},
    };
    for (const auto& c : CASES) {
        EXPECT_TRUE(c.shape.closed()) << c.name;
        EXPECT_NEAR(volume(c.shape), c.volume, c.volume * 0.04f) << c.name;
    }
}

TEST(Shape, ASolidsSkinIsTheSameOnBothSidesAndLiesOnIt) {
    Solid body = Solid::egg({0, 5, 0}, {4, 4.6f, 3.8f});
    Solid leg = Solid::limb({2, 2, 0}, {2.2f, 0.6f, 0.4f}, 1.3f, 0.9f);
    Solid both = body.blend(leg.mirrored(), 0.8f);
    Shape skin = surface(both, {.edge = 0.8f});
    EXPECT_TRUE(skin.closed());
    for (const Point& point : skin.points) {
        EXPECT_NEAR(both(point.at), 0, 0.03f);
        bool twin = std::any_of(skin.points.begin(), skin.points.end(), [&](const Point& other) {
            return other.at == Vec3{-point.at.x, point.at.y, point.at.z};
        });
        EXPECT_TRUE(twin);
    }
}

TEST(Shape, PaintEndsAtTheBorderOfTheSolid) {
    const Paint RED("#ff0000"_color), BLUE("#0000ff"_color);
    Shape shape = ball(5, 4).paint(BLUE);
    float before = volume(shape);
    Solid spot = Solid::ball({0, 0, 5}, 1.2f);  // smaller than a face
    shape.paint(RED, spot);
    EXPECT_TRUE(shape.closed());
    EXPECT_NEAR(volume(shape), before, 0.01f);
    float painted = 0;
    for (const Face& face : shape.faces) {
        if (face.paint == RED) {
            Vec3 a = shape.points[size_t(face.point(0))].at;
            for (int i = 0; i < face.size(); ++i) {
                EXPECT_LT(spot(shape.points[size_t(face.point(i))].at), 0.15f);
            }
            for (int i = 1; i + 1 < face.size(); ++i) {
                painted += length(cross(shape.points[size_t(face.point(i))].at - a,
                                        shape.points[size_t(face.point(i + 1))].at - a)) /
                           2;
            }
        }
    }
    EXPECT_NEAR(painted, PI * 1.2f * 1.2f, 0.5f);

    Shape half = Shape(shape).keep(Solid::behind({0, 0, 0}, {0, 1, 0}));
    EXPECT_NEAR(half.box().high.y, 0, 0.01f);
    EXPECT_NEAR(half.box().low.y, -5, 0.01f);
}

TEST(Shape, EdgesAreSharpOrSmooth) {
    auto corners = [](const Shape& shape) {
        size_t flat = 0;
        auto normals = shape.corner_normals();
        for (size_t f = 0; f < shape.faces.size(); ++f) {
            flat += dot(normals[f][0], shape.normal(shape.faces[f])) > 0.999f;
        }
        return flat;
    };
    EXPECT_EQ(corners(box({1, 1, 1})), 6u);
    EXPECT_EQ(corners(box({1, 1, 1}).crease(180)), 0u);
}

TEST(Painting, EveryPixelKnowsItsPlaceOnTheShape) {
    Shape shape = ball(3, 6);
    size_t asked = 0;
    paint_on(shape, 64, [&](const Spot& spot) {
        ++asked;
        EXPECT_NEAR(length(spot.at), 3, 0.35f);
        EXPECT_GT(dot(spot.normal, normalized(spot.at)), 0.9f);
        return spot.color;
    });
    EXPECT_GT(asked, 64u * 64 / 3);  // the pieces fill a good part of the picture
    // No two faces share a place in it.
    std::vector<int> owners(256 * 256, -1);
    size_t shared = 0;
    for (int f = 0; f < int(shape.faces.size()); ++f) {
        Vec2 middle;
        for (int i = 0; i < 4; ++i) {
            middle += shape.faces[size_t(f)].corners[size_t(i)].uv / 4;
        }
        int& owner = owners[size_t(middle.y * 256) * 256 + size_t(middle.x * 256)];
        shared += owner >= 0;
        owner = f;
    }
    EXPECT_EQ(shared, 0u);
}

}  // namespace
}  // namespace assets
