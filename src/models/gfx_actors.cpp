// What makes characters belong to the place where they stand: light, a shadow, the sun.
#include "engine/render/shader.h"
#include "engine/scene/light_node.h"
#include "models/gfx.h"

namespace velkor {
namespace {

// On materials that `lit_model` changed.
constexpr std::string_view LIT = "vk_lit";

// `blob_mesh` refers to this shader by the family name "blob", so both names must change together.
const ShaderFamily blob_family("blob",
#include "models/blob.glsl"
);

// Built at the first call and then shared by all shadows. The plane measures 1 by 1, so an actor's
// shadow gets its size from its node alone, and a change to this material shows under everyone.
const MeshPtr& blob_mesh() {
    static const MeshPtr mesh = [] {
        auto material = std::make_shared<Material>();
        material->name = "blob";
        material->family = "blob";
        material->transparency = Transparency::BLEND;
        material->lit = false;
        material->two_sided = true;
        material->fog = false;
        material->priority = -1;
        return make_mesh(plane_shape({1, 1}), material);
    }();
    return mesh;
}

// Materials that are already lit are refused: switching off sets `lit` to false and would take
// away light that they had from the start.
bool can_be_lit(const Material& material) {
    return material.family == "standard" && !material.lit && material.blending == Blending::MIX &&
           material.transparency != Transparency::BLEND;
}

}  // namespace

// ---- light on characters

void Gfx::light_material(const MaterialPtr& material, bool on) {
    // The tag tells materials changed here from all others, so switching off leaves the others
    // alone, and switching on twice changes nothing more.
    bool tagged = material->tags.contains(LIT);
    if (!on) {
        if (tagged) {
            material->lit = false;
            material->rim = 0;
            remove(material->tags, LIT);
        }
        return;
    }
    if (!tagged) {
        if (!can_be_lit(*material)) {
            return;
        }
        material->tags[LIT] = true;
        material->lit = true;
        material->specular = 0;
        material->roughness = 1;
        material->metallic = 0;
        material->rim = 0.5f;
        material->rim_tint = 0.5f;
    }
    // Copies of a lit material have its tag, but are not known yet.
    if (_lit_mats.insert(material).second) {
        // Runs only when a material is new to the set, so repeated calls for the same one skip the
        // sweep. The set orders by owner, which still works for entries whose material is gone.
        std::erase_if(_lit_mats, [](const std::weak_ptr<Material>& known) { return known.expired(); });
    }
}

void Gfx::lit_model(Node& root, bool on) {
    for (MeshNode* node : root.all<MeshNode>()) {
        // A node with a material of its own is passed over, as is one without a mesh.
        if (!node->mesh() || node->material()) {
            continue;
        }
        for (size_t i = 0; i < node->mesh()->surfaces().size(); ++i) {
            if (const MaterialPtr& material = node->shown_material(i)) {
                light_material(material, on);
            }
        }
    }
}

// Switching on only sets the flag; models get their light through `lit_model`. Switching off
// empties the set first, then resets each material that still exists.
void Gfx::set_char_lit(bool on) {
    char_lit = on;
    if (on) {
        return;
    }
    for (const std::weak_ptr<Material>& known : std::exchange(_lit_mats, {})) {
        if (MaterialPtr material = known.lock()) {
            light_material(material, false);
        }
    }
}

// ---- shadows and sun

void Gfx::blob(Node3D& actor, float radius, bool on) {
    constexpr std::string_view NAME = "vk_blob";
    // The shadow is found again by its name, so repeated calls resize it instead of adding
    // another. A child of this name must be a `MeshNode`, as the cast doesn't check it.
    auto* blob = static_cast<MeshNode*>(actor.child(NAME));
    if (!on) {
        if (blob) {
            blob->free();
        }
        return;
    }
    if (!blob) {
        blob = &actor.add<MeshNode>(blob_mesh());
        blob->name = NAME;
        blob->set_range(1100);
    }
    // A radius of 10 gives a shadow 30 wide; 2 is raised to 11 and 60 is held at 150.
    float size = std::clamp(3 * radius, 11.f, 150.f);
    blob->set_placement(Placement::sized({size, 1, size}).at({0, 0.4f, 0}));
}

// Looks for the light by name, so calling it again with the same value changes nothing.
void Gfx::sun(Node& parent, bool on) {
    constexpr std::string_view NAME = "vk_sun";
    Node* sun = parent.child(NAME);
    if (!on && sun) {
        sun->free();
    }
    if (on && !sun) {
        auto& light = parent.add<LightNode>(Color{1, 0.95f, 0.86f}, 0.8f);
        light.name = NAME;
        // `SUN_DIR` points towards the sun, and the light shines the other way.
        light.set_placement(Placement::looking({}, -SUN_DIR));
    }
}

}  // namespace velkor
