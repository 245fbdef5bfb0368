// Maps at the four tiers: how far their parts are seen, and how their materials are lit.
#include "engine/render/shader.h"
#include "models/gfx.h"
#include "models/map_tags.h"

#include <algorithm>
#include <map>

namespace velkor {
namespace {

const ShaderFamily map_family(MAP_FAMILY,
#include "models/map.glsl"
);

// What the shader knows of props that give way as a whole: how high they are, or -1 for what hangs in the air, how wide
// a trunk or post is to each side, and a crown. Walls are cut open: they are so wide that they may hide somebody far
// from their middle.
Vec3 numbers_of(const MeshNode& prop) {
    constexpr float LOWEST_POST = 12, LOWEST_TREE = 30, LOWEST_GIANT = 90, WIDEST = 1.3f;  // width by height
    constexpr float HANGS = -3.5f, WIDEST_HANGING = 14;
    if (!prop.mesh()) {
        return {};
    }
    const Box& box = prop.mesh()->box();
    float wide = std::max(box.high.x - box.low.x, box.high.z - box.low.z), high = box.high.y;
    if (box.low.y < HANGS && wide < WIDEST_HANGING) {
        return {-1, 0, 0};
    }
    if (high < LOWEST_POST || wide > WIDEST * high) {
        return {};
    }
    if (high < LOWEST_TREE) {
        return {high, wide * 0.35f, 0};
    }
    // One walks below the crowns of giants, between their trunks.
    return high < LOWEST_GIANT ? Vec3{high, 0, high * 0.35f} : Vec3{high, high * 0.06f, high * 0.2f};
}

bool is_seen_from_nearby(const MeshNode& prop) {
    const MaterialPtr& material = prop.mesh() && !prop.mesh()->surfaces().empty() ? prop.shown_material(0) : nullptr;
    return material && material->tags.contains(NEAR_TAG);
}

// Cuts a prop that stands all over the map into one for each cell, so that cells out of range cost nothing.
void split_props(MeshNode& node, float size, std::vector<Ref<MeshNode>>& props) {
    std::map<std::pair<int, int>, std::vector<Placement>> cells;
    for (const Placement& copy : node.copies()) {
        Placement place = node.placement() * copy;
        auto cell = [size](float at) { return int(std::floor(at / size)); };
        cells[{cell(place.origin.x), cell(place.origin.z)}].push_back(place);
    }
    for (auto& [cell, places] : cells) {
        Vec3 middle;
        for (const Placement& place : places) {
            middle += place.origin / float(places.size());
        }
        for (Placement& place : places) {
            place.origin = place.origin - middle;
        }
        auto& prop = node.parent()->add<MeshNode>(node.mesh());
        prop.name = node.name;
        prop.set_position(middle);
        prop.set_copies(std::move(places));
        prop.set_numbers(numbers_of(prop));
        props.emplace_back(&prop);
    }
    node.free();
}

void collect_materials(const MeshNode& node, std::set<MaterialPtr>& materials) {
    size_t surfaces = node.mesh() ? node.mesh()->surfaces().size() : 0;
    for (size_t i = 0; i < surfaces; ++i) {
        if (const MaterialPtr& material = node.shown_material(i)) {
            materials.insert(material);
        }
    }
}

}  // namespace

MapState Gfx::upgrade_map(Node3D& map_root, int tier) {
    MapState map;
    std::set<MaterialPtr> materials;
    for (MeshNode* node : map_root.all<MeshNode>()) {
        collect_materials(*node, materials);
        if (!node->copies().empty()) {
            is_seen_from_nearby(*node) ? split_props(*node, SUB_NEAR, map.grass) : split_props(*node, SUB, map.props);
        } else if (!node->tag(HOUSE_TAG).is_null()) {
            map.houses.emplace_back(node);
            lift_off(*node, 1);
        } else if (node->range() > 0) {
            map.small.emplace_back(node);
        }
    }
    map.mats.assign(materials.begin(), materials.end());
    apply_ranges(map, tier);
    apply_shaders(map, tier);
    return map;
}

void Gfx::lift_off(MeshNode& house, float left) {
    constexpr float IS_HOUSE = -2;
    house.set_numbers({IS_HOUSE, left, 0});
}

void Gfx::apply_ranges(const MapState& map, int tier) {
    tier = table_tier(tier);
    for (const Ref<MeshNode>& prop : map.props) {
        if (prop) {
            prop->set_range(PROP[tier]);
        }
    }
    for (const Ref<MeshNode>& plant : map.grass) {
        if (plant) {
            plant->set_range(GRASS[tier]);
        }
    }
    for (const Ref<MeshNode>& mesh : map.small) {
        if (mesh) {
            bool plants = integer(mesh->tags(), TILE_TAG, OTHER_TILE) == PLANT_TILE;
            mesh->set_range(plants ? PLANT[tier] + 430 : PROP[tier] * 1.25f + 200);
        }
    }
}

void Gfx::apply_shaders(const MapState& map, int tier) {
    for (const std::weak_ptr<Material>& known : map.mats) {
        MaterialPtr material = known.lock();
        if (!material) {
            continue;
        }
        if (material->family != MAP_FAMILY) {
            prepare_shader(*material);  // water and mist look the same at every tier
            continue;
        }
        // Every tier starts from what the import made, never from another tier.
        constexpr std::string_view IMPORTED = "vk_src";
        if (!material->tags.contains(IMPORTED)) {
            std::vector<std::string> names = material->features.names();
            material->tags[IMPORTED] = List(names.begin(), names.end());
        }
        Features imported;
        for (const Value& name : list(material->tags, IMPORTED)) {
            imported.set(as_text(name));
        }
        material->features = map_shader(imported, tier);
        prepare_shader(*material);
        // The tier falls when the device struggles: no moment for compiling.
        Material plain = *material;
        plain.features = map_shader(imported, 0);
        prepare_shader(plain);
    }
}

Features Gfx::map_shader(const Features& imported, int tier) {
    Features features = imported;
    if (table_tier(tier) >= 2) {
        features.set("GRADED");
        features.set("PIXEL_LIGHT", !imported.has(LIGHTMAP));
    }
    return features;
}

}  // namespace velkor
