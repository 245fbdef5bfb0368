// Where one can stand, how to get there, and how places of the server and of the scene turn into each other: the
// scene's z runs the other way, and its ground may lie lower by `yoff`.
//
//     actor.move_to(map.scene_point(at(m, "pos")), map.goal_of(m), true);
//     net().send({{"c", "move"}, {"from", map.v2g(player.position())}, ...});
//
// Before the ground is loaded, and on maps without any, there is none anywhere.
#pragma once

#include "engine/nav/walk_mesh.h"
#include "world/world_base.h"

#include <memory>
#include <optional>
#include <vector>

namespace velkor {

class WorldMap {
public:
    explicit WorldMap(WorldBase& base) : _base(base) {}

    // Reads the walk mesh in the background.
    Task<> load(std::string path);
    void set_ground(std::shared_ptr<WalkMesh> ground) { _space = std::move(ground); }

    // ---- places
    float yoff = 0;
    // Without `yoff`: for what stands in the map's own files.
    static Vec3 g2v(const Value& place);
    Vec3 scene_point(const Value& place) const { return g2v(place) - Vec3{0, yoff, 0}; }
    // Where the own character stands when it is put there. That is on the ground, and on other ground where there is
    // none: from outside of the map it could never walk back.
    Vec3 standing_at(const Value& place) const { return on_ground(scene_point(place)); }
    // Where a message lets somebody go; none when he stands.
    std::optional<Vec3> goal_of(const Value& m) const;
    List v2g(Vec3 point) const;

    // ---- the ground
    // Below a place or not far above it.
    std::optional<float> ground_y(float x, float z, float y) const;
    std::optional<Vec3> closest_ground(Vec3 point) const { return _space ? _space->closest(point) : std::nullopt; }
    bool floor_near(float x, float z, float y) const;
    // The first ground on a straight line.
    std::optional<Vec3> hit(Vec3 from, Vec3 to) const;
    // Empty when there is no way.
    std::vector<Vec3> find_path(Vec3 from, Vec3 to);

    // Where the own character arrives. Finds `yoff` by it.
    Vec3 land();

private:
    Vec3 on_ground(Vec3 point) const;

    WorldBase& _base;
    std::shared_ptr<WalkMesh> _space;  // searching a path needs it for itself
};

}  // namespace velkor
