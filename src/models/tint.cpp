#include "models/tint.h"

#include "models/ghost.h"

namespace velkor {

Tint::Tint(const Node3D& model, Color color) {
    for (MeshNode* mesh : model.all<MeshNode>()) {
        for (size_t i = 0; mesh->mesh() && i < mesh->mesh()->surfaces().size(); ++i) {
            const MaterialPtr& shown = mesh->shown_material(i);
            auto tinted = shown ? std::make_shared<Material>(*shown) : std::make_shared<Material>();
            tinted->base_color = tinted->base_color * color;
            _surfaces.push_back({mesh, i, mesh->surface_material(i), tinted});
            mesh->set_surface_material(i, std::move(tinted));
        }
    }
}

// What somebody else has changed meanwhile stays.
Tint::~Tint() {
    for (const Surface& surface : _surfaces) {
        if (surface.mesh) {
            exchange_material(*surface.mesh, surface.number, surface.tinted, surface.before);
        }
    }
}

}  // namespace velkor
