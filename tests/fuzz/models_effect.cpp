// Reads whatever is in the bytes as an effect file, writes it again, and plays it for a while. Make the first inputs
// from the files in data/fx/eff of the built assets.
#include "engine/scene/camera_node.h"
#include "engine/tree/tree.h"
#include "models/effects/fx.h"

#include <cstdio>
#include <cstdlib>

namespace velkor {
namespace {

// Names would fill the caches, and pictures and models have fuzzers of their own.
void forget_names(EffectFile& effect) {
    for (EffectPart& part : effect.parts) {
        std::visit(
            [](auto& def) {
                if constexpr (requires { def.texture; }) {
                    def.texture = def.texture.empty() ? "" : "dot";
                }
                if constexpr (requires { def.mesh; }) {
                    def.mesh.clear();
                }
                if constexpr (requires { def.effect; }) {
                    def.effect = "null";
                }
            },
            part.what);
    }
}

void play(const EffectFile& effect) {
    Node& world = Tree::main().root().add<Node3D>();
    world.add<CameraNode>().look({0, 60, 95}, {});
    Fx& fx = world.add<Fx>();
    fx.ground_cb = [](float x, float, float) { return x > 0 ? std::optional(0.f) : std::nullopt; };
    FxInst inst(fx, std::make_shared<EffectFile>(effect), {.target = Vec3{30, 0, 0}, .loop = true}, 0);
    for (float seconds : {0.016f, 0.1f, 0.f, 0.016f, 0.1f, 0.1f, 0.1f}) {
        Tree::main().update(double(seconds));
        inst.update({.dt = seconds, .cam_pos = {0, 60, 95}});
    }
}

}  // namespace
}  // namespace velkor

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    return std::freopen("/dev/null", "w", stdout) ? 0 : 1;  // the log
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace velkor;
    std::optional<EffectFile> effect = read_effect({reinterpret_cast<const char*>(data), size});
    if (!effect) {
        return 0;
    }
    std::optional<EffectFile> again = read_effect(write_effect(*effect));
    if (!again || again->parts.size() != effect->parts.size()) {
        std::abort();
    }
    forget_names(*effect);
    play(*effect);
    Tree::main().clear();
    return 0;
}
