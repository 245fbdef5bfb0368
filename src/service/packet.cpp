#include "service/packet.h"

#include "engine/base/time.h"

#include <algorithm>
#include <cmath>

namespace velkor {

Packet::Packet(const Value& m)
    : name(text(m, "name")),
      bytes(from_hex(text(m, "hex"))),
      body(at(m, "mp")),
      values(as_list(body)),
      live(!truth(m, "replay")),
      news(live),
      heard(unix_time()) {}

std::optional<Vec3> place_at(std::string_view bytes, size_t at) {
    constexpr size_t WIDTH = 12;
    if (at > bytes.size() || bytes.size() - at < WIDTH) {
        return {};
    }
    Vec3 place{f32_at(bytes, at), f32_at(bytes, at + 4), f32_at(bytes, at + 8)};
    bool can_be = std::isfinite(place.x) && std::isfinite(place.y) && std::isfinite(place.z);
    return can_be ? std::optional(place) : std::nullopt;
}

std::string text_at(std::string_view bytes, size_t at, size_t width) {
    return at < bytes.size() ? from_tis620(bytes.substr(at, width)) : std::string();
}

std::string packet_text(const Value& v) {
    constexpr size_t MOST = 4096;
    if (const Value& hex = at(v, "hex"); hex.is_string()) {
        return text_at(from_hex(as_text(hex).substr(0, 2 * MOST)), 0);
    }
    return v.is_null() ? std::string() : value_text(v);
}

std::vector<std::string_view> records(std::string_view bytes, size_t at, size_t width, size_t count, size_t most,
                                      size_t may_miss) {
    std::vector<std::string_view> found;
    if (width == 0 || at > bytes.size()) {
        return found;
    }
    count = std::min({count, most, (bytes.size() - at + may_miss) / width});
    for (size_t i = 0; i < count; ++i) {
        found.push_back(bytes.substr(at + i * width, width));
    }
    return found;
}

}  // namespace velkor
