#include "assets/hud/hud.h"
#include "assets/kit/workshop.h"

#include <algorithm>
#include <fstream>

namespace assets {

PieceSheet::PieceSheet(Vec2 size, int pixels) : _pixels(pixels), _image(int(size.x) * pixels, int(size.y) * pixels) {}

void PieceSheet::draw(Rect cell, const std::function<void(Relief&)>& piece) {
    constexpr float FINER = 3;
    Relief drawn(cell.size(), float(_pixels) * FINER);
    piece(drawn);
    Image small = drawn.picture(int(cell.w) * _pixels).image();
    int height = std::min(small.height, int(cell.h) * _pixels);
    for (int y = 0; y < height; ++y) {
        std::copy_n(small.at(0, y), small.width * 4, _image.at(int(cell.x) * _pixels, int(cell.y) * _pixels + y));
    }
}

void PieceSheet::save(const std::filesystem::path& file) const {
    std::filesystem::create_directories(file.parent_path());
    std::string bytes = encode_png(_image);
    std::ofstream out(file, std::ios::binary);
    out.write(bytes.data(), std::streamsize(bytes.size()));
    if (bytes.empty() || !out) {
        fail("can't write " + file.string());
    }
}

}  // namespace assets
