#include "engine/nav/walk_mesh.h"

#include <gtest/gtest.h>

#include <queue>
#include <random>

namespace engine {
namespace {

class Dice {
public:
    explicit Dice(unsigned seed) : _engine(seed) {}
    float operator()(float low, float high) { return std::uniform_real_distribution<float>(low, high)(_engine); }
    Vec3 point(float size) { return {(*this)(-size, size), (*this)(-size, size), (*this)(-size, size)}; }

private:
    std::mt19937 _engine;
};

using Corners = std::vector<Vec3>;

void add_square(Corners& to, Vec3 a, Vec3 b, Vec3 c, Vec3 d) { to.insert(to.end(), {a, b, c, c, b, d}); }

// A floor at one height.
void add_floor(Corners& to, float x0, float z0, float x1, float z1, float y = 0) {
    add_square(to, {x0, y, z0}, {x0, y, z1}, {x1, y, z0}, {x1, y, z1});
}

double length_of(const std::vector<Vec3>& way) {
    double sum = 0;
    for (size_t i = 1; i < way.size(); ++i) {
        sum += length(Vec2{way[i].x - way[i - 1].x, way[i].z - way[i - 1].z});
    }
    return sum;
}

// Steps along a way and tells how far it runs from the ground at worst; infinite where there is none.
float worst_height_error(const WalkMesh& mesh, const std::vector<Vec3>& way) {
    float worst = 0;
    for (size_t i = 1; i < way.size(); ++i) {
        for (float t = 0.01f; t < 1; t += 0.049f) {
            Vec3 p = mix(way[i - 1], way[i], t);
            auto ground = mesh.closest(p);
            worst = std::max(worst, ground ? distance(*ground, p) : std::numeric_limits<float>::infinity());
        }
    }
    return worst;
}

// All triangles, one after the other, in double precision. A hit near an edge may go either way, so there are two
// answers: with the triangles a little smaller and a little larger.
struct Slow {
    double strict = 2, loose = 2;  // parts of the way

    Slow(const Corners& corners, Vec3 from, Vec3 to) {
        using D = std::array<double, 3>;
        auto minus = [](Vec3 a, Vec3 b) { return D{double(a.x) - b.x, double(a.y) - b.y, double(a.z) - b.z}; };
        auto times = [](D a, D b) { return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]; };
        auto across = [](D a, D b) {
            return D{a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
        };
        D way = minus(to, from);
        for (size_t i = 0; i < corners.size(); i += 3) {
            D e1 = minus(corners[i + 1], corners[i]), e2 = minus(corners[i + 2], corners[i]);
            D p = across(way, e2), s = minus(from, corners[i]), q = across(s, e1);
            double det = times(e1, p);
            double u = times(s, p) / det, v = times(way, q) / det, t = times(e2, q) / det;
            double inside = std::min({u, v, 1 - u - v, t, 1 - t});
            strict = inside > 1e-3 ? std::min(strict, t) : strict;
            loose = inside > -1e-3 ? std::min(loose, t) : loose;
        }
    }
};

// Triangles of very different sizes, some of them far away from all others.
Corners wild_soup(Dice& dice, int count) {
    Corners corners;
    for (int i = 0; i < count; ++i) {
        float size = i % 10 == 0 ? 80 : 8;
        Vec3 middle = dice.point(i % 37 == 0 ? 5000 : 100);
        for (int k = 0; k < 3; ++k) {
            corners.push_back(middle + dice.point(size));
        }
    }
    return corners;
}

TEST(WalkMesh, rays_and_nearest_points_agree_with_a_look_at_every_triangle) {
    Dice dice(1);
    for (int count : {1, 7, 60, 500}) {
        Corners corners = wild_soup(dice, count);
        WalkMesh mesh(corners);
        auto check = [&](std::optional<float> part, Vec3 from, Vec3 to) {
            Slow slow(corners, from, to);
            double got = part.value_or(2);
            EXPECT_GE(got, slow.loose - 1e-4) << count;
            EXPECT_LE(got, slow.strict + 1e-4) << count;
        };
        for (int i = 0; i < 300; ++i) {
            Vec3 from = dice.point(i % 9 == 0 ? 6000 : 130), to = dice.point(130);
            auto hit = mesh.hit(from, to);
            check(hit ? std::optional(distance(from, *hit) / distance(from, to)) : std::nullopt, from, to);

            Vec3 top = {to.x, 200, to.z}, bottom = {to.x, -200, to.z};
            auto y = mesh.height(top.x, top.z, top.y, bottom.y);
            check(y ? std::optional((top.y - *y) / 400) : std::nullopt, top, bottom);

            // Nothing is nearer than the nearest point, and that one is on the ground.
            Vec3 near = mesh.closest(from).value();
            EXPECT_LT(distance(near, mesh.closest(near).value()), 1e-2f);
            float most = distance(from, near) * 1.0001f + 1e-3f;
            for (size_t k = 0; k < corners.size(); k += 3) {
                float u = dice(0, 1), v = dice(0, 1 - u);
                Vec3 on = corners[k] * (1 - u - v) + corners[k + 1] * u + corners[k + 2] * v;
                ASSERT_LE(distance(from, near), distance(from, on) + most * 1e-4f + 1e-3f);
            }
        }
    }
}

// Hills with holes. `open(i, j)` says whether a square has ground.
template <class Open>
Corners hills(int side, float size, Open open) {
    auto at = [&](int i, int j) {
        return Vec3{float(i) * size, 10 * std::sin(float(i) * 0.4f) * std::cos(float(j) * 0.3f), float(j) * size};
    };
    Corners corners;
    for (int j = 0; j < side; ++j) {
        for (int i = 0; i < side; ++i) {
            if (open(i, j)) {
                add_square(corners, at(i, j), at(i, j + 1), at(i + 1, j), at(i + 1, j + 1));
            }
        }
    }
    return corners;
}

TEST(WalkMesh, nothing_falls_through_between_two_triangles) {
    Corners corners = hills(40, 7.3f, [](int, int) { return true; });
    WalkMesh mesh(corners);
    Dice dice(2);
    for (int i = 0; i < 20'000; ++i) {
        size_t edge = size_t(dice(0, float(corners.size()) - 1));
        Vec3 p = mix(corners[edge], corners[edge / 3 * 3 + (edge + 1) % 3], dice(0, 1));
        p.x = std::clamp(p.x, 0.01f, 291.9f);
        p.z = std::clamp(p.z, 0.01f, 291.9f);
        ASSERT_TRUE(mesh.height(p.x, p.z, 100, -100)) << p.x << ' ' << p.z;
        ASSERT_TRUE(mesh.hit(p + Vec3{3, 100, 2}, p - Vec3{3, 100, 2}));
    }
}

// The shortest way over the middles of squares, straight and diagonal; infinite when there is none.
template <class Open>
float steps_between(int side, Open open, int from, int to) {
    std::vector<float> best(side * side, std::numeric_limits<float>::infinity());
    std::priority_queue<std::pair<float, int>> queue;
    queue.push({best[from] = 0, from});
    while (!queue.empty()) {
        int at = queue.top().second, x = at % side, z = at / side;
        queue.pop();
        for (int dz = -1; dz <= 1; ++dz) {
            for (int dx = -1; dx <= 1; ++dx) {
                if (!open(x + dx, z + dz) || !open(x + dx, z) || !open(x, z + dz)) {
                    continue;
                }
                int next = (z + dz) * side + x + dx;
                float far = best[at] + std::sqrt(float(dx * dx + dz * dz));
                if (far < best[next]) {
                    queue.push({-(best[next] = far), next});
                }
            }
        }
    }
    return best[to];
}

TEST(WalkMesh, paths_stay_on_the_ground_and_take_no_detours) {
    constexpr int side = 30;
    constexpr float size = 10;
    Dice dice(3);
    int found = 0;
    for (int round = 0; round < 12; ++round) {
        std::vector<bool> ground(side * side);
        for (size_t i = 0; i < ground.size(); ++i) {
            ground[i] = dice(0, 1) > 0.03f * float(round);
        }
        auto open = [&](int x, int z) { return x >= 0 && z >= 0 && x < side && z < side && ground[z * side + x]; };
        WalkMesh mesh(hills(side, size, open));
        for (int i = 0; i < 30; ++i) {
            int from = int(dice(0, side * side - 1)), to = int(dice(0, side * side - 1));
            if (!ground[from] || !ground[to]) {
                continue;
            }
            auto middle = [&](int square) {
                float x = (float(square % side) + 0.5f) * size, z = (float(square / side) + 0.5f) * size;
                return Vec3{x, mesh.height(x, z, 100, -100).value(), z};
            };
            std::vector<Vec3> way = mesh.path(middle(from), middle(to));
            float steps = steps_between(side, open, from, to) * size;
            if (way.empty()) {
                EXPECT_EQ(steps, std::numeric_limits<float>::infinity());
                continue;
            }
            ++found;
            EXPECT_LT(distance(way.front(), middle(from)), 0.01f);
            EXPECT_LT(distance(way.back(), middle(to)), 0.01f);
            EXPECT_LT(worst_height_error(mesh, way), 0.3f);
            EXPECT_LE(length_of(way), steps * 1.05f + 0.01f) << round;
        }
    }
    EXPECT_GT(found, 100);
}

TEST(WalkMesh, a_path_goes_around_corners_and_no_further) {
    Corners corners;
    add_floor(corners, 0, 0, 100, 10);
    add_floor(corners, 0, 10, 10, 100);
    std::swap(corners[0], corners[1]);  // triangles may be wound either way
    std::vector<Vec3> way = WalkMesh(corners).path({90, 30, 5}, {5, -30, 90});
    EXPECT_EQ(way, (std::vector<Vec3>{{90, 0, 5}, {10, 0, 10}, {5, 0, 90}}));
    EXPECT_EQ(WalkMesh(corners).path({50, 0, 5}, {50, 0, 5}), std::vector<Vec3>(2, {50, 0, 5}));
}

TEST(WalkMesh, neighbours_need_not_fit_exactly) {
    auto reaches = [](float gap, float step, float margin) {
        Corners corners;
        add_floor(corners, 0, 0, 50, 90);
        // Three squares along one long edge, so that no corners but the outer ones can meet.
        for (float z : {0.f, 30.f, 60.f}) {
            add_floor(corners, 50 + gap, z, 100, z + 30, step);
        }
        return !WalkMesh(corners, margin).path({10, 0, 45}, {90, 0, 40}).empty();
    };
    EXPECT_TRUE(reaches(0, 0, 1));
    EXPECT_TRUE(reaches(0.7f, 0, 1));
    EXPECT_TRUE(reaches(0, 0.7f, 1));
    EXPECT_FALSE(reaches(1.2f, 0, 1));
    EXPECT_FALSE(reaches(0, 1.2f, 1));
    EXPECT_FALSE(reaches(0.7f, 0, 0));

    // Corners a hair apart are one corner even without a margin.
    Corners corners;
    add_floor(corners, 0, 0, 50, 50);
    add_floor(corners, 50.01f, 0.01f, 90, 50);
    EXPECT_EQ(WalkMesh(corners, 0).path({10, 0, 10}, {80, 0, 10}).size(), 2);
}

TEST(WalkMesh, floors_above_each_other_are_different_places) {
    // A ground floor, a ramp beside it and a floor above it; the ramp ends in a step with an upright face.
    Corners corners;
    add_floor(corners, 0, 0, 50, 50);
    add_square(corners, {50, 0, 0}, {50, 0, 50}, {90, 18, 0}, {90, 18, 50});
    add_square(corners, {90, 18, 0}, {90, 18, 50}, {90, 20, 0}, {90, 20, 50});
    add_floor(corners, 90, 0, 100, 50, 20);
    add_floor(corners, 90, 50, 100, 90, 20);
    add_floor(corners, 0, 50, 90, 90, 20);
    add_floor(corners, 0, 0, 40, 50, 20);
    WalkMesh mesh(corners);
    EXPECT_EQ(mesh.height(10, 10, 60, -400), 20);
    EXPECT_EQ(mesh.height(10, 10, 19, -400), 0);
    EXPECT_EQ(mesh.height(10, 10, 19, 1), std::nullopt);
    std::vector<Vec3> way = mesh.path({10, 1, 25}, {10, 19, 25});
    EXPECT_GT(length_of(way), 150);
    EXPECT_LT(worst_height_error(mesh, way), 0.3f);
    EXPECT_TRUE(std::find(way.begin(), way.end(), Vec3{10, 0, 25}) != way.end());
}

TEST(WalkMesh, bad_triangles_are_harmless) {
    constexpr float nan = std::numeric_limits<float>::quiet_NaN(), inf = std::numeric_limits<float>::infinity();
    auto ask = [](WalkMesh mesh) {
        for (float v : {0.f, 5.f, -1e30f, 1e6f, nan, inf}) {
            mesh.height(v, 1, 100, -100);
            mesh.hit({v, 100, 1}, {1, -100, v});
            mesh.hit({1, v, 1}, {1, v, 1});
            mesh.closest({1, v, 1});
            mesh.path({v, 0, 0}, {5, 0, 5});
        }
        return mesh.height(5, 6, 100, -100);
    };
    EXPECT_EQ(ask(WalkMesh()), std::nullopt);
    EXPECT_EQ(ask(WalkMesh(Corners{{1, 2, 3}, {4, 5, 6}})), std::nullopt);

    Corners corners;
    add_floor(corners, 0, 0, 10, 10, 3);
    for (Vec3 bad : {Vec3{nan, 0, 0}, Vec3{0, inf, 0}, Vec3{0, 0, -1e30f}, Vec3{1e6f, -1e6f, 1e6f}, Vec3{2, 3, 2}}) {
        corners.insert(corners.end(), {{2, 3, 2}, {2, 3, 2}, bad});
    }
    EXPECT_EQ(ask(WalkMesh(corners)), 3);

    // Thousands of triangles on one edge, in one place, and over the whole map.
    Corners heap;
    Dice dice(4);
    for (int i = 0; i < 5000; ++i) {
        heap.insert(heap.end(), {{0, 0, 0}, {10, 0, 10}, dice.point(20)});
        heap.insert(heap.end(), {{0, 7, 0}, {0, 7, 10}, {10, 7, 0}});
        heap.insert(heap.end(), {dice.point(1e5f), dice.point(1e5f), dice.point(1e5f)});
    }
    ask(WalkMesh(heap));
}

}  // namespace
}  // namespace engine
