// All quads of effects that share a texture and a way of blending: one drawing call, made anew in every frame.
//
//     FxBatch& sparks = fx.batch("dot", pu(SparkBlend::ADD, Gain::PLAIN));
//     sparks.quad(corners, OC, color);                     // in effect space
#pragma once

#include "engine/scene/quads_node.h"
#include "models/effects/fx_space.h"
#include "models/effects/fx_values.h"

#include <array>

namespace velkor {

// How something meets what lies behind it.
struct FxBlend {
    enum Mode : uint8_t { MIX, SUBTRACT, ADD, SOLID };
    Mode mode = MIX;
    float gain = 1;
    float cut = 1 / 255.f;  // solid things have holes where they are clearer than this
    bool fog = true;

    bool operator==(const FxBlend&) const = default;
};

// Of sprites, squares, bolts and trails.
FxBlend ac(SpriteBlend blend, float cut = FxBlend().cut);
// Of sparks and meshes.
FxBlend pu(SparkBlend blend, Gain gain);

// Seen from both sides and never lit. Without a texture it shows the plain colour.
Material fx_material(TexturePtr texture, const FxBlend& blend);

using FxQuad = std::array<Vec3, 4>;

class FxBatch : public QuadsNode {
public:
    explicit FxBatch(MaterialPtr material) : QuadsNode(std::move(material)) {}

    // Corners in the order top left, top right, bottom left, bottom right.
    void quad(const FxQuad& at, const FxCorners& uv, Color color) {
        std::span<Quads::Corner> to = add(1);
        uint32_t bits = Quads::bytes_of(color);
        for (size_t i = 0; i < to.size(); ++i) {
            to[i] = {w2g(at[i]), uv[i], bits};
        }
    }
};

}  // namespace velkor
