#include "play/pets/food_amount.h"

#include "engine/base/text.h"

#include <algorithm>

namespace velkor {
namespace {

using engine::is_digit;

std::optional<int> percent_at(std::u32string_view s, size_t place) {
    constexpr size_t MOST_DIGITS = 3;
    int number = 0;
    size_t end = place;
    for (; end < s.size() && end < place + MOST_DIGITS && is_digit(s[end]); ++end) {
        number = 10 * number + int(s[end] - U'0');
    }
    if (end == place) {
        return std::nullopt;
    }
    size_t sign = s.find_first_not_of(U" \t\n", end);
    bool is_percent = sign != s.npos && s[sign] == U'%';
    return is_percent ? std::optional(std::clamp(number, 1, 100)) : std::nullopt;
}

}  // namespace

std::optional<int> percent_in_name(std::string_view name) {
    std::u32string s = engine::code_points(name);
    for (size_t i = 0; i < s.size(); ++i) {
        if (std::optional<int> found = percent_at(s, i)) {
            return found;
        }
    }
    return std::nullopt;
}

std::optional<int> percent_in_description(std::string_view description) {
    constexpr std::u32string_view FULL = U"อิ่ม";
    constexpr size_t FARTHEST = 24;
    std::u32string s = engine::code_points(description);
    for (size_t word = s.find(FULL); word != s.npos; word = s.find(FULL, word + 1)) {
        size_t begin = word + FULL.size(), number = s.find_first_of(U"0123456789%", begin);
        if (number == s.npos || number > begin + FARTHEST) {
            continue;
        }
        if (std::optional<int> found = percent_at(s, number)) {
            return found;
        }
    }
    return std::nullopt;
}

}  // namespace velkor
