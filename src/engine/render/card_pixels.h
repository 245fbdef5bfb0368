// The pixels of a texture in the form in which the card wants them. Made on worker threads.
#pragma once

#include "engine/render/texture.h"

#include <GLES3/gl3.h>

#include <optional>
#include <string>
#include <vector>

namespace engine {

struct CardPixels {
    struct Level {
        int width = 0, height = 0;
        size_t at = 0, size = 0;  // in `bytes`
    };

    Vec2 source_size;
    GLenum format = GL_RGBA8;
    int block_height = 1;  // rows that can only be handed over together
    bool compressed = false;
    std::vector<Level> levels;  // only the first, where the card makes its own mipmaps
    std::vector<uint8_t> bytes;
};

// What the worker needs to know of the card and of the settings.
struct PixelRules {
    TextureUse use = TextureUse::PICTURE;
    bool mipmaps = false;
    bool astc = false;
    int largest = 2048;
};

// From the bytes of a picture file; none when it is broken.
std::optional<CardPixels> pixels_from_file(const std::string& bytes, const PixelRules& rules);
CardPixels pixels_from_image(Image image, const PixelRules& rules);

}  // namespace engine
