#include "ui_toolkit/id.h"

#include <charconv>

namespace velkor {
namespace {

bool fits(int64_t n) { return n >= 0 && n <= Id::NOTHING; }

}  // namespace

Id Id::from(const Value& pair) {
    int64_t main = as_integer(at(pair, size_t(0)), -1);
    int64_t sub = as_integer(at(pair, size_t(1)), -1);
    return fits(main) && fits(sub) ? Id{uint16_t(main), uint16_t(sub)} : Id();
}

Id Id::from_key(std::string_view key) {
    Id id;
    const char* end = key.data() + key.size();
    auto [comma, first] = std::from_chars(key.data(), end, id.main);
    if (first != std::errc() || comma == end || *comma != ',') {
        return {};
    }
    auto [rest, second] = std::from_chars(comma + 1, end, id.sub);
    return second == std::errc() && rest == end ? id : Id();
}

std::string Id::key() const { return *this ? std::to_string(main) + "," + std::to_string(sub) : std::string(); }

}  // namespace velkor
