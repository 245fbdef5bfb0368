#include "play/clubs/mark_pixels.h"

#include "engine/base/bytes.h"

#include <algorithm>
#include <vector>

namespace velkor {
namespace {

constexpr size_t BYTES = std::tuple_size_v<MarkPixels> * 4;

using Drawing = std::array<std::string_view, MARK_HEIGHT>;

// Foreground is "#", light is "o", all else background.
PresetMark preset(std::string_view name, uint32_t back, uint32_t front, const Drawing& rows) {
    constexpr uint32_t EVERY_CHANNEL = 0x010101, HALF = 0x7f7f7f;
    uint32_t light = ((front >> 1) & HALF) + 0x7f * EVERY_CHANNEL + (front & EVERY_CHANNEL);
    PresetMark mark{name, {}};
    for (size_t i = 0; i < mark.pixels.size(); ++i) {
        char sign = rows[i / MARK_WIDTH][i % MARK_WIDTH];
        mark.pixels[i] = sign == '#' ? front : sign == 'o' ? light : back;
    }
    return mark;
}

std::vector<PresetMark> draw_presets() {
    return {preset("โล่", 0x2a5bd7, 0xffd34d,
                   {
                       "...##########...",
                       "...#oooooooo#...",
                       "...#o#oooo#o#...",
                       "...#o#oooo#o#...",
                       "...#oo#oo#oo#...",
                       "...#ooo##ooo#...",
                       "....#oooooo#....",
                       ".....#oooo#.....",
                       "......#oo#......",
                       ".......##.......",
                       "................",
                   }),
            preset("ดาว", 0x1b2342, 0xffd34d,
                   {
                       ".......##.......",
                       ".......##.......",
                       "......####......",
                       "################",
                       "..############..",
                       "....########....",
                       "....########....",
                       "...####..####...",
                       "..###......###..",
                       ".##..........##.",
                       "................",
                   }),
            preset("หัวใจ", 0x2a1622, 0xff4a6a,
                   {
                       "................",
                       "...###....###...",
                       "..#####..#####..",
                       ".##############.",
                       ".##############.",
                       "..############..",
                       "...##########...",
                       "....########....",
                       ".....######.....",
                       ".......##.......",
                       "................",
                   }),
            preset("ดาบไขว้", 0x121830, 0xdfe6f8,
                   {
                       "#..............#",
                       ".#............#.",
                       "..#..........#..",
                       "...#........#...",
                       "....#......#....",
                       ".....#....#.....",
                       "......#..#......",
                       ".......##.......",
                       "......####......",
                       ".....##..##.....",
                       "....##....##....",
                   }),
            preset("มงกุฎ", 0x3a1420, 0xffd34d,
                   {
                       "................",
                       "#......#......#.",
                       "##....###....##.",
                       "###..#####..###.",
                       "###############.",
                       "###############.",
                       "#o##o##o##o##o#.",
                       "###############.",
                       "###############.",
                       "................",
                       "................",
                   }),
            preset("ธง", 0x0b0f20, 0x45d08a,
                   {
                       ".#..............",
                       ".########.......",
                       ".###########....",
                       ".##############.",
                       ".###########....",
                       ".########.......",
                       ".#..............",
                       ".#..............",
                       ".#..............",
                       ".#..............",
                       "###.............",
                   })};
}

}  // namespace

std::string mk_b64(const MarkPixels& pixels) {
    std::string bytes;
    for (uint32_t pixel : pixels) {
        for (int shift : {0, 8, 16}) {
            bytes += char(uint8_t(pixel >> shift));
        }
        bytes += char(0xff);
    }
    return to_base64(bytes);
}

std::optional<MarkPixels> read_mark(std::string_view base64) {
    constexpr size_t LONGEST = 8 * BYTES, ENOUGH = (BYTES + 2) / 3 * 4;
    if (base64.size() > LONGEST) {
        return std::nullopt;
    }
    std::string bytes = from_base64(base64.substr(0, ENOUGH));
    if (bytes.size() < BYTES || std::ranges::all_of(bytes, [](char byte) { return byte == 0; })) {
        return std::nullopt;
    }
    MarkPixels pixels;
    for (size_t i = 0; i < pixels.size(); ++i) {
        pixels[i] = u32_at(bytes, 4 * i) & 0xffffff;
    }
    return pixels;
}

Picture mk_tex(const MarkPixels& pixels) {
    Image image(MARK_WIDTH, MARK_HEIGHT);
    for (size_t i = 0; i < pixels.size(); ++i) {
        image.set(int(i) % MARK_WIDTH, int(i) / MARK_WIDTH, Color::argb(0xff000000 | pixels[i]));
    }
    return {make_texture(std::move(image), {.filter = Filter::NEAREST}), {}};
}

void mk_fill(MarkPixels& pixels, int start, uint32_t color) {
    uint32_t from = pixels[size_t(start)];
    if (from == color) {
        return;
    }
    std::vector<int> next{start};
    while (!next.empty()) {
        int i = next.back();
        next.pop_back();
        if (pixels[size_t(i)] != from) {
            continue;
        }
        pixels[size_t(i)] = color;
        int column = i % MARK_WIDTH, row = i / MARK_WIDTH;
        if (column > 0) {
            next.push_back(i - 1);
        }
        if (column + 1 < MARK_WIDTH) {
            next.push_back(i + 1);
        }
        if (row > 0) {
            next.push_back(i - MARK_WIDTH);
        }
        if (row + 1 < MARK_HEIGHT) {
            next.push_back(i + MARK_WIDTH);
        }
    }
}

std::span<const PresetMark> preset_marks() {
    static const std::vector<PresetMark> ALL = draw_presets();
    return ALL;
}

}  // namespace velkor
