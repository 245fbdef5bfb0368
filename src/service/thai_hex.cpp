/*
 * Cuts the text before converting it, so 64 letters give at most 128 digits.
 */
#include "service/thai_hex.h"

#include "engine/base/bytes.h"
#include "engine/base/text.h"

namespace velkor {

std::string thai_hex(std::string_view text) {
    constexpr size_t MOST_LETTERS = 64;
    return engine::to_hex(engine::to_tis620(engine::text_cut(text, MOST_LETTERS)));
}

}  // namespace velkor
