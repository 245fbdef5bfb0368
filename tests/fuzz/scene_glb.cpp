// Puts whatever model is in the bytes into the world and plays its clips. An input is the JSON of a model file, a zero
// byte, and its binary half: so the fuzzer needs not keep the sizes in a file's header right. Make the first inputs
// from tests/data/scene/glb by cutting 20 bytes off the front.
#include "engine/base/bytes.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/glb_reader.h"
#include "engine/scene/glb_writer.h"
#include "engine/scene/model.h"
#include "engine/scene/node3d.h"
#include "engine/scene/stage.h"
#include "engine/tree/tree.h"

#include <cstdio>

namespace engine {
namespace {

std::string file_of(std::string_view input) {
    size_t end = std::min(input.find('\0'), input.size());
    std::string_view json = input.substr(0, end), binary = input.substr(std::min(end + 1, input.size()));
    return "glTF" + u32_bytes(2) + u32_bytes(0) + u32_bytes(uint32_t(json.size())) + "JSON" + std::string(json) +
           u32_bytes(uint32_t(binary.size())) + std::string("BIN\0", 4) + std::string(binary);
}

void live(Node3D& figure) {
    for (AnimationPlayer* player : figure.all<AnimationPlayer>()) {
        for (const std::string& clip : player->clips()) {
            player->play(clip, 0.1);
            player->advance(0.3);
        }
    }
    settle_scenes();
}

}  // namespace
}  // namespace engine

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    return std::freopen("/dev/null", "w", stdout) ? 0 : 1;  // the log
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace engine;
    std::string file = file_of({reinterpret_cast<const char*>(data), size});
    std::optional<ModelParts> parts = read_glb(file);
    read_glb_picture(file, 0);
    if (!parts) {
        return 0;
    }
    write_glb(*parts);
    // Pictures have a fuzzer of their own.
    for (ModelMaterial& material : parts->materials) {
        material.textures.clear();
    }
    live(Tree::main().root().add(Model(std::move(*parts)).instantiate()));
    Tree::main().clear();
    return 0;
}
