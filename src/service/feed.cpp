#include "service/feed.h"

#include "engine/base/text.h"

#include <algorithm>
#include <array>
#include <ranges>

namespace velkor {

const std::string& FeedLine::field(size_t i) const {
    static const std::string MISSING;
    return i < fields.size() ? fields[i] : MISSING;
}

std::string FeedLine::rest(size_t i) const {
    return i < fields.size() ? join(std::vector(fields.begin() + ptrdiff_t(i), fields.end()), "|") : "";
}

std::vector<FeedLine> read_feed(std::string_view text) {
    std::vector<FeedLine> lines;
    for (std::string& line : split(text, "\n")) {
        line.resize(line.find_last_not_of(" \t\r") + 1);
        if (!line.empty()) {
            lines.push_back({split(line, "|")});
        }
    }
    return lines;
}

bool is_whole_page(const std::vector<FeedLine>& lines) {
    return std::ranges::any_of(lines, [](const FeedLine& line) { return line.is('E') && line.fields.size() > 1; });
}

const FeedLine* last_of(const std::vector<FeedLine>& lines, char letter) {
    for (const FeedLine& line : lines | std::views::reverse) {
        if (line.is(letter)) {
            return &line;
        }
    }
    return nullptr;
}

Color feed_color(std::string_view letter) {
    constexpr std::array<std::pair<std::string_view, Color>, 7> COLORS{{{"w", "#ffffff"_color},
                                                                        {"s", "#c8d0e0"_color},
                                                                        {"g", "#7ee08a"_color},
                                                                        {"o", "#ffb347"_color},
                                                                        {"r", "#ff7b7b"_color},
                                                                        {"b", "#87cefa"_color},
                                                                        {"y", "#ffe08a"_color}}};
    auto known = std::ranges::find(COLORS, letter, [](const auto& entry) { return entry.first; });
    return known == COLORS.end() ? Color{1, 1, 1} : known->second;
}

uint32_t feed_input_length(const FeedLine& input) {
    constexpr int64_t USUAL = 32, MOST = 64;
    int64_t wished = whole_number(input.field(1));
    return uint32_t(wished > 0 ? std::min(wished, MOST) : USUAL);
}

}  // namespace velkor
