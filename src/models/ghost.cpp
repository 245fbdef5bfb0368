/*
 * Swaps the materials of a figure's meshes for see-through copies and puts the former ones back at
 * full opacity. fade walks the meshes; fade_mesh attaches a Faded record that keeps the materials
 * set on the surfaces, and show_surface derives the ghosts from them anew when the opacity
 * changes. exchange_material goes by the same record, so that a material changed under a ghost is
 * the one that comes back later.
 */
#include "models/ghost.h"

#include "engine/render/shader.h"
#include "engine/scene/mesh_node.h"

#include <cmath>

namespace velkor {
namespace {

const ShaderFamily ghost_family("ghost",
#include "models/ghost.glsl"
);

// On a mesh, for as long as it is a ghost.
struct Faded {
    float opacity = 1;
    std::vector<MaterialPtr> own;  // what its surfaces had; none for the mesh's own ones
};

// Null for what has a shader of its own, and keeps it.
MaterialPtr ghost_of(const MaterialPtr& material, float opacity) {
    if (!material || material->family != "standard") {
        return nullptr;
    }
    auto ghost = std::make_shared<Material>();
    ghost->name = material->name;
    ghost->family = "ghost";
    ghost->base_color = material->base_color;
    ghost->base_texture = material->base_texture;
    ghost->vertex_colors = material->vertex_colors;
    ghost->lit = false;
    ghost->transparency = Transparency::PREPASS;
    ghost->alpha_cut = opacity / 2;
    ghost->parameters.set("opacity", opacity);
    // alpha_cut now follows the opacity (0.4 gives 0.2), so the threshold of a cut-out material
    // travels separately, as "hole".
    if (material->transparency == Transparency::CUT) {
        ghost->parameters.set("hole", material->alpha_cut);
    } else if (material->transparency != Transparency::OPAQUE) {
        ghost->features.set("CLEAR_IN_PART");
    }
    return ghost;
}

void show_surface(MeshNode& mesh, size_t surface, const MaterialPtr& own, float opacity) {
    // Its own material goes back first, so that shown_material answers with that one. Otherwise it
    // would still give the last ghost, from which ghost_of makes nothing, and the old opacity
    // would stay.
    mesh.set_surface_material(surface, own);
    if (MaterialPtr ghost = opacity < 1 ? ghost_of(mesh.shown_material(surface), opacity) : nullptr) {
        mesh.set_surface_material(surface, std::move(ghost));
    }
}

void fade_mesh(MeshNode& mesh, float opacity) {
    constexpr float SAME = 0.001f;
    const Faded* before = mesh.find_attached<Faded>();
    if (!mesh.mesh() || std::abs((before ? before->opacity : 1) - opacity) < SAME) {
        return;
    }
    auto& faded = mesh.attached<Faded>();
    size_t surfaces = mesh.mesh()->surfaces().size();
    // Only surfaces not yet remembered are read: the others may show a ghost by now, which must
    // not be kept as their own.
    for (size_t i = faded.own.size(); i < surfaces; ++i) {
        faded.own.push_back(mesh.surface_material(i));
    }
    for (size_t i = 0; i < surfaces; ++i) {
        show_surface(mesh, i, faded.own[i], opacity);
    }
    faded.opacity = opacity;
    if (opacity >= 1) {
        mesh.detach<Faded>();
    }
}

}  // namespace

void fade(const Node3D& figure, float opacity) {
    for (MeshNode* mesh : figure.all<MeshNode>()) {
        fade_mesh(*mesh, opacity);
    }
}

void exchange_material(MeshNode& mesh, size_t surface, const MaterialPtr& from, const MaterialPtr& to) {
    if (mesh.surface_material(surface) == from) {
        mesh.set_surface_material(surface, to);
        return;
    }
    auto* faded = mesh.find_attached<Faded>();
    if (faded && surface < faded->own.size() && faded->own[surface] == from) {
        faded->own[surface] = to;
        show_surface(mesh, surface, to, faded->opacity);
    }
}

}  // namespace velkor
