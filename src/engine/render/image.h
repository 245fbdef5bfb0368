// Pictures in memory: eight bits a channel, straight opacity, rows from the top. No function here touches the
// graphics card, so all of them may run on worker threads.
#pragma once

#include "engine/base/math.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Image {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> pixels;  // red, green, blue, opacity

    Image() = default;
    Image(int w, int h) : width(w), height(h), pixels(size_t(w) * size_t(h) * 4) {}

    bool empty() const { return pixels.empty(); }
    uint8_t* at(int x, int y) { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    const uint8_t* at(int x, int y) const { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    void set(int x, int y, Color color);
};

// WebP, PNG or JPEG, told apart by their first bytes. None when it is none of them, broken or absurdly large.
std::optional<Image> decode_image(std::string_view bytes);
// Drawn at exactly this size in pixels; none when the text can't be drawn. Dashed lines come out solid.
std::optional<Image> draw_svg(std::string_view svg, int width, int height);
std::string encode_png(const Image& image);
Image scaled(const Image& image, int width, int height);

}  // namespace engine
