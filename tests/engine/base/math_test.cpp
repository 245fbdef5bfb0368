#include "engine/base/math.h"

#include <gtest/gtest.h>

#include <random>

namespace engine {
namespace {

// The same in every run.
float dice() {
    static std::mt19937 numbers(1);
    return float(int32_t(numbers())) * 0x1p-31f;
}
Vec3 any_vector() { return {dice(), dice(), dice()}; }

void expect_near(Vec3 a, Vec3 b, float by = 1e-3f) {
    EXPECT_LT(distance(a, b), by) << a.x << " " << a.y << " " << a.z << " | " << b.x << " " << b.y << " " << b.z;
}

TEST(Placement, is_undone_by_its_inverse) {
    for (int i = 0; i < 200; ++i) {
        // Turned, uneven, every other one mirrored.
        Placement p = Placement::turned(any_vector() * PI).at(any_vector() * 50).scaled({2, i % 2 ? 0.3f : -0.3f, 5});
        Vec3 point = any_vector() * 10;
        expect_near(p.inverse() * (p * point), point);
        expect_near(p * (p.inverse() * point), point);
    }
    Placement flat = Placement::sized({1, 0, 1}).at({5, 6, 7});
    EXPECT_EQ(flat.inverse().x, Vec3{});
    EXPECT_EQ(flat * Vec3(1, 9, 1), Vec3(6, 6, 8));
}

TEST(Placement, turns_the_way_it_says) {
    // A quarter about y takes the view from -z to -x.
    expect_near(Placement::turned(Vec3{0, PI / 2, 0}) * Vec3{0, 0, -1}, {-1, 0, 0});
    // Pitch first, then yaw: looking up stays looking up.
    expect_near(Placement::turned(Vec3{PI / 2, PI / 2, 0}) * Vec3{0, 0, -1}, {0, 1, 0});
    expect_near(Placement::turned(Quat::around({0, 2, 0}, PI / 2)) * Vec3{0, 0, -1}, {-1, 0, 0});
    Placement camera = Placement::looking({10, 5, 0}, {10, 5, 30});
    expect_near(camera.direction({0, 0, -1}), {0, 0, 1});
    expect_near(camera.y, {0, 1, 0});
    EXPECT_NEAR(Placement::looking({0, 9, 0}, {0, 0, 0}).determinant(), 1, 1e-4);
}

TEST(Quat, takes_one_direction_to_another) {
    for (int i = 0; i < 200; ++i) {
        Vec3 from = normalized(any_vector()), to = i % 10 ? normalized(any_vector()) : -from;
        expect_near(Placement::turned(Quat::between(from, to)) * from, to, 0.01f);
        Quat a = Quat::around(from, 1), b = Quat::around(from, 2);
        expect_near(Placement::turned(mix(a, Quat{-b.x, -b.y, -b.z, -b.w}, 0.5f)) * to,
                    Placement::turned(Quat::around(from, 1.5f)) * to);
    }
}

TEST(Mat4, projects_what_is_looked_at_to_the_middle) {
    Mat4 view = Mat4::from(Placement::looking({3, 4, 5}, {0, 0, 0}).inverse());
    Mat4 m = Mat4::perspective(radians(55), 2, 2, 1400) * view;
    Vec4 centre = m * Vec4{0, 0, 0, 1};
    EXPECT_NEAR(centre.x / centre.w, 0, 1e-5);
    EXPECT_NEAR(centre.w, length(Vec3{3, 4, 5}), 1e-4);
}

TEST(Box, is_hit_where_the_ray_enters) {
    Box box{{-1, -1, -1}, {1, 1, 1}};
    struct Case {
        Vec3 from, along;
        float at;
    };
    for (const Case& c :
         {Case{{-3, 0, 0}, {2, 0, 0}, 1}, Case{{-3, 0, 0}, {-2, 0, 0}, -1}, Case{{0, 0, 0}, {0, 1, 0}, 0},
          Case{{-3, 1.5f, 0}, {1, 0, 0}, -1}, Case{{-3, -3, -3}, {1, 1, 1}, 2}, Case{{-3, 0, 0}, {1, 1, 0}, -1},
          Case{{0, 9, 0}, {0, -1, 0}, 8}}) {
        EXPECT_EQ(box.hit(c.from, c.along), c.at);
    }
    Box turned = box.placed(Placement::turned(Vec3{0, PI / 4, 0}).at({10, 0, 0}));
    EXPECT_NEAR(turned.high.x, 10 + std::sqrt(2.f), 1e-4);
    EXPECT_TRUE(Box().placed(Placement::moved({1, 2, 3})).empty());
}

TEST(Color, reads_all_its_forms) {
    EXPECT_EQ(Color::argb(0x80FF4A00).rgba8(), 0xFF4A0080u);
    EXPECT_EQ(Color::rgb15(0x7C1F).rgba8(), 0xFF00FFFFu);
    struct Case {
        float hue;
        uint32_t rgba;
    };
    for (const Case& c : {Case{0, 0xFF0000FF}, Case{1 / 3.f, 0x00FF00FF}, Case{2 / 3.f, 0x0000FFFF},
                          Case{0.5f, 0x00FFFFFF}, Case{1, 0xFF0000FF}, Case{-1 / 3.f, 0x0000FFFF}}) {
        EXPECT_EQ(Color::hsv(c.hue, 1, 1).rgba8(), c.rgba) << c.hue;
    }
    EXPECT_EQ(Color::hsv(0.2f, 0, 0.5f).rgba8(), 0x808080FFu);
    EXPECT_NEAR("#3a2a10"_color.to_hsv().x * 360, 37, 0.5);
    for (uint32_t bits = 0; bits < 0x1000000; bits += 65432) {
        Color c = Color::argb(0xFF000000 | bits);
        Vec3 hsv = c.to_hsv();
        EXPECT_EQ(Color::hsv(hsv.x, hsv.y, hsv.z).rgba8(), c.rgba8());
    }
    EXPECT_EQ((Color{1, 0, 0, 0.5f}).over({0, 0, 1, 1}).rgba8(), 0x800080FFu);
    EXPECT_EQ((Color{1, 0, 0, 0.5f}).over({0, 0, 1, 0}).rgba8(), 0xFF000080u);
    for (float c : {0.f, 0.002f, 0.2f, 1.f}) {
        EXPECT_NEAR(to_srgb(to_linear(c)), c, 1e-5);
    }
}

}  // namespace
}  // namespace engine
