#include "models/effects/fx_batch.h"

#include "engine/render/shader.h"

namespace velkor {
namespace {

const engine::ShaderFamily fx_family("fx",
#include "models/effects/fx.glsl"
);

}  // namespace

FxBlend ac(SpriteBlend blend, float cut) {
    switch (blend) {
        case SpriteBlend::ADD:
            return {.mode = FxBlend::ADD};
        case SpriteBlend::ADD_2:
            return {.mode = FxBlend::ADD, .gain = 2};
        case SpriteBlend::ADD_4:
            return {.mode = FxBlend::ADD, .gain = 4};
        case SpriteBlend::SOLID:
            return {.mode = FxBlend::SOLID, .cut = cut};
        default:
            return {};
    }
}

FxBlend pu(SparkBlend blend, Gain gain) {
    float factor = gain == Gain::TWICE ? 2 : gain == Gain::FOURFOLD ? 4 : 1;
    switch (blend) {
        case SparkBlend::ADD:
            return {.mode = FxBlend::ADD, .gain = factor};
        case SparkBlend::SUBTRACT:
            return {.mode = FxBlend::SUBTRACT, .gain = factor};
        case SparkBlend::SOLID:
            return {.mode = FxBlend::SOLID, .gain = factor, .cut = 0.5f};
        default:
            return {.gain = factor};
    }
}

Material fx_material(TexturePtr texture, const FxBlend& blend) {
    Material material;
    material.family = "fx";
    material.base_texture = std::move(texture);
    material.lit = false;
    material.two_sided = true;
    material.fog = blend.fog;
    material.alpha_cut = blend.cut;
    material.transparency = blend.mode == FxBlend::SOLID ? Transparency::CUT : Transparency::BLEND;
    material.blending = blend.mode == FxBlend::ADD        ? Blending::ADD
                        : blend.mode == FxBlend::SUBTRACT ? Blending::SUBTRACT
                                                          : Blending::MIX;
    material.parameters.set("gain", blend.gain);
    return material;
}

}  // namespace velkor
