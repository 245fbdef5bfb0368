// Where players can't see themselves, because something stands between the camera and their character:
//
//     map_sight sources/maps/data/maps/village            a source map: its map.glb and nav.glb, in the build folder
//
// Says for how many of the places where one can walk the figure is hidden, looking north as everybody does who just
// arrived, and from all sides; which kinds of things are to blame, and the places around which it is worst. Its last
// line has twenty such places, ten of them behind what was built, for a walk with `VK_PLACES` (map_scene.h).
#include "engine/base/text.h"
#include "engine/nav/triangle_grid.h"
#include "import/parallel.h"
#include "show_models.h"

#include <cstdio>
#include <map>

using namespace engine;

namespace {

// As `CameraRig` has it.
constexpr float PITCH = 0.62f, AWAY = 95, FOCUS = 14, NEAR = 2;
constexpr int TURNS = 8;
constexpr float STEP = 14, SQUARE = 140;
constexpr std::array BODY{4.f, 8.f, 12.f, 16.f};

struct Kind {
    std::string name;
    std::vector<Triangle> triangles;
    std::vector<int> hidden;  // for each place and turn, a bit for each part of the body
};

void add_mesh(std::vector<Triangle>& triangles, const Mesh& mesh, const Placement& at) {
    for (const Surface& surface : mesh.surfaces()) {
        std::vector<Vec3> points = surface.arrays().positions;
        std::vector<uint32_t> corners = surface.triangles();
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            triangles.push_back({at * points[corners[i]], at * points[corners[i + 1]], at * points[corners[i + 2]]});
        }
    }
}

std::vector<Kind> read_kinds(const ModelParts& parts) {
    std::map<std::string, Kind> kinds;
    std::vector<Placement> places;
    for (const ModelNode& node : parts.nodes) {
        places.push_back(node.parent < 0 ? node.placement : places[size_t(node.parent)] * node.placement);
        if (node.mesh >= 0) {
            const Mesh& mesh = *parts.meshes[size_t(node.mesh)].mesh;
            Kind& kind = kinds[mesh.name];
            kind.name = mesh.name;
            add_mesh(kind.triangles, mesh, places.back());
        }
    }
    std::vector<Kind> all;
    all.reserve(kinds.size());
    for (auto& [name, kind] : kinds) {
        all.push_back(std::move(kind));
    }
    return all;
}

std::vector<Vec3> walkable(const ModelParts& parts) {
    std::vector<Triangle> ground;
    for (const ModelNode& node : parts.nodes) {
        if (node.mesh >= 0) {
            add_mesh(ground, *parts.meshes[size_t(node.mesh)].mesh, node.placement);
        }
    }
    TriangleGrid grid(ground);
    std::vector<Vec3> places;
    for (float z = -1200; z < 1200; z += STEP) {
        for (float x = -1200; x < 1200; x += STEP) {
            if (std::optional<float> y = grid.highest(x, z, 1000, -1000)) {
                places.push_back({x, *y, z});
            }
        }
    }
    return places;
}

Vec3 eye(Vec3 feet, int turn) {
    float yaw = TAU * float(turn) / TURNS, across = std::cos(PITCH);
    return feet + Vec3{0, FOCUS, 0} + Vec3{std::sin(yaw) * across, std::sin(PITCH), std::cos(yaw) * across} * AWAY;
}

void look(Kind& kind, const std::vector<Vec3>& places) {
    TriangleGrid grid(kind.triangles);
    for (Vec3 feet : places) {
        for (int turn = 0; turn < TURNS; ++turn) {
            int hidden = 0;
            Vec3 from = eye(feet, turn);
            for (size_t i = 0; i < BODY.size(); ++i) {
                Vec3 to = feet + Vec3{0, BODY[i], 0}, way = normalized(to - from);
                hidden |= grid.first_hit(from + way * NEAR, to) ? 1 << i : 0;
            }
            kind.hidden.push_back(hidden);
        }
    }
}

// Hardly anything of the figure is left.
bool is_hidden(int parts) { return std::popcount(unsigned(parts)) >= int(BODY.size()) - 1; }

void report(const std::vector<Kind>& kinds, const std::vector<Vec3>& places) {
    std::map<std::string, std::array<int, 2>> blame;
    std::map<std::pair<int, int>, std::array<int, 2>> squares;
    int north = 0, all = 0;
    for (size_t i = 0; i < places.size() * TURNS; ++i) {
        int parts = 0;
        for (const Kind& kind : kinds) {
            parts |= kind.hidden[i];
        }
        bool first = i % TURNS == 0;
        Vec3 at = places[i / TURNS];
        auto& square = squares[{int(std::floor(at.x / SQUARE)), int(std::floor(at.z / SQUARE))}];
        square[1] += first;
        if (!is_hidden(parts)) {
            continue;
        }
        north += first;
        ++all;
        square[0] += first;
        for (const Kind& kind : kinds) {
            if (std::popcount(unsigned(kind.hidden[i])) * 2 >= std::popcount(unsigned(parts))) {
                blame[kind.name][0] += first;
                ++blame[kind.name][1];
            }
        }
    }
    float count = float(places.size());
    std::printf("hidden looking north: %.1f %%, from all sides: %.1f %%, of %zu places\n", 100 * float(north) / count,
                100 * float(all) / count / TURNS, places.size());
    std::vector<std::pair<int, std::string>> lines;
    lines.reserve(blame.size());
    for (const auto& [name, times] : blame) {
        lines.emplace_back(times[1], format("  %-16s north %5.2f %%  all %5.2f %%", name, 100 * float(times[0]) / count,
                                            100 * float(times[1]) / count / TURNS));
    }
    for (const auto& [square, times] : squares) {
        if (times[0] * 4 > times[1] && times[0] > 8) {
            lines.emplace_back(-1000 + times[0],
                               format("  around %.0f, %.0f: %d of %d", (float(square.first) + 0.5f) * SQUARE,
                                      (float(square.second) + 0.5f) * SQUARE, times[0], times[1]));
        }
    }
    std::ranges::sort(lines, std::greater());
    for (const auto& [times, line] : lines) {
        std::printf("%s\n", line.c_str());
    }
}

// So many of these places, each as far as possible from the others.
std::vector<Vec3> spread_out(const std::vector<Vec3>& places, size_t count) {
    std::vector<Vec3> chosen;
    auto alone = [&](Vec3 place) {
        float nearest = 1e9f;
        for (Vec3 other : chosen) {
            nearest = std::min(nearest, distance(place, other));
        }
        return nearest;
    };
    while (chosen.size() < std::min(count, places.size())) {
        chosen.push_back(*std::ranges::max_element(places, {}, alone));
    }
    return chosen;
}

void suggest_walk(const std::vector<Kind>& kinds, const std::vector<Vec3>& places) {
    constexpr size_t EACH = 10;
    constexpr float RIM = 700;  // hardly anybody goes there
    std::vector<Vec3> behind_houses, behind_others;
    for (size_t i = 0; i < places.size(); ++i) {
        if (std::max(std::abs(places[i].x), std::abs(places[i].z)) > RIM) {
            continue;
        }
        int houses = 0, others = 0;
        for (const Kind& kind : kinds) {
            (kind.name == "built" || kind.name == "house" ? houses : others) |= kind.hidden[i * TURNS];
        }
        if (is_hidden(houses)) {
            behind_houses.push_back(places[i]);
        } else if (is_hidden(others)) {
            behind_others.push_back(places[i]);
        }
    }
    std::vector<std::string> walk;
    for (const std::vector<Vec3>& hidden : {behind_houses, behind_others}) {
        for (Vec3 place : spread_out(hidden, EACH)) {
            walk.push_back(format("%.0f,%.0f", place.x, -place.z));
        }
    }
    std::printf("VK_PLACES=\"%s\"\n", join(walk, ";").c_str());
}

}  // namespace

int main(int count, char** words) {
    if (count != 2) {
        std::fputs("map_sight FOLDER\n", stderr);
        return 2;
    }
    std::string folder = words[1];
    std::vector<Kind> kinds = read_kinds(read_model(folder + "/map.glb"));
    std::vector<Vec3> places = walkable(read_model(folder + "/nav.glb"));
    packaging::in_parallel(kinds.size(), [&](size_t i) { look(kinds[i], places); });
    report(kinds, places);
    suggest_walk(kinds, places);
    return 0;
}
