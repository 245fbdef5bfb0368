/*
 * Builds an artificial landscape and times height queries, short and long path searches, and the
 * making of the walk mesh itself. `make_map` produces bare triangles, `map` keeps them, and `mesh`
 * builds from them the one mesh that the queries share. Places and trips are prepared before the
 * timed loops. All random numbers come from one generator with a fixed seed, so what a benchmark
 * draws depends on which others ran before it.
 */
#include "engine/nav/walk_mesh.h"

#include <benchmark/benchmark.h>

#include <random>

namespace engine {
namespace {

constexpr float map_size = 2500;
constexpr float square = 10.5f;

std::mt19937 dice(7);
float roll(float low, float high) { return std::uniform_real_distribution<float>(low, high)(dice); }

// Heights depend on the indices alone, so neighbouring squares get exactly the same corner points
// and leave no cracks. They stay within 36 of zero.
Vec3 hill(int i, int j) {
    float x = float(i) * square, z = float(j) * square;
    return {x, 30 * std::sin(x / 150) * std::cos(z / 190) + 6 * std::sin(x / 31 + z / 47), z};
}

// Rolling ground of 100,000 triangles, with ponds and houses, and walls up to 300 units long.
std::vector<Vec3> make_map() {
    std::vector<Rect> walls;
    for (int i = 0; i < 80; ++i) {
        float length = roll(50, 300);
        bool along = roll(0, 1) < 0.5f;
        // A wall is as thick as a square, so it can't slip between two rows of square centres
        // unnoticed.
        walls.push_back({roll(0, map_size), roll(0, map_size), along ? length : square, along ? square : length});
    }
    std::vector<Vec3> ponds;  // and their radius in y
    for (int i = 0; i < 60; ++i) {
        ponds.push_back({roll(0, map_size), roll(10, 60), roll(0, map_size)});
    }
    // Takes a point seen from above, with z as its second coordinate.
    auto is_hole = [&](Vec2 p) {
        auto in_pond = [p](Vec3 pond) { return distance(p, {pond.x, pond.z}) < pond.y; };
        return std::any_of(walls.begin(), walls.end(), [p](const Rect& wall) { return wall.contains(p); }) ||
               std::any_of(ponds.begin(), ponds.end(), in_pond);
    };
    std::vector<Vec3> corners;
    // 2500 / 10.5 is cut to 238, which gives 56,644 squares or 113,288 triangles before the holes
    // are taken out.
    int side = int(map_size / square);
    for (int j = 0; j < side; ++j) {
        for (int i = 0; i < side; ++i) {
            // The centre decides for the whole square, so holes have stepped edges along the grid.
            if (!is_hole({(float(i) + 0.5f) * square, (float(j) + 0.5f) * square})) {
                Vec3 a = hill(i, j), b = hill(i, j + 1), c = hill(i + 1, j), d = hill(i + 1, j + 1);
                // Two triangles that share the edge from b to c. Both run the same way round, so
                // that both face up.
                corners.insert(corners.end(), {a, b, c, c, b, d});
            }
        }
    }
    return corners;
}

const std::vector<Vec3>& map() {
    static const std::vector<Vec3> corners = make_map();
    return corners;
}

WalkMesh& mesh() {
    // Made on the first call, which also makes the map if nothing has asked for it yet.
    static WalkMesh mesh(map());
    return mesh;
}

// Rolls a point at height 0 and moves it to the nearest place on the mesh, as the point may lie in
// a hole or off the ground. `closest` has to find something, because its result is dereferenced.
Vec3 random_place(float x0, float x1) { return *mesh().closest({roll(x0, x1), 0, roll(0, map_size)}); }

// Walks through prepared pairs of places again and again.
void find_paths(benchmark::State& state, const std::vector<std::pair<Vec3, Vec3>>& trips) {
    size_t i = 0;
    for (auto _ : state) {
        // `trips` must not be empty, as its size divides here.
        const auto& [from, to] = trips[i++ % trips.size()];
        benchmark::DoNotOptimize(mesh().path(from, to));
    }
}

void ray_100k(benchmark::State& state) {
    std::vector<Vec3> places;
    // 16,384 places are found in advance, so that the search for them isn't timed with the rays.
    for (int i = 0; i < 1 << 14; ++i) {
        places.push_back(random_place(0, map_size));
    }
    size_t i = 0;
    for (auto _ : state) {
        Vec3 p = places[i++ % places.size()];
        // Looks from 40 above the place to 400 below it, so the known ground lies within the
        // range.
        benchmark::DoNotOptimize(mesh().height(p.x, p.z, p.y + 40, p.y - 400));
    }
}
BENCHMARK(ray_100k);

void path_near(benchmark::State& state) {
    std::vector<std::pair<Vec3, Vec3>> trips;
    while (trips.size() < 500) {
        // 200 away from the edges, so that a step of 200 in any direction still ends on the map or
        // close to it.
        Vec3 from = random_place(200, map_size - 200);
        float angle = roll(0, TAU);
        // Cosine and sine give a direction of length 1, which is stretched to 200. The goal is
        // then moved onto the mesh, so the real distance may differ.
        trips.push_back({from, *mesh().closest(from + Vec3{std::cos(angle), 0, std::sin(angle)} * 200)});
    }
    find_paths(state, trips);
}
BENCHMARK(path_near);

void path_far(benchmark::State& state) {
    std::vector<std::pair<Vec3, Vec3>> trips;
    while (trips.size() < 20) {
        // From a strip at one edge to a strip at the other: the rolled points are at least 2300
        // apart in x.
        trips.push_back({random_place(0, 100), random_place(map_size - 100, map_size)});
    }
    find_paths(state, trips);
}
BENCHMARK(path_far);

void build_walk_mesh(benchmark::State& state) {
    for (auto _ : state) {
        benchmark::DoNotOptimize(WalkMesh(map()));
    }
}
BENCHMARK(build_walk_mesh);

}  // namespace
}  // namespace engine
