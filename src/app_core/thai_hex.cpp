/*
 * Writes text as two hexadecimal digits a letter, squeezing Thai letters into single bytes.
 */
#include "app_core/thai_hex.h"

#include "engine/base/text.h"

namespace velkor {

std::string thai_hex(std::string_view text) {
    using namespace engine;
    constexpr size_t MOST_LETTERS = 64;
    constexpr char32_t ASCII_END = 128, THAI = 0x0E01, THAI_IN_PAGE = 0xA1;
    std::string digits;
    for (char32_t letter : code_points(text_cut(text, MOST_LETTERS))) {
        // "A" gives "41", U+0E01 becomes 0xA1 and gives "a1"; other letters give "3f".
        char32_t byte = letter < ASCII_END ? letter : is_thai(letter) ? letter - THAI + THAI_IN_PAGE : U'?';
        digits += format("%02x", uint32_t(byte));
    }
    return digits;
}

}  // namespace velkor
