// Compressed textures from packs, as workers unpack them for cards that don't know the format.
#include "engine/render/card_pixels.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size < 4) {
        return 0;
    }
    // The first image has a sound header, or nothing would ever get past it: blocks and sides come from the input.
    std::string bytes = "\x13\xAB\xA1\x5C";
    bytes += {char(4 + data[0] % 9), char(4 + data[1] % 9), 1};
    bytes += {char(data[2]), 0, 0, char(data[3]), 0, 0, 1, 0, 0};
    bytes.append(reinterpret_cast<const char*>(data) + 4, size - 4);
    engine::PixelRules rules{engine::TextureUse::SURFACE, true, false, 512};
    engine::pixels_from_file(bytes, rules);
    rules.astc = true;
    engine::pixels_from_file(bytes, rules);
    return 0;
}
