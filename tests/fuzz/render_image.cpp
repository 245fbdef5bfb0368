// Pictures from packs and from the network. The first byte says what the rest is taken for.
#include "engine/render/image.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string_view bytes(reinterpret_cast<const char*>(data), size);
    if (bytes.starts_with("S")) {
        engine::draw_svg(bytes.substr(1), 32, 24);
    } else {
        engine::decode_image(bytes);
    }
    return 0;
}
