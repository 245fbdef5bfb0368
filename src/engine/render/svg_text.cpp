#include "engine/render/image_checks.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <vector>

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

bool is_name_sign(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Where a name or a colour ends that begins here. The letters of paths are no names: numbers follow them.
size_t name_end(std::string_view svg, size_t begin) {
    size_t end = begin + 1;
    bool path = svg[begin] != '#' && svg[begin] != '_';
    while (end < svg.size() && is_name_sign(svg[end])) {
        ++end;
    }
    size_t letters = std::min(svg.find_first_of("0123456789", begin), end);
    path = path && svg.substr(begin, letters - begin).find_first_not_of("MmLlHhVvCcSsQqTtAaZz") == svg.npos;
    return path ? letters : end;
}

// Where a number ends that begins here, at least one sign later.
size_t number_end(std::string_view text, size_t begin) {
    std::string number(text.substr(begin, 60));
    char* rest = nullptr;
    std::strtod(number.c_str(), &rest);
    return begin + std::max<size_t>(1, size_t(rest - number.c_str()));
}

// The library takes numbers of any size. Large ones make it draw for hours, and tiny ones crash its gradients.
std::optional<std::string> with_sane_numbers(std::string_view svg) {
    constexpr double MOST = 99999, LEAST = 0.0001;
    std::string sane;
    sane.reserve(svg.size() + 64);
    for (size_t i = 0; i < svg.size();) {
        char c = svg[i];
        size_t end = i + 1;
        if ((c >= '0' && c <= '9') || c == '.') {
            std::string text(svg.substr(i, 60));
            char* rest = nullptr;
            double value = std::strtod(text.c_str(), &rest);
            end = std::max(end, i + size_t(rest - text.c_str()));
            if (value > MOST) {
                return {};
            }
            sane += value < LEAST && end - i > 1 ? "0" : svg.substr(i, end - i);
        } else {
            end = is_name_sign(c) || c == '#' ? name_end(svg, i) : end;
            sane += svg.substr(i, end - i);
        }
        i = end;
    }
    return sane;
}

bool is_blank(char c) { return c == ' ' || c == ',' || c == '\t' || c == '\r' || c == '\n'; }

// The two flags of an arc are one digit each, and nothing has to stand between them and what follows: "a8 8 0 110 16".
// The library would read the number 110.
std::string with_parted_flags(std::string_view path) {
    constexpr int FLAGS = 3, OF_AN_ARC = 7;
    std::string parted;
    bool arc = false;
    int number = 0;  // among those of the arc
    for (size_t i = 0; i < path.size();) {
        char c = path[i];
        size_t end = i + 1;
        if (std::isalpha(static_cast<unsigned char>(c))) {
            arc = c == 'a' || c == 'A';
            number = 0;
        } else if (!is_blank(c)) {
            bool flag = arc && (number == FLAGS || number == FLAGS + 1);
            end = flag ? end : number_end(path, i);
            number = (number + 1) % OF_AN_ARC;
        }
        parted += path.substr(i, end - i);
        parted += arc && !is_blank(c) ? " " : "";
        i = end;
    }
    return parted;
}

// In all paths of a drawing: ` d="M4 4a2 2 0 014 4"`.
std::string with_plain_arcs(std::string_view svg) {
    std::string text;
    size_t done = 0;
    for (size_t at = svg.find("d="); at != svg.npos; at = svg.find("d=", std::max(done, at + 1))) {
        char quote = at + 2 < svg.size() ? svg[at + 2] : ' ';
        size_t end = quote == '"' || quote == '\'' ? svg.find(quote, at + 3) : svg.npos;
        if (at == 0 || !is_blank(svg[at - 1]) || end == svg.npos) {
            continue;
        }
        text += svg.substr(done, at + 3 - done);
        text += with_parted_flags(svg.substr(at + 3, end - at - 3));
        done = end;
    }
    return text += svg.substr(done);
}

std::vector<double> numbers_in_brackets(const char* text) {
    std::vector<double> values;
    while (true) {
        text += std::strspn(text, " ,\t\r\n");
        char* rest = nullptr;
        double value = std::strtod(text, &rest);
        if (rest == text) {
            return values;
        }
        values.push_back(value);
        text = rest;
    }
}

// The library takes numbers that are missing from anywhere, and crashes on gradients in things that are pressed flat.
bool is_sane_transform(std::string_view name, const std::vector<double>& v) {
    constexpr double LEAST = 0.001;
    if (name == "matrix") {
        return v.size() == 6 &&
               std::abs(v[0] * v[3] - v[1] * v[2]) > LEAST * (v[0] * v[0] + v[1] * v[1] + v[2] * v[2] + v[3] * v[3]);
    }
    if (name == "scale") {
        return !v.empty() && std::all_of(v.begin(), v.end(), [](double size) { return std::abs(size) > LEAST; });
    }
    return name == "rotate" ? v.size() == 1 || v.size() == 3 : !v.empty();
}

bool has_sane_transforms(const std::string& svg) {
    for (std::string_view name : {"matrix", "scale", "rotate", "translate", "skewX", "skewY"}) {
        for (size_t at = svg.find(name); at != svg.npos; at = svg.find(name, at + 1)) {
            size_t open = svg.find_first_of("(\"'<>", at);
            bool used = open != svg.npos && svg[open] == '(';
            if (used && !is_sane_transform(name, numbers_in_brackets(&svg[open + 1]))) {
                return false;
            }
        }
    }
    return true;
}

std::string with_gradients_in_per_cent(std::string_view svg) {
    std::string text;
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
    return text += svg.substr(done);
}

// Short dashes on a long line are millions of lines. The library knows nothing by the new name.
std::string without_dashes(std::string text) {
    constexpr std::string_view DASHES = "stroke-dasharray", OTHER = "without-dashes--";
    for (size_t at = text.find(DASHES); at != text.npos; at = text.find(DASHES, at)) {
        text.replace(at, DASHES.size(), OTHER);
    }
    return text;
}

// The library forgets to free a drawing that has no size.
bool has_size(std::string_view svg) {
    size_t root = svg.find("<svg");
    if (root == svg.npos) {
        return false;
    }
    std::string_view tag = svg.substr(root, svg.find('>', root) - root);
    return root + tag.size() < svg.size() && (tag.find("viewBox") != tag.npos || tag.find("width") != tag.npos);
}

}  // namespace

std::optional<std::string> prepare_svg(std::string_view svg) {
    if (svg.size() > MAX_SVG_BYTES || !has_size(svg)) {
        return {};
    }
    std::optional<std::string> text = with_sane_numbers(with_plain_arcs(svg));
    if (!text || !has_sane_transforms(*text)) {
        return {};
    }
    return without_dashes(with_gradients_in_per_cent(*text));
}

}  // namespace engine
