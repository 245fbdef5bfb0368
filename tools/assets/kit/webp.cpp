#include "assets/kit/webp.h"

#include "assets/kit/workshop.h"

#include <webp/encode.h>
#include <fstream>

namespace assets {

void save_webp(const std::filesystem::path& file, const engine::Image& image, float quality) {
    uint8_t* bytes = nullptr;
    int row = image.width * 4;
    size_t size = quality >= 100 ? WebPEncodeLosslessRGBA(image.pixels.data(), image.width, image.height, row, &bytes)
                                 : WebPEncodeRGBA(image.pixels.data(), image.width, image.height, row, quality, &bytes);
    std::filesystem::create_directories(file.parent_path());
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes), std::streamsize(size));
    WebPFree(bytes);
    if (size == 0 || !out) {
        fail("can't write " + file.string());
    }
}

}  // namespace assets
