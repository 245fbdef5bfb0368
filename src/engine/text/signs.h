// Cuts a text into what its reader takes for single signs, and chooses a face for each.
// For the files of this room only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct FontFaces;

struct Signs {
    // Same length as the text that was given. Whatever can't or shouldn't be shown has become a WORD_JOINER.
    std::u32string codes;
    std::vector<uint32_t> begins;  // the first code point of each sign
    std::vector<uint8_t> faces;    // one for each code point
};

constexpr char32_t WORD_JOINER = 0x2060;

Signs find_signs(const FontFaces& faces, std::string_view text);

}  // namespace engine
