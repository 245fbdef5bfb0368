// The four graphics tiers, and everything that follows from them. All of it can be switched while the game runs.
//
//     Gfx::apply_viewport(stage.view, tier, settings.scale);
//     Gfx::apply_env(stage.view.environment, camera, map_record, tier);
//     MapState state = Gfx::upgrade_map(map, tier);            // once, after the map was loaded
//     ...
//     Gfx::apply_ranges(state, new_tier);
//     Gfx::apply_shaders(state, new_tier);
//
// At tier 3 the world also has a sun, shadows under everyone, and light on its characters: `sun`, `blob`, `lit_model`.
#pragma once

#include "engine/render/view.h"
#include "engine/scene/camera_node.h"
#include "engine/scene/mesh_node.h"

#include <algorithm>
#include <memory>
#include <set>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

// What a map has that changes with the tier. Nodes and materials may go before it.
struct MapState {
    std::vector<Ref<MeshNode>> props;  // drawn many times over
    std::vector<Ref<MeshNode>> grass;  // the same, seen only from nearby
    std::vector<Ref<MeshNode>> small;  // not seen from far away
    std::vector<Ref<MeshNode>> houses;
    std::vector<std::weak_ptr<Material>> mats;
};

class Gfx {
public:
    static constexpr int TIERS = 4;
    static constexpr std::string_view NAMES[TIERS] = {"ประหยัด", "ปกติ", "สวย", "สวยสุด"};
    static constexpr float SCALE[TIERS] = {0.7f, 0.85f, 1, 1};
    static constexpr int MSAA[TIERS] = {0, 0, 2, 4};
    static constexpr float FAR[TIERS] = {1400, 1800, 2400, 3200};
    // From where on figures are drawn with fewer triangles, except for the one at which the camera looks.
    static constexpr float COARSE[TIERS] = {0, 90, 125, 220};
    // How far away things of a map are seen.
    static constexpr float PROP[TIERS] = {550, 850, 1250, 1700};
    static constexpr float PLANT[TIERS] = {450, 650, 900, 1300};
    // Of what a map marks as grass.
    static constexpr float GRASS[TIERS] = {330, 440, 560, 800};
    // Props are hidden by cells of this size.
    static constexpr float SUB = 220, SUB_NEAR = 130;
    // Towards the sun.
    static constexpr Vec3 SUN_DIR{-0.45f, 1, -0.35f};

    // ---- which tier suits this device, from 0 to 2
    static int device_tier();
    static int device_tier(std::string_view graphics_card, bool android);

    // ---- the view. A `scale_override` above 0 takes the place of the tier's own scale.
    static void apply_viewport(View& view, int tier, float scale_override = -1);
    // `map_record` may give the colours "sky" and "fog" as [r, g, b].
    static void apply_env(Environment& environment, CameraNode& camera, const Value& map_record, int tier);

    // ---- maps, as the import tools make them
    static MapState upgrade_map(Node3D& map_root, int tier);
    static void apply_ranges(const MapState& map, int tier);
    static void apply_shaders(const MapState& map, int tier);
    // Shows so much of a house above its sills: 1 is all.
    static void lift_off(MeshNode& house, float left);
    // The features of a map's material at a tier, from those that the import gave it.
    static Features map_shader(const Features& imported, int tier);

    // ---- characters: lit per pixel, or in their plain colours
    // Whether new models shall be lit.
    static inline bool char_lit = false;
    // Off also takes the light from all models that have it.
    static void set_char_lit(bool on);
    // Models share their materials: what looks the same is lit as well.
    static void lit_model(Node& root, bool on);
    static size_t lit_materials() { return _lit_mats.size(); }

    // ---- a round shadow under an actor, and the sun
    static void blob(Node3D& actor, float radius, bool on);
    static void sun(Node& parent, bool on);

private:
    // Whatever the settings hold, tables have four places.
    static constexpr int table_tier(int tier) { return std::clamp(tier, 0, TIERS - 1); }
    static void light_material(const MaterialPtr& material, bool on);

    static inline std::set<std::weak_ptr<Material>, std::owner_less<>> _lit_mats;
};

}  // namespace velkor
