#include "items/id.h"

#include <charconv>

namespace velkor {
namespace {

Id made_of(int64_t main, int64_t sub) {
    auto fits = [](int64_t n) { return n >= 0 && n <= Id::NOTHING; };
    return fits(main) && fits(sub) ? Id{uint16_t(main), uint16_t(sub)} : Id();
}

// Nothing but digits.
std::optional<uint16_t> read_number(std::string_view digits) {
    const char* begin = digits.data();
    const char* end = begin + digits.size();
    uint16_t number = 0;
    auto [rest, error] = std::from_chars(begin, end, number);
    return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

}  // namespace

Id Id::from(const Value& pair) {
    return made_of(as_integer(at(pair, size_t(0)), -1), as_integer(at(pair, size_t(1)), -1));
}

Id Id::from_key(std::string_view key) {
    size_t comma = std::min(key.find(','), key.size());
    std::optional<uint16_t> main = read_number(key.substr(0, comma));
    std::optional<uint16_t> sub = read_number(key.substr(std::min(comma + 1, key.size())));
    return main && sub ? Id{*main, *sub} : Id();
}

Id Id::of_map(const Value& map) { return map.is_object() ? made_of(integer(map, "mid"), integer(map, "sid")) : Id(); }

std::string Id::key() const { return *this ? std::to_string(main) + "," + std::to_string(sub) : std::string(); }

}  // namespace velkor
