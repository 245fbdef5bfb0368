/*
 * Packs pictures into rows of .astc images with the astcenc library and unpacks them again.
 * Reading has two steps: read_astc only checks the headers and notes where the blocks of each
 * level lie, and decode_astc later unpacks one level into pixels. Writing goes the other way and
 * makes each level from the one before by halving it, which gives the very sizes that the reader
 * demands. Unpacking uses a codec kept for each thread, while every call to encode_astc opens its
 * own.
 */
#include "engine/render/astc.h"

#include "engine/base/log.h"
#include "engine/render/edge_colors.h"

// The shared library has C names, which its header only gives when told.
#define ASTCENC_DYNAMIC_LIBRARY
#include <astcenc.h>

#include <cstring>
#include <memory>

namespace engine {
namespace {

constexpr size_t HEADER = 16;
constexpr std::string_view MARK{"\x13\xAB\xA1\x5C", 4};
constexpr size_t BLOCK_BYTES = 16;
constexpr int LARGEST_SIDE = 8192;
constexpr int MOST_PIXELS = 1 << 25;

using Context = std::unique_ptr<astcenc_context, decltype(&astcenc_context_free)>;

// Empty when the library refuses the settings or can't make a context, so callers have to check.
// The context is made for one thread, which is why the calls that use it give 0 as the thread's
// number.
Context open_codec(int block_width, int block_height, bool surface, float effort, unsigned flags) {
    astcenc_config config{};
    astcenc_context* context = nullptr;
    astcenc_profile profile = surface ? ASTCENC_PRF_LDR_SRGB : ASTCENC_PRF_LDR;
    if (astcenc_config_init(profile, unsigned(block_width), unsigned(block_height), 1, effort, flags, &config) ==
        ASTCENC_SUCCESS) {
        astcenc_context_alloc(&config, 1, &context);
    }
    return {context, astcenc_context_free};
}

// Opening a codec takes longer than unpacking a picture, so each worker keeps the last one.
astcenc_context* unpacker(int block_width, int block_height, bool surface) {
    struct Kept {
        int block_width = 0, block_height = 0;
        bool surface = false;
        Context codec{nullptr, astcenc_context_free};
    };
    // The pointer given out belongs to this and dies as soon as the same thread asks for another
    // block size or colour profile. A failed opening leaves the codec empty, so the next call
    // tries again.
    thread_local Kept kept;
    if (!kept.codec || kept.block_width != block_width || kept.block_height != block_height ||
        kept.surface != surface) {
        kept = {block_width, block_height, surface,
                open_codec(block_width, block_height, surface, 0, ASTCENC_FLG_DECOMPRESS_ONLY)};
    }
    return kept.codec.get();
}

constexpr astcenc_swizzle AS_IT_IS{ASTCENC_SWZ_R, ASTCENC_SWZ_G, ASTCENC_SWZ_B, ASTCENC_SWZ_A};

// Blocks that stick out at the right and bottom count in full: 100 by 50 pixels in blocks of 6 by
// 6 make 17 by 9 blocks, 2448 bytes.
size_t size_in_blocks(int width, int height, int block_width, int block_height) {
    size_t across = size_t((width + block_width - 1) / block_width);
    size_t down = size_t((height + block_height - 1) / block_height);
    return across * down * BLOCK_BYTES;
}

int number24(std::string_view bytes, size_t at) {
    return uint8_t(bytes[at]) | uint8_t(bytes[at + 1]) << 8 | uint8_t(bytes[at + 2]) << 16;
}

void put24(std::string& out, int number) {
    for (int shift = 0; shift < 24; shift += 8) {
        out.push_back(char(number >> shift));
    }
}

// Takes one image off the front of `bytes`; false when there is none that fits to those before.
bool take_level(std::string_view& bytes, AstcImage& image) {
    if (bytes.size() < HEADER || !is_astc(bytes)) {
        return false;
    }
    int block_width = bytes[4], block_height = bytes[5];
    int width = number24(bytes, 7), height = number24(bytes, 10);
    // Bytes from 128 up fail here whether char is signed or not, being either below 4 or above 12.
    if (block_width < 4 || block_width > 12 || block_height < 4 || block_height > 12 || bytes[6] != 1) {
        return false;
    }
    // The sides are checked before they are multiplied, so the product is at most 2^26 and fits an
    // int.
    if (width < 1 || height < 1 || width > LARGEST_SIDE || height > LARGEST_SIDE || width * height > MOST_PIXELS ||
        number24(bytes, 13) != 1) {
        return false;
    }
    // A further level must have the same block size and half the sides of the last one, rounded
    // down but at least 1: after 25 by 12 comes 12 by 6.
    if (!image.levels.empty()) {
        const AstcImage::Level& last = image.levels.back();
        if (block_width != image.block_width || block_height != image.block_height ||
            width != std::max(1, last.width / 2) || height != std::max(1, last.height / 2)) {
            return false;
        }
    }
    size_t size = size_in_blocks(width, height, block_width, block_height);
    if (bytes.size() - HEADER < size) {
        return false;
    }
    // Nothing in the image changes before all checks are done, so a bad level leaves the earlier
    // ones usable.
    image.block_width = block_width;
    image.block_height = block_height;
    image.levels.push_back({width, height, bytes.substr(HEADER, size)});
    bytes.remove_prefix(HEADER + size);
    return true;
}

bool add_level(std::string& out, const Image& image, astcenc_context* codec, int block) {
    out.append(MARK);
    out.push_back(char(block));
    out.push_back(char(block));
    out.push_back(1);
    put24(out, image.width);
    put24(out, image.height);
    put24(out, 1);
    size_t size = size_in_blocks(image.width, image.height, block, block);
    size_t at = out.size();
    out.resize(at + size);
    void* rows = const_cast<uint8_t*>(image.pixels.data());
    astcenc_image from{unsigned(image.width), unsigned(image.height), 1, ASTCENC_TYPE_U8, &rows};
    auto* to = reinterpret_cast<uint8_t*>(out.data() + at);
    astcenc_error error = astcenc_compress_image(codec, &from, &AS_IT_IS, to, size, 0);
    // The same codec packs the next mipmap, and the library wants a reset between two images.
    astcenc_compress_reset(codec);
    return error == ASTCENC_SUCCESS;
}

}  // namespace

bool is_astc(std::string_view bytes) { return bytes.starts_with(MARK); }

std::optional<AstcImage> read_astc(std::string_view bytes) {
    AstcImage image;
    while (take_level(bytes, image)) {
    }
    return image.levels.empty() ? std::nullopt : std::optional(std::move(image));
}

std::optional<Image> decode_astc(const AstcImage& image, size_t level, bool surface) {
    const AstcImage::Level& from = image.levels[level];
    astcenc_context* codec = unpacker(image.block_width, image.block_height, surface);
    if (!codec) {
        return std::nullopt;
    }
    Image out(from.width, from.height);
    void* rows = out.pixels.data();
    astcenc_image to{unsigned(from.width), unsigned(from.height), 1, ASTCENC_TYPE_U8, &rows};
    auto* blocks = reinterpret_cast<const uint8_t*>(from.blocks.data());
    astcenc_error error = astcenc_decompress_image(codec, blocks, from.blocks.size(), &to, &AS_IT_IS, 0);
    astcenc_decompress_reset(codec);
    return error == ASTCENC_SUCCESS ? std::optional(std::move(out)) : std::nullopt;
}

std::string encode_astc(const Image& image, const AstcOptions& options) {
    std::string out;
    Context codec = open_codec(options.block, options.block, options.surface, options.effort, 0);
    Image level = image;
    auto add = [&] {
        if (options.surface) {
            spread_edge_colors(level);
        }
        return add_level(out, level, codec.get(), options.block);
    };
    bool good = codec && !image.empty() && add();
    // 100 by 50 goes on with 50 by 25, 25 by 12, 12 by 6, 6 by 3, 3 by 1 and 1 by 1. Edge colours
    // are spread in `level` itself, so the next one is scaled from pixels that were already
    // treated.
    while (good && options.mipmaps && (level.width > 1 || level.height > 1)) {
        level = scaled(level, std::max(1, level.width / 2), std::max(1, level.height / 2));
        good = add();
    }
    // One failed level throws away the whole result, so a caller gets either all levels or an
    // empty string.
    if (!good) {
        log_warn("a picture can't be compressed");
        return {};
    }
    return out;
}

}  // namespace engine
