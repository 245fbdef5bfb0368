#include "world/world_map.h"

#include "engine/scene/glb_reader.h"

#include <cmath>

namespace velkor {
namespace {

std::optional<std::shared_ptr<WalkMesh>> read_ground(const std::string& file) {
    std::optional<ModelParts> parts = read_glb(file);
    if (!parts) {
        return std::nullopt;
    }
    return std::make_shared<WalkMesh>(corners_of(*parts));
}

Loader<std::shared_ptr<WalkMesh>>& grounds() {
    static Loader<std::shared_ptr<WalkMesh>> loader(read_ground);
    return loader;
}

// Whatever a message says, it is a place.
float coordinate(const Value& place, size_t axis) {
    constexpr double FARTHEST = 1e6;
    return float(std::clamp(as_real(at(place, axis)), -FARTHEST, FARTHEST));
}

// To hundredths, and never "-0".
double rounded(float coordinate) { return std::round(double(coordinate) * 100) / 100 + 0.0; }

}  // namespace

Task<> WorldMap::load(std::string path) {
    auto ground = co_await _base.load_res(grounds().load(path), 0.6, 0.7, "พื้นที่เดิน");
    if (ground) {
        _space = *ground;
    }
}

// ---- places

Vec3 WorldMap::g2v(const Value& place) { return {coordinate(place, 0), coordinate(place, 1), -coordinate(place, 2)}; }

std::optional<Vec3> WorldMap::goal_of(const Value& m) const {
    const Value& there = at(m, "tar");
    return there.is_null() ? std::nullopt : std::optional(scene_point(there));
}

List WorldMap::v2g(Vec3 point) const { return {rounded(point.x), rounded(point.y + yoff), rounded(-point.z)}; }

// ---- the ground

std::optional<float> WorldMap::ground_y(float x, float z, float y) const {
    constexpr float STEP = 40, FAR = 400;
    if (!_space) {
        return std::nullopt;
    }
    std::optional<float> below = _space->height(x, z, y + STEP, y - FAR);
    return below ? below : _space->height(x, z, y + FAR, y - FAR);
}

bool WorldMap::floor_near(float x, float z, float y) const {
    constexpr float NEAR = 4;
    return _space && _space->height(x, z, y + NEAR, y - NEAR);
}

std::optional<Vec3> WorldMap::hit(Vec3 from, Vec3 to) const { return _space ? _space->hit(from, to) : std::nullopt; }

std::vector<Vec3> WorldMap::find_path(Vec3 from, Vec3 to) {
    return _space ? _space->path(from, to) : std::vector<Vec3>();
}

Vec3 WorldMap::on_ground(Vec3 point) const {
    constexpr float AT_THE_EDGE = 100;
    if (!_space || ground_y(point.x, point.z, point.y)) {
        return point;
    }
    std::optional<Vec3> nearest = _space->closest(point);
    if (nearest && distance(*nearest, point) < AT_THE_EDGE) {
        return *nearest;
    }
    // It isn't of this map: where people arrive there is room to walk.
    Vec3 arrival = g2v(at(_base.tables.map_info, "spawn"));
    return _space->closest(arrival).value_or(point);
}

Vec3 WorldMap::land() {
    // A smaller difference is a slope, and a larger one a place that doesn't belong to this map.
    constexpr float LEAST = 4, MOST = 80;
    bool at_home = _base.tables.move_ok;
    Vec3 place = g2v(at_home ? at(_base.me, "pos") : at(_base.tables.map_info, "spawn"));
    std::optional<float> ground = ground_y(place.x, place.z, place.y);
    if (!ground) {
        return on_ground(place);
    }
    float above = place.y - *ground;
    bool shifted = std::abs(above) >= LEAST && std::abs(above) <= MOST;
    if (at_home && shifted && !floor_near(place.x, place.z, place.y)) {
        yoff = above;
    }
    return {place.x, *ground, place.z};
}

}  // namespace velkor
