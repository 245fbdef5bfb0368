#include "engine/render/image_checks.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

constexpr size_t MAX_SVG_BYTES = 256 * 1024;

bool is_number(std::string_view text) {
    return !text.empty() && std::all_of(text.begin(), text.end(), [](char c) {
        return (c >= '0' && c <= '9') || c == '.' || c == '-' || c == '+' || c == 'e' || c == 'E';
    });
}

// "0.35" becomes "35%".
std::string in_per_cent(std::string_view number) {
    std::string value(number);
    char text[40];
    std::snprintf(text, sizeof text, "%.4f%%", std::strtod(value.c_str(), nullptr) * 100);
    return text;
}

// Whether this is the part of a tag that leads up to the value of a place: ` cx="`.
bool names_place(std::string_view before) {
    constexpr std::array<std::string_view, 9> PLACES = {"x1", "y1", "x2", "y2", "cx", "cy", "r", "fx", "fy"};
    size_t end = before.find_last_not_of("= \t\r\n");
    size_t begin = before.find_last_of(" \t\r\n", end);
    return end != before.npos && begin != before.npos &&
           std::find(PLACES.begin(), PLACES.end(), before.substr(begin + 1, end - begin)) != PLACES.end();
}

// Places in a gradient are fractions of the shape, or per cent of it. The library takes fractions for lengths and
// paints one flat colour.
std::string gradient_in_per_cent(std::string_view tag) {
    if (tag.find("userSpaceOnUse") != tag.npos) {
        return std::string(tag);
    }
    std::string result;
    size_t done = 0;
    while (true) {
        size_t open = tag.find_first_of("\"'", done);
        size_t close = open == tag.npos ? tag.npos : tag.find(tag[open], open + 1);
        if (close == tag.npos) {
            break;
        }
        std::string_view before = tag.substr(done, open - done);
        std::string_view value = tag.substr(open + 1, close - open - 1);
        result += before;
        result += tag[open];
        result += names_place(before) && is_number(value) ? in_per_cent(value) : std::string(value);
        result += tag[close];
        done = close + 1;
    }
    result += tag.substr(done);
    return result;
}

}  // namespace

std::optional<std::string> prepare_svg(std::string_view svg) {
    if (svg.size() > MAX_SVG_BYTES || svg.find("<svg") == svg.npos) {
        return {};
    }
    std::string text;
    text.reserve(svg.size() + 64);
    size_t done = 0;
    for (size_t word = svg.find("Gradient"); word != svg.npos; word = svg.find("Gradient", done)) {
        size_t tag = svg.find_last_of('<', word);
        size_t end = svg.find('>', word);
        if (tag == svg.npos || tag < done || end == svg.npos) {
            text += svg.substr(done, word + 8 - done);
            done = word + 8;
            continue;
        }
        text += svg.substr(done, tag - done);
        text += gradient_in_per_cent(svg.substr(tag, end - tag));
        done = end;
    }
    text += svg.substr(done);
    return text;
}

}  // namespace engine
