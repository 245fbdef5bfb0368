/*
 * Checks headers before they go into a request, and finds values in the lines of an answer.
 */
#include "engine/net/headers.h"

#include "engine/base/text.h"

#include <algorithm>

namespace engine {
namespace {

constexpr size_t MAX_HEADERS = 32 * 1024;

bool is_in_name(char c) {
    return (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z') || c == '-' || c == '_';
}
// Catches CR and LF, either of which could end a header line early; bytes from 128 up pass.
bool is_control(char c) { return uint8_t(c) < ' ' || c == 127; }

}  // namespace

bool valid_headers(const Headers& headers) {
    size_t size = 0;
    for (const auto& [name, value] : headers) {
        size += name.size() + value.size();
        if (name.empty() || !std::ranges::all_of(name, is_in_name) || std::ranges::any_of(value, is_control)) {
            return false;
        }
    }
    return size <= MAX_HEADERS;
}

std::string_view header_value(const std::vector<std::string>& lines, std::string_view name) {
    for (std::string_view line : lines) {
        size_t colon = line.find(':');
        if (colon != line.npos && same_letters(line.substr(0, colon), name)) {
            line.remove_prefix(colon + 1);
            // For a value that is empty or all spaces the search gives npos, where substr would
            // throw; the minimum makes it the end of the line instead.
            return line.substr(std::min(line.find_first_not_of(' '), line.size()));
        }
    }
    return {};
}

}  // namespace engine
