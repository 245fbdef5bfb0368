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

}  // namespace engine
