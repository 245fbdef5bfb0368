#include "engine/render/image.h"

#include "engine/base/log.h"
#include "engine/render/image_checks.h"

#include <SDL_image.h>

#include <cstring>
#include <memory>

namespace engine {
namespace {

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// Once, because the library's own bookkeeping doesn't expect several threads.
void start_decoders() {
    static const int started = IMG_Init(IMG_INIT_WEBP | IMG_INIT_PNG | IMG_INIT_JPG);
    (void)started;
}

SDL_Surface* decode(ImageKind kind, SDL_RWops* source) {
    switch (kind) {
        case ImageKind::WEBP:
            return IMG_LoadWEBP_RW(source);
        case ImageKind::PNG:
            return IMG_LoadPNG_RW(source);
        case ImageKind::JPEG:
            return IMG_LoadJPG_RW(source);
        case ImageKind::NONE:
            break;
    }
    return nullptr;
}

template <class Read>
Surface read_with(std::string_view bytes, Read read) {
    SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    if (!file) {
        return nullptr;
    }
    Surface surface(read(file));
    SDL_RWclose(file);
    return surface;
}

std::optional<Image> image_of(Surface surface) {
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32) {
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    }
    if (!surface || surface->w <= 0 || surface->h <= 0) {
        return {};
    }
    Image image(surface->w, surface->h);
    size_t row = size_t(surface->w) * 4;
    for (int y = 0; y < surface->h; ++y) {
        auto* from = static_cast<const uint8_t*>(surface->pixels) + size_t(y) * size_t(surface->pitch);
        std::memcpy(image.at(0, y), from, row);
    }
    return image;
}

// One shade of a grey picture.
void make_clear(Image& image, int shade) {
    for (size_t i = 0; i < image.pixels.size(); i += 4) {
        image.pixels[i + 3] = image.pixels[i] == shade ? 0 : image.pixels[i + 3];
    }
}

// SDL writes into this as if it were a file.
struct Sink {
    std::string bytes;
    size_t at = 0;
};

size_t write_sink(SDL_RWops* file, const void* from, size_t size, size_t count) {
    auto* sink = static_cast<Sink*>(file->hidden.unknown.data1);
    size_t length = size * count;
    sink->bytes.resize(std::max(sink->bytes.size(), sink->at + length));
    std::memcpy(sink->bytes.data() + sink->at, from, length);
    sink->at += length;
    return count;
}

Sint64 seek_sink(SDL_RWops* file, Sint64 by, int from) {
    auto* sink = static_cast<Sink*>(file->hidden.unknown.data1);
    Sint64 base = from == RW_SEEK_SET ? 0 : Sint64(from == RW_SEEK_CUR ? sink->at : sink->bytes.size());
    sink->at = size_t(std::max<Sint64>(0, base + by));
    return Sint64(sink->at);
}

// Opacity-weighted, or the hidden colour of clear pixels would shine through at the edges.
struct Sum {
    float r = 0, g = 0, b = 0, a = 0;

    void add(const uint8_t* pixel, float weight) {
        float w = weight * float(pixel[3]);
        r += float(pixel[0]) * w;
        g += float(pixel[1]) * w;
        b += float(pixel[2]) * w;
        a += w;
    }
    void store(uint8_t* pixel) const {
        float s = a > 0 ? 1 / a : 0;
        pixel[0] = uint8_t(std::lround(r * s));
        pixel[1] = uint8_t(std::lround(g * s));
        pixel[2] = uint8_t(std::lround(b * s));
        pixel[3] = uint8_t(std::min(255.f, a + 0.5f));
    }
};

struct Tap {
    int from = 0;
    float weight = 0;
};

// Which source pixels make up each new one: those under it when shrinking, the two nearest when growing.
std::vector<std::vector<Tap>> taps(int from, int to) {
    float step = float(from) / float(to);
    float reach = std::max(1.f, step);
    std::vector<std::vector<Tap>> all(static_cast<size_t>(to));
    for (int i = 0; i < to; ++i) {
        float centre = (float(i) + 0.5f) * step;
        float total = 0;
        int first = int(std::floor(centre - reach)), last = int(std::ceil(centre + reach));
        for (int s = first; s <= last; ++s) {
            float weight = std::max(0.f, 1 - std::abs(float(s) + 0.5f - centre) / reach);
            if (weight > 0) {
                all[size_t(i)].push_back({std::clamp(s, 0, from - 1), weight});
                total += weight;
            }
        }
        for (Tap& tap : all[size_t(i)]) {
            tap.weight /= total;
        }
    }
    return all;
}

}  // namespace

void Image::set(int x, int y, Color color) {
    if (x < 0 || y < 0 || x >= width || y >= height) {
        return;
    }
    uint32_t bits = color.rgba8();
    uint8_t* pixel = at(x, y);
    for (int i = 0; i < 4; ++i) {
        pixel[i] = uint8_t(bits >> (24 - 8 * i));
    }
}

std::optional<Image> decode_image(std::string_view bytes) {
    ImageHeader header = read_image_header(bytes);
    if (!header.sane()) {
        return {};
    }
    std::optional<PlainPng> plain;
    if (header.kind == ImageKind::PNG) {
        plain = plain_png(bytes);
        bytes = plain ? std::string_view(plain->bytes) : "";
    }
    start_decoders();
    std::optional<Image> image = image_of(read_with(bytes, [&](SDL_RWops* file) { return decode(header.kind, file); }));
    if (image && plain && plain->clear_shade) {
        make_clear(*image, *plain->clear_shade);
    }
    return image;
}

std::optional<Image> draw_svg(std::string_view svg, int width, int height) {
    if (width <= 0 || height <= 0 || width > MAX_IMAGE_SIDE || height > MAX_IMAGE_SIDE) {
        return {};
    }
    std::optional<std::string> text = prepare_svg(svg);
    if (!text) {
        return {};
    }
    return image_of(read_with(*text, [&](SDL_RWops* file) { return IMG_LoadSizedSVG_RW(file, width, height); }));
}

std::string encode_png(const Image& image) {
    if (image.empty()) {
        return {};
    }
    Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(image.pixels.data()), image.width,
                                                       image.height, 32, image.width * 4, SDL_PIXELFORMAT_RGBA32));
    Sink sink;
    SDL_RWops* file = SDL_AllocRW();
    if (!surface || !file) {
        return {};
    }
    *file = {};
    file->hidden.unknown.data1 = &sink;
    file->write = write_sink;
    file->seek = seek_sink;
    bool written = IMG_SavePNG_RW(surface.get(), file, 0) == 0;
    SDL_FreeRW(file);
    if (!written) {
        log_warn("can't write a PNG");
        return {};
    }
    return std::move(sink.bytes);
}

Image scaled(const Image& image, int width, int height) {
    if (image.empty() || width <= 0 || height <= 0) {
        return {};
    }
    // Columns first, into floats that still carry their weight.
    std::vector<std::vector<Tap>> across = taps(image.width, width), down = taps(image.height, height);
    std::vector<Sum> columns(size_t(width) * size_t(image.height));
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < width; ++x) {
            for (Tap tap : across[size_t(x)]) {
                columns[size_t(y) * size_t(width) + size_t(x)].add(image.at(tap.from, y), tap.weight);
            }
        }
    }
    Image result(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Sum sum;
            for (Tap tap : down[size_t(y)]) {
                const Sum& part = columns[size_t(tap.from) * size_t(width) + size_t(x)];
                sum.r += part.r * tap.weight;
                sum.g += part.g * tap.weight;
                sum.b += part.b * tap.weight;
                sum.a += part.a * tap.weight;
            }
            sum.store(result.at(x, y));
        }
    }
    return result;
}

}  // namespace engine
