#include "play/events/match/instance_text.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "service/packet.h"

#include <array>
#include <optional>
#include <vector>

namespace velkor {
namespace {

const List& texts_of(std::string_view key, int64_t part) {
    constexpr std::array<std::string_view, 3> PARTS = {"in", "word", "ex"};
    size_t index = part >= 0 && part < int64_t(PARTS.size()) ? size_t(part) : 0;
    return list(record(tables().record("data/instxt.json"), PARTS[index]), key);
}

// Of "%12%" at this place.
struct Mark {
    size_t number = 0, length = 0;
};
std::optional<Mark> numbered(std::string_view s) {
    constexpr size_t MOST_DIGITS = 3;
    size_t number = 0, end = 1;
    while (end < s.size() && end <= MOST_DIGITS && is_digit(char32_t(s[end]))) {
        number = 10 * number + size_t(s[end++] - '0');
    }
    bool whole = end > 1 && end < s.size() && s[end] == '%';
    return whole && number > 0 ? std::optional(Mark{number, end + 1}) : std::nullopt;
}

// How long "%s", "%I64d" or "%.2f" at this place is; 0 for anything else.
size_t placeholder(std::string_view s) {
    for (std::string_view form : {"%s", "%d", "%u", "%f", "%ld", "%I64d"}) {
        if (s.starts_with(form)) {
            return form.size();
        }
    }
    size_t end = 2;
    while (s.starts_with("%.") && end < s.size() && is_digit(char32_t(s[end]))) {
        ++end;
    }
    return end > 2 && end < s.size() && s[end] == 'f' ? end + 1 : 0;
}

// Numbered places and those in turn count the arguments each for themselves. What an argument says stays as it is.
std::string filled_in(std::string_view s, const std::vector<std::string>& arguments) {
    std::string all;
    size_t next = 0;
    while (!s.empty()) {
        std::optional<Mark> mark = s[0] == '%' ? numbered(s) : std::nullopt;
        size_t length = s[0] == '%' ? placeholder(s) : 0;
        if (mark && mark->number <= arguments.size()) {
            all += arguments[mark->number - 1];
            s.remove_prefix(mark->length);
        } else if (length > 0 && next < arguments.size()) {
            all += arguments[next++];
            s.remove_prefix(length);
        } else {
            all += s[0];
            s.remove_prefix(1);
        }
    }
    return all;
}

}  // namespace

std::string instance_text(const Value& reference) {
    std::string key = packet_text(at(reference, 0));
    const List& texts = texts_of(key, as_integer(at(reference, 1)));
    auto which = size_t(as_integer(at(reference, 2)));
    std::vector<std::string> arguments;
    for (const Value& argument : as_list(at(reference, 3))) {
        arguments.push_back(packet_text(argument));
    }
    std::string_view pattern = as_text(at(texts, which < texts.size() ? which : 0));
    if (!pattern.empty()) {
        return filled_in(pattern, arguments);
    }
    return arguments.empty() ? key : key + " " + join(arguments, " ");
}

std::string instance_text(std::string_view key) { return std::string(as_text(at(texts_of(key, 0), 0))); }

}  // namespace velkor
