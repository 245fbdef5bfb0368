/*
 * Reads the walk mesh of a map once, keeps it for later callers, and answers questions of height
 * and way by turning z round on the way into the mesh and again on the way out. A map whose file
 * can't be read gets an empty mesh, on which every way leads straight to its goal.
 */
#include "gateway/world/ground.h"

#include "engine/base/log.h"
#include "engine/files/resources.h"
#include "engine/scene/glb_reader.h"

#include <map>

namespace gateway {
namespace {

// The scene has its north the other way round.
Vec3 mirrored(Vec3 place) { return {place.x, place.y, -place.z}; }

std::shared_ptr<Ground> read_ground(const std::string& map) {
    std::string path = "data/maps/" + map + "/nav.glb";
    std::optional<std::string> file = resources().read_bytes(path);
    std::optional<ModelParts> parts = file ? read_glb(*file) : std::nullopt;
    if (!parts) {
        log_warn("Without " + path + " the map is flat and has no walls.");
        return std::make_shared<Ground>();
    }
    return std::make_shared<Ground>(corners_of(*parts));
}

}  // namespace

Vec3 Ground::nearest(Vec3 place) const {
    constexpr float STEP = 15, DEEPEST = -1000;
    Vec3 there = mirrored(place);
    // Searches from 15 above the place down to -1000, so a floor further overhead isn't taken.
    if (std::optional<float> height = _mesh.height(there.x, there.z, place.y + STEP, DEEPEST)) {
        return {place.x, *height, place.z};
    }
    std::optional<Vec3> beside = _mesh.closest(there);
    return beside ? mirrored(*beside) : Vec3{place.x, 0, place.z};
}

std::vector<Vec3> Ground::path(Vec3 from, Vec3 to) {
    if (_mesh.empty()) {
        return {to};
    }
    std::vector<Vec3> way = _mesh.path(mirrored(from), mirrored(to));
    if (way.empty()) {
        return {};
    }
    way.erase(way.begin());
    std::ranges::transform(way, way.begin(), mirrored);
    return way;
}

std::shared_ptr<Ground> ground_of(const std::string& map) {
    static std::map<std::string, std::shared_ptr<Ground>> all;
    // A reference into the map, so what is read stays there, also the flat ground of a failed
    // reading.
    std::shared_ptr<Ground>& ground = all[map];
    if (!ground) {
        ground = read_ground(map);
    }
    return ground;
}

}  // namespace gateway
