// The mark of a club: a picture of 16 x 11 pixels in plain colours, as it is drawn and as it travels.
//
//     MarkPixels pixels = preset_marks()[2].pixels;
//     mk_fill(pixels, 0, 0x2a5bd7);
//     send_x43("mark", {{"argb", mk_b64(pixels)}});
//     if (std::optional<MarkPixels> mark = read_mark(text(m, "argb"))) show(mk_tex(*mark));
#pragma once

#include "engine/render/texture.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

constexpr int MARK_WIDTH = 16, MARK_HEIGHT = 11;
// Row by row, each as red, green and blue in 24 bits.
using MarkPixels = std::array<uint32_t, size_t(MARK_WIDTH* MARK_HEIGHT)>;

// In base64, as the server wants it.
std::string mk_b64(const MarkPixels& pixels);
// None when it is no mark: too short, empty, or much too long.
std::optional<MarkPixels> read_mark(std::string_view base64);

// With hard pixels, however large it is shown.
Picture mk_tex(const MarkPixels& pixels);

// All that has the colour of this pixel and hangs together with it.
void mk_fill(MarkPixels& pixels, int start, uint32_t color);

struct PresetMark {
    std::string_view name;
    MarkPixels pixels;
};
std::span<const PresetMark> preset_marks();

}  // namespace velkor
