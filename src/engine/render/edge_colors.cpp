/*
 * Colours the fully transparent pixels of an image in place, from visible neighbours at most one
 * pixel away or else from the mean of the whole image. Opacity stays 0, so a pixel coloured
 * earlier weighs nothing in the means of later ones.
 */
#include "engine/render/edge_colors.h"

namespace engine {
namespace {

// Colours, each counted as much as it can be seen.
struct Mean {
    // Red 200 at opacity 255 and red 100 at opacity 51 give 56100 / 306, stored as 183.
    uint64_t r = 0, g = 0, b = 0, weight = 0;

    void add(const uint8_t* pixel) {
        r += uint64_t(pixel[0]) * pixel[3];
        g += uint64_t(pixel[1]) * pixel[3];
        b += uint64_t(pixel[2]) * pixel[3];
        weight += pixel[3];
    }
    void store(uint8_t* pixel) const {
        pixel[0] = uint8_t(r / weight);
        pixel[1] = uint8_t(g / weight);
        pixel[2] = uint8_t(b / weight);
    }
};

Mean around(const Image& image, int x, int y) {
    Mean mean;
    for (int ny = std::max(y - 1, 0); ny <= std::min(y + 1, image.height - 1); ++ny) {
        for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, image.width - 1); ++nx) {
            mean.add(image.at(nx, ny));
        }
    }
    return mean;
}

}  // namespace

void spread_edge_colors(Image& image) {
    Mean all;
    size_t hidden = 0;
    for (size_t i = 0; i < image.pixels.size(); i += 4) {
        all.add(&image.pixels[i]);
        hidden += image.pixels[i + 3] == 0;
    }
    // With no visible pixel there is no colour to spread, and store() would divide by zero.
    if (hidden == 0 || all.weight == 0) {
        return;
    }
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            uint8_t* pixel = image.at(x, y);
            if (pixel[3] == 0) {
                Mean near = around(image, x, y);
                (near.weight > 0 ? near : all).store(pixel);
            }
        }
    }
}

}  // namespace engine
