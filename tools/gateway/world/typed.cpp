#include "gateway/world/typed.h"

#include "engine/base/bytes.h"

#include <algorithm>
#include <cstdint>

namespace gateway {

std::string typed(std::string_view hex) {
    std::string words = engine::from_tis620(engine::from_hex(hex));
    std::ranges::replace_if(words, [](char c) { return c == '|' || uint8_t(c) < ' '; }, ' ');
    return words;
}

}  // namespace gateway
