// Compressed pictures that most cards read as they are. A file is a row of ordinary .astc images, the full picture
// first and its mipmaps after it. Everything here may run on worker threads.
//
//     std::string bytes = encode_astc(image, {.surface = true});     // for tools; slow
#pragma once

#include "engine/render/image.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct AstcImage {
    struct Level {
        int width = 0, height = 0;
        std::string_view blocks;  // lives as long as the bytes that were read
    };
    int block_width = 0, block_height = 0;
    std::vector<Level> levels;
};

bool is_astc(std::string_view bytes);
// None when it is broken. What follows the first broken level is left out.
std::optional<AstcImage> read_astc(std::string_view bytes);
std::optional<Image> decode_astc(const AstcImage& image, size_t level, bool surface);

struct AstcOptions {
    int block = 6;
    bool surface = false;  // colours of the 3D world rather than values
    bool mipmaps = true;
    float effort = 60;  // from 0 to 100
};
std::string encode_astc(const Image& image, const AstcOptions& options = {});

}  // namespace engine
