#include "world/usual_shaders.h"

#include "engine/render/shader.h"

namespace velkor {
namespace {

using namespace engine;

struct Usual {
    MaterialData look;
    bool on_bones = false;
};

}  // namespace

void prepare_usual_shaders() {
    static const TexturePtr surface = make_texture(Image(1, 1), TextureOptions::surface());
    static const TexturePtr picture = make_texture(Image(1, 1));
    constexpr Color LIGHT{1, 1, 1};
    static const Usual ALL[] = {
        // Figures and what they carry.
        {{.base_texture = surface, .lit = false}, true},
        {{.base_texture = surface, .lit = false, .emission = LIGHT}, true},
        {{.base_texture = surface, .rim = 0.5f, .rim_tint = 0.5f}, true},
        {{.base_texture = surface, .rim = 0.5f, .rim_tint = 0.5f, .emission = LIGHT}, true},
        {{.family = "ghost", .transparency = Transparency::PREPASS, .lit = false}, true},
        // What shines on better gear.
        {{.family = "piece_glow", .features = {"GLOW", "FLOW"}}, true},
        {{.family = "piece_glow", .features = {"LAYERS"}}, true},
        {{.family = "piece_glow", .features = {"LAYERS", "SOFT_LAYERS"}}, true},
        {{.family = "piece_neon", .features = {"BURNS"}}, true},
        // What lies on the ground.
        {{.base_texture = surface}},
        {{.base_texture = surface, .lit = false}},
        {{.transparency = Transparency::CUT,
          .base_texture = surface,
          .specular = 0.5f,
          .emission = LIGHT,
          .emission_texture = surface}},
        // Marks, numbers and signs.
        {{.lit = false}},
        {{.vertex_colors = true, .lit = false}},
        {{.base_texture = picture, .lit = false}},
        {{.base_texture = picture, .vertex_colors = true, .lit = false}},
        // Weather.
        {{.family = "falling"}},
    };
    for (const Usual& usual : ALL) {
        prepare_shader(Material(usual.look), usual.on_bones);
    }
}

}  // namespace velkor
