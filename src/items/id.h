// The name of an item, a monster, a skill or a map: two numbers, [51, 4] in messages and "51,4" as a key of the tables.
//
//     Id id = Id::from(at(m, "id"));
//     if (id) add_icon(item_db().icon(id));
//     integer(tables().record("data/applynum.json"), id.key(), 1);
#pragma once

#include "engine/base/value.h"

#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

struct Id {
    static constexpr uint16_t NOTHING = 65535;

    uint16_t main = NOTHING;
    uint16_t sub = 0;

    // Whatever isn't such a pair is no id.
    static Id from(const Value& pair);
    static Id from_key(std::string_view key);
    // The map that a record names, of a list of maps or of where a gate leads to.
    static Id of_map(const Value& map);
    // Some messages and tables write both into one number.
    static constexpr Id from_packed(uint32_t packed) { return {uint16_t(packed), uint16_t(packed >> 16)}; }
    constexpr uint32_t packed() const { return uint32_t(main) | uint32_t(sub) << 16; }

    // Empty for no id, which is in no table.
    std::string key() const;
    List pair() const { return {main, sub}; }

    constexpr explicit operator bool() const { return main != NOTHING; }
    constexpr auto operator<=>(const Id&) const = default;
};

}  // namespace velkor

template <>
struct std::hash<velkor::Id> {
    size_t operator()(velkor::Id id) const noexcept { return std::hash<uint32_t>()(id.packed()); }
};
