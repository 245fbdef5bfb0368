// Surfaces of one material on their way into one large mesh.
#pragma once

#include "engine/render/mesh.h"

#include <compare>
#include <deque>
#include <map>
#include <unordered_map>
#include <vector>

namespace packaging {

using namespace engine;

// What is joined into one mesh.
struct GroupKey {
    enum Kind { SMALL, BIG, TILE };

    int material = -1;
    Kind kind = BIG;
    int x = 0, z = 0;  // the cell or tile

    auto operator<=>(const GroupKey&) const = default;
};

struct Group {
    GroupKey key;
    MeshArrays arrays;

    // Copies a vertex of a surface and gives its new number.
    uint32_t add_vertex(const MeshArrays& from, uint32_t vertex);
};

// All vertices in the space of the map, facing outwards also where the placement mirrors, and plain triangles.
MeshArrays placed_surface(const Surface& surface, const Placement& at);

class Groups {
public:
    Group& at(const GroupKey& key);
    // In the order in which they were first asked for.
    const std::deque<Group>& all() const { return _groups; }

private:
    std::deque<Group> _groups;
    std::map<GroupKey, Group*> _known;
};

// Takes the triangles of one surface to their groups. A vertex is copied once for each group that needs it.
class SurfaceSplitter {
public:
    explicit SurfaceSplitter(const MeshArrays& surface) : _surface(surface) {}

    void add_triangle(Group& to, size_t first_index);

private:
    const MeshArrays& _surface;
    std::unordered_map<Group*, std::unordered_map<uint32_t, uint32_t>> _copied;
};

}  // namespace packaging
