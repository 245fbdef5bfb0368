#include "gateway/world/typed.h"

#include "engine/base/text.h"

namespace gateway {

std::string typed(std::string_view hex) {
    using namespace engine;
    constexpr char32_t FIRST_THAI = 0xE01;
    constexpr unsigned char FIRST = 0xA1;
    std::u32string signs;
    for (size_t i = 0; i + 1 < hex.size(); i += 2) {
        auto digit = [&](char c) { return is_digit(char32_t(c)) ? c - '0' : (c | 32) - 'a' + 10; };
        int byte = digit(hex[i]) * 16 + digit(hex[i + 1]);
        signs += byte >= FIRST ? FIRST_THAI + char32_t(byte - FIRST) : byte >= ' ' ? char32_t(byte) : U'?';
    }
    return replaced(from_code_points(signs), "|", " ");
}

}  // namespace gateway
