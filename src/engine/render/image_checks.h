// What is known about a picture before a decoder sees it. The libraries believe what a file says about itself, so
// whatever would cost too much memory or time is turned away here.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

constexpr int MAX_IMAGE_SIDE = 8192;
constexpr int64_t MAX_IMAGE_PIXELS = 4096 * 4096;

enum class ImageKind : uint8_t { NONE, WEBP, PNG, JPEG };

struct ImageHeader {
    ImageKind kind = ImageKind::NONE;
    int width = 0;
    int height = 0;

    bool sane() const {
        return kind != ImageKind::NONE && width > 0 && height > 0 && width <= MAX_IMAGE_SIDE &&
               height <= MAX_IMAGE_SIDE && int64_t(width) * height <= MAX_IMAGE_PIXELS;
    }
};

ImageHeader read_image_header(std::string_view bytes);

struct PlainPng {
    std::string bytes;
    // In grey pictures one shade may stand for nothing, from 0 to 255. The library would take the others for colours.
    std::optional<int> clear_shade;
};
// A PNG without anything but its picture; none when it has no end.
std::optional<PlainPng> plain_png(std::string_view bytes);

// The same drawing in words that the library understands; none when it is not for drawing.
std::optional<std::string> prepare_svg(std::string_view svg);

}  // namespace engine
