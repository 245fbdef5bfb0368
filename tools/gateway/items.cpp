#include "gateway/items.h"

#include "engine/files/tables.h"

#include <algorithm>

namespace gateway {

ItemKind kind_of(const Value& id) {
    constexpr size_t NAME = 0, TYPE = 4, SUIT = 5, HANDS = 7, PILE = 8, RARITY = 9, LEVEL = 10, CLASSES = 11,
                     PRICE = 14;
    const Value& row = at(tables().record("data/items.json"), key_of(id));
    if (!row.is_array()) {
        return {};
    }
    auto number = [&row](size_t column) { return as_integer(at(row, column)); };
    return {.known = true,
            .name = as_text(at(row, NAME)),
            .type = number(TYPE),
            .suit = number(SUIT),
            .hands = number(HANDS) & 3,
            .pile = std::max<int64_t>(1, number(PILE)),
            .rarity = number(RARITY),
            .level = number(LEVEL),
            .classes = number(CLASSES),
            .price = number(PRICE)};
}

int64_t bundle(const Value& id) {
    return std::max<int64_t>(1, integer(tables().record("data/applynum.json"), key_of(id), 1));
}

bool is_of(const Record* item, int64_t type) { return item && kind_of(at(*item, "id")).type == type; }

Value skill_taught_by(const Value& id) {
    std::string_view title = kind_of(id).name;
    for (const auto& [key, skill] : tables().record("data/skills.json")) {
        if (std::string_view name = text(skill, "n"); !name.empty() && title.ends_with(name)) {
            return id_of(key);
        }
    }
    return nullptr;
}

int64_t grade_of(const Value& item) { return std::max(integer(item, "dmg"), integer(item, "def")); }

int64_t packed(const Value& id) {
    return (as_integer(at(id, size_t(0))) & 65535) | (as_integer(at(id, 1)) & 65535) << 16;
}

Value unpacked(int64_t id) { return {id & 65535, id >> 16 & 65535}; }

}  // namespace gateway
