/*
 * Turns the bytes of a picture file, or an image already in memory, into pixels ready for the
 * card. ASTC files keep their blocks where the rules allow it; where that yields nothing they are
 * decoded and go the way of other pictures, through pixels_from_image. There the image is brought
 * under the largest size first, and then its colours are prepared for their use. A file that can't
 * be read gives an empty optional.
 */
#include "engine/render/card_pixels.h"

#include "engine/render/astc.h"
#include "engine/render/edge_colors.h"

namespace engine {
namespace {

// The card's numbers for these formats follow the order of SIZES, so the position in the table is
// the offset: 6x6 stands at 4 and gives 0x93B4, or 0x93D4 for a surface. The 0 for an unknown size
// makes keep_compressed give up.
GLenum astc_format(int block_width, int block_height, bool surface) {
    constexpr int SIZES[][2] = {{4, 4}, {5, 4},  {5, 5},  {6, 5},  {6, 6},   {8, 5},   {8, 6},
                                {8, 8}, {10, 5}, {10, 6}, {10, 8}, {10, 10}, {12, 10}, {12, 12}};
    for (GLenum i = 0; i < std::size(SIZES); ++i) {
        if (SIZES[i][0] == block_width && SIZES[i][1] == block_height) {
            constexpr GLenum FIRST = 0x93B0, FIRST_SRGB = 0x93D0;
            return (surface ? FIRST_SRGB : FIRST) + i;
        }
    }
    return 0;
}

// How often a picture is halved until it is small enough.
int halvings(int width, int height, int largest) {
    // A width of 3000 with a limit of 2048 gives 1, since 3000 >> 1 is 1500. For ASTC the result
    // also serves as the index of a stored level.
    int count = 0;
    while (std::max(width, height) >> count > largest) {
        ++count;
    }
    return count;
}

// As it is, the card reading the blocks itself.
std::optional<CardPixels> keep_compressed(const AstcImage& image, const PixelRules& rules) {
    CardPixels out;
    out.format = astc_format(image.block_width, image.block_height, rules.use == TextureUse::SURFACE);
    out.compressed = true;
    out.block_height = image.block_height;
    const AstcImage::Level& full = image.levels[0];
    size_t first = size_t(halvings(full.width, full.height, rules.largest));
    // A file without a level that is small enough isn't kept either; unpack can still shrink it.
    if (!out.format || first >= image.levels.size()) {
        return std::nullopt;
    }
    size_t last = rules.mipmaps ? image.levels.size() : first + 1;
    for (size_t i = first; i < last; ++i) {
        const AstcImage::Level& level = image.levels[i];
        out.levels.push_back({level.width, level.height, out.bytes.size(), level.blocks.size()});
        out.bytes.insert(out.bytes.end(), level.blocks.begin(), level.blocks.end());
    }
    return out;
}

// For cards that don't know the format. What belongs to the 3D world comes at half size, because it takes four to nine
// times the room.
std::optional<CardPixels> unpack(const AstcImage& image, const PixelRules& rules) {
    bool halve = rules.use != TextureUse::PICTURE;
    size_t small_enough = size_t(halvings(image.levels[0].width, image.levels[0].height, rules.largest));
    // Level 1 already has half the size. A file with a single level ends up at 0, which is then
    // scaled below.
    size_t level = std::min(std::max<size_t>(halve, small_enough), image.levels.size() - 1);
    std::optional<Image> pixels = decode_astc(image, level, rules.use == TextureUse::SURFACE);
    if (!pixels) {
        return std::nullopt;
    }
    if (halve && level == 0) {
        pixels = scaled(*pixels, std::max(1, pixels->width / 2), std::max(1, pixels->height / 2));
    }
    return pixels_from_image(std::move(*pixels), rules);
}

std::optional<CardPixels> pixels_from_astc(const std::string& bytes, const PixelRules& rules) {
    std::optional<AstcImage> image = read_astc(bytes);
    if (!image) {
        return std::nullopt;
    }
    std::optional<CardPixels> out;
    // The UI wants colours multiplied by their opacity, which can't be done in blocks.
    if (rules.astc && rules.use != TextureUse::PICTURE) {
        out = keep_compressed(*image, rules);
    }
    if (!out) {
        out = unpack(*image, rules);
    }
    // Needed after unpack, which recorded the size of what it decoded instead of the full one.
    if (out) {
        out->source_size = {float(image->levels[0].width), float(image->levels[0].height)};
    }
    return out;
}

void multiply_by_opacity(std::vector<uint8_t>& pixels) {
    for (uint8_t *p = pixels.data(), *end = p + pixels.size(); p != end; p += 4) {
        if (p[3] == 255) {
            continue;
        }
        for (int i = 0; i < 3; ++i) {
            // Division by 255 with rounding, done in shifts: 200 at opacity 128 gives 25728, and
            // (25728 + 100) >> 8 is 100.
            unsigned product = unsigned(p[i]) * p[3] + 128;
            p[i] = uint8_t((product + (product >> 8)) >> 8);
        }
    }
}

}  // namespace

CardPixels pixels_from_image(Image image, const PixelRules& rules) {
    CardPixels out;
    out.source_size = {float(image.width), float(image.height)};
    out.format = rules.use == TextureUse::SURFACE ? GL_SRGB8_ALPHA8 : GL_RGBA8;
    if (int halved = halvings(image.width, image.height, rules.largest)) {
        image = scaled(image, std::max(1, image.width >> halved), std::max(1, image.height >> halved));
    }
    if (rules.use == TextureUse::SURFACE) {
        spread_edge_colors(image);
    }
    out.bytes = std::move(image.pixels);
    if (rules.use == TextureUse::PICTURE) {
        multiply_by_opacity(out.bytes);
    }
    out.levels.push_back({image.width, image.height, 0, out.bytes.size()});
    return out;
}

std::optional<CardPixels> pixels_from_file(const std::string& bytes, const PixelRules& rules) {
    if (is_astc(bytes)) {
        return pixels_from_astc(bytes, rules);
    }
    std::optional<Image> image = decode_image(bytes);
    if (!image || image->empty()) {
        return std::nullopt;
    }
    return pixels_from_image(std::move(*image), rules);
}

}  // namespace engine
