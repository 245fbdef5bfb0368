/*
 * Splits plants into connected pieces, keeps one of two neighbouring small pieces, enlarged, and
 * writes the result to the coarse triangles of the surface. The fine triangles keep their
 * vertices; the enlarged ones are appended behind them. pieces_of numbers the pieces, sprigs_of
 * picks the leaves, pair_up decides which go, and thin puts the coarse list together. Indices must
 * be plain triangles, as the piece of a corner is found by index / 3.
 */
#include "import/thinning.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <map>
#include <numeric>
#include <utility>

namespace packaging {
namespace {

constexpr size_t SPRIG = 10;  // triangles, at most
constexpr size_t LEAST_SPRIGS = 18;

// For each triangle the number of the piece that it hangs together with.
std::vector<size_t> pieces_of(const Surface& surface) {
    // Vertices are in one piece when their parents lead to the same root. Walking there shortens
    // the path for the next time.
    std::vector<size_t> parent(surface.vertex_count());
    std::iota(parent.begin(), parent.end(), 0);
    auto root = [&](size_t vertex) {
        while (parent[vertex] != vertex) {
            vertex = parent[vertex] = parent[parent[vertex]];
        }
        return vertex;
    };
    std::map<std::array<float, 3>, size_t> places;
    for (size_t i = 0; i < parent.size(); ++i) {
        Vec3 at = surface.position(i);
        // Vertices at exactly the same place count as joined, otherwise a seam in the texture
        // would cut a sprig in two.
        parent[root(i)] = root(places.try_emplace({at.x, at.y, at.z}, i).first->second);
    }
    for (size_t i = 0; i + 2 < surface.indices.size(); i += 3) {
        for (size_t k = 1; k < 3; ++k) {
            parent[root(surface.indices[i + k])] = root(surface.indices[i]);
        }
    }
    std::vector<size_t> pieces(surface.indices.size() / 3);
    for (size_t i = 0; i < pieces.size(); ++i) {
        pieces[i] = root(surface.indices[i * 3]);
    }
    return pieces;
}

struct Sprig {
    std::vector<Vec3> normals;  // of its triangles
    Box box;
    const Sprig* neighbour = nullptr;  // whose place it fills too
    bool taken = false, left_out = false;
    std::map<uint32_t, uint32_t> copies = {};  // of its vertices, for those who are far away

    // Small, and all of it looks the same way: not what the leaves hang on.
    bool is_leaf() const {
        Vec3 all;
        for (Vec3 normal : normals) {
            all += normal;
        }
        // 0.15 allows about 81 degrees between a triangle and the mean direction. A closed twig
        // has triangles that look away from it and fails.
        return normals.size() <= SPRIG &&
               std::ranges::all_of(normals, [&](Vec3 one) { return dot(one, normalized(all)) > 0.15f; });
    }
};
using Sprigs = std::map<size_t, Sprig>;

Sprigs sprigs_of(const Surface& surface, const std::vector<size_t>& pieces) {
    Sprigs sprigs;
    for (size_t i = 0; i + 2 < surface.indices.size(); i += 3) {
        Sprig& sprig = sprigs[pieces[i / 3]];
        Vec3 a = surface.position(surface.indices[i]), b = surface.position(surface.indices[i + 1]),
             c = surface.position(surface.indices[i + 2]);
        sprig.normals.push_back(normalized(cross(b - a, c - a)));
        sprig.box.add(a);
        sprig.box.add(b);
        sprig.box.add(c);
    }
    // Only now are the pieces complete; a trunk, too, begins with few triangles. What is missing
    // from the map afterwards is kept by thin as it is.
    std::erase_if(sprigs, [](const auto& piece) { return !piece.second.is_leaf(); });
    return sprigs;
}

// Of two that are close to each other the larger one stays, so that no side of a crown goes bare.
void pair_up(Sprigs& sprigs) {
    // A sprig marks itself first, so as not to find itself, and then takes the nearest one still
    // free. Of 19 sprigs nine are left out, and the last to find no partner stays without a
    // neighbour. The pointers last because a map doesn't move its elements.
    for (auto& [piece, sprig] : sprigs) {
        if (std::exchange(sprig.taken, true)) {
            continue;
        }
        Sprig* nearest = nullptr;
        for (auto& [other_piece, other] : sprigs) {
            auto far = [&](const Sprig& to) { return distance(to.box.centre(), sprig.box.centre()); };
            if (!other.taken && (!nearest || far(other) < far(*nearest))) {
                nearest = &other;
            }
        }
        if (nearest) {
            bool larger = length(nearest->box.size()) > length(sprig.box.size());
            Sprig &stays = larger ? *nearest : sprig, &goes = larger ? sprig : *nearest;
            stays.neighbour = &goes;
            nearest->taken = goes.left_out = true;
        }
    }
}

// The vertex once more, where the sprig is large enough for two and stands between them.
uint32_t large_copy(Surface& surface, Sprig& sprig, uint32_t vertex) {
    constexpr float LARGER = 1.3f;
    auto [known, is_new] = sprig.copies.try_emplace(vertex, uint32_t(surface.vertex_count()));
    if (is_new) {
        Vec3 middle = sprig.box.centre(), place = middle;
        if (sprig.neighbour) {
            place = mix(middle, sprig.neighbour->box.centre(), 0.5f);
        }
        // With the middle at x = 0 and the neighbour's at 2, a vertex at x = 1 goes to 1 + 1 * 1.3
        // = 2.3.
        Vec3 at = place + (surface.position(vertex) - middle) * LARGER;
        size_t size = surface.format.size(), end = surface.vertices.size();
        surface.vertices.resize(end + size);
        // Only after the resize, which may move the bytes. The whole vertex is copied, then its
        // position, which comes first in it, is overwritten.
        std::memcpy(&surface.vertices[end], &surface.vertices[vertex * size], size);
        std::memcpy(&surface.vertices[end], &at, sizeof at);
    }
    return known->second;
}

void thin(Surface& surface) {
    std::vector<size_t> pieces = pieces_of(surface);
    Sprigs sprigs = sprigs_of(surface, pieces);
    // The coarse list stays empty then.
    if (sprigs.size() < LEAST_SPRIGS) {
        return;
    }
    pair_up(sprigs);
    for (size_t i = 0; i < surface.indices.size(); ++i) {
        auto known = sprigs.find(pieces[i / 3]);
        if (known == sprigs.end()) {
            // The corners of a triangle share a piece, so triangles are kept or left out whole.
            surface.coarse.push_back(surface.indices[i]);
        } else if (!known->second.left_out) {
            surface.coarse.push_back(large_copy(surface, known->second, surface.indices[i]));
        }
    }
}

}  // namespace

void thin_plants(ModelParts& map) {
    for (const ModelNode& node : map.nodes) {
        if (node.copies.empty() || node.mesh < 0) {
            continue;
        }
        Mesh& mesh = *map.meshes[size_t(node.mesh)].mesh;
        for (size_t i = 0; i < mesh.surfaces().size(); ++i) {
            Surface surface = mesh.surface(i);
            // Nodes may share a mesh; a second visit finds the coarse list filled and doesn't thin
            // again.
            if (surface.coarse.empty()) {
                thin(surface);
                mesh.replace(i, std::move(surface));
            }
        }
    }
}

}  // namespace packaging
