/*
 * Collects the parts of a model in flat lists, in which each is known by its index, and flattens
 * the tree of nodes into bare triangle corners in the model's space.
 */
#include "engine/scene/model_parts.h"

namespace engine {
namespace {

template <class T>
int add_to(std::vector<T>& all, T one) {
    all.push_back(std::move(one));
    return int(all.size()) - 1;
}

}  // namespace

int ModelParts::add(ModelPicture picture) { return add_to(pictures, std::move(picture)); }
int ModelParts::add(ModelMaterial material) { return add_to(materials, std::move(material)); }
int ModelParts::add(ModelMesh mesh) { return add_to(meshes, std::move(mesh)); }
int ModelParts::add(ModelNode node) { return add_to(nodes, std::move(node)); }

std::vector<Vec3> corners_of(const ModelParts& parts) {
    std::vector<Vec3> corners;
    std::vector<Placement> places;
    for (const ModelNode& node : parts.nodes) {
        // Added before nodes without a mesh are skipped, so that an index in `places` is a node's
        // number. A parent must stand earlier in the list, or its place isn't there yet.
        places.push_back(node.parent < 0 ? node.placement : places[size_t(node.parent)] * node.placement);
        if (node.mesh < 0) {
            continue;
        }
        for (const Surface& surface : parts.meshes[size_t(node.mesh)].mesh->surfaces()) {
            for (uint32_t vertex : surface.triangles()) {
                corners.push_back(places.back() * surface.position(vertex));
            }
        }
    }
    return corners;
}

}  // namespace engine
