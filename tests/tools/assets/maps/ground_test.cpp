#include "assets/kit/forms.h"
#include "assets/maps/divide.h"
#include "assets/maps/footing.h"
#include "engine/nav/walk_mesh.h"

#include <gtest/gtest.h>

namespace maps {
namespace {

int64_t area(const Net& net, const Net::Triangle& t) {
    Net::Place a = net.points[size_t(t.points[0])], b = net.points[size_t(t.points[1])],
               c = net.points[size_t(t.points[2])];
    return int64_t(b.x - a.x) * (c.y - a.y) - int64_t(b.y - a.y) * (c.x - a.x);
}

// Covers its square exactly once, and neighbours know each other.
void expect_whole(const Net& net, int size) {
    int64_t all = 0;
    for (int i = 0; i < int(net.triangles.size()); ++i) {
        const Net::Triangle& t = net.triangles[size_t(i)];
        EXPECT_GT(area(net, t), 0);
        all += area(net, t);
        for (size_t k = 0; k < 3; ++k) {
            if (t.beside[k] < 0) {
                continue;
            }
            const Net::Triangle& other = net.triangles[size_t(t.beside[k])];
            EXPECT_EQ(std::count(other.beside.begin(), other.beside.end(), i), 1);
            EXPECT_EQ(std::count(other.points.begin(), other.points.end(), t.points[k]), 0);
        }
    }
    EXPECT_EQ(all, 2 * int64_t(size) * size);
}

TEST(Net, StaysWholeWhateverIsAdded) {
    constexpr int SIZE = 1000;
    Net net(SIZE);
    Dice dice("net");
    for (int i = 0; i < 600; ++i) {
        // Many on one line, on the border and on top of each other.
        net.add({dice.integer(0, 20) * 50, dice.chance(0.5f) ? 500 : dice.integer(0, SIZE)});
    }
    expect_whole(net, SIZE);
}

TEST(Net, LinesHoldAgainstLaterPoints) {
    Net net(1000);
    int a = net.add({100, 500}), b = net.add({900, 500});
    net.draw(a, b);
    Dice dice("lines");
    for (int i = 0; i < 300; ++i) {
        net.add({dice.integer(0, 1000), dice.integer(480, 520)});
    }
    expect_whole(net, 1000);
    for (const Net::Triangle& t : net.triangles) {
        int above = 0, below = 0;
        for (int point : t.points) {
            Net::Place p = net.points[size_t(point)];
            above += p.y > 500;
            below += p.y < 500;
        }
        Net::Place p = net.points[size_t(t.points[0])];
        EXPECT_FALSE(above && below && p.x > 150 && p.x < 850);
    }
}

WalkMesh walk_mesh(const Footing& footing, Vec2 start) {
    ModelParts parts = footing.make(start);
    std::vector<Vec3> corners;
    const Surface& surface = parts.meshes[0].mesh->surface(0);
    for (uint32_t vertex : surface.triangles()) {
        corners.push_back(surface.position(vertex));
    }
    return WalkMesh(corners);
}

TEST(Footing, GoesAroundHousesAndOverBridges) {
    // A river from north to south, 40 wide, with an island.
    auto shore = [](Vec2 at) { return std::max(std::abs(at.x) - 20, 8 - length(at - Vec2{0, 120})); };
    Land land(200, [&](Vec2 at) { return shore(at) < 0 ? -8.f : 0.f; });
    Footing footing(land);
    footing.stay_within(shore);
    footing.block({{-110, -30}, {-70, -30}, {-70, 30}, {-110, 30}});
    footing.floor({{-30, -8}, {30, -8}, {30, 8}, {-30, 8}}, [](Vec2) { return 3.f; });
    WalkMesh mesh = walk_mesh(footing, {-150, 0});

    auto height = [&](float x, float z) { return mesh.height(x, z, 100, -100); };
    EXPECT_FALSE(height(-90, 0));  // in the house
    EXPECT_FALSE(height(0, 60));   // in the water
    EXPECT_FALSE(height(0, 120));  // on the island, where no way leads
    EXPECT_NEAR(height(0, 0).value_or(0), 3, 0.01f);
    EXPECT_NEAR(height(-150, 100).value_or(9), 0, 0.5f);

    std::vector<Vec3> way = mesh.path({-150, 0, 0}, {150, 0, 0});
    ASSERT_FALSE(way.empty());
    float around = 0;
    for (Vec3 p : way) {
        around = std::max(around, p.x < -60 ? std::abs(p.z) : 0.f);
        EXPECT_TRUE(std::abs(p.x) > 19 || std::abs(p.z) < 8.5f);
    }
    EXPECT_GE(around, 29);
}

TEST(Footing, NobodyClimbsCliffs) {
    Land land(200, [](Vec2 at) { return at.x > 0 ? std::min(60.f, at.x * 3) : 0; });
    WalkMesh mesh = walk_mesh(Footing(land), {-100, 0});
    EXPECT_TRUE(mesh.height(-100, 50, 100, -100));
    EXPECT_FALSE(mesh.height(12, 0, 100, -100));
    EXPECT_FALSE(mesh.height(100, 0, 100, -100));
}

TEST(Divide, LeavesNoGaps) {
    Shape shape = box({30, 11, 4}, 0.5f);
    shape.add(cylinder(7, 25, 9).move({40, 0, 0}));
    ASSERT_TRUE(shape.weld().closed());
    divide(shape, 5);
    EXPECT_TRUE(shape.closed());
    for (const Face& face : shape.faces) {
        for (int i = 0; i < face.size(); ++i) {
            Vec3 a = shape.points[size_t(face.point(i))].at,
                 b = shape.points[size_t(face.point((i + 1) % face.size()))].at;
            EXPECT_LE(distance(a, b), 5.001f);
        }
    }
}

}  // namespace
}  // namespace maps
