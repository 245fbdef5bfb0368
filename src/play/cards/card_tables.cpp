#include "play/cards/card_tables.h"

#include "engine/files/tables.h"

#include <algorithm>
#include <array>

namespace velkor {

const Value& card_extra(std::string_view table, Id item) {
    return at(at(engine::tables().record("data/itemextra.json"), table), item.key());
}

bool is_costume(Id item) {
    const List& all = list(engine::tables().record("data/itemextra.json"), "disg");
    return item && std::ranges::any_of(all, [item](const Value& row) { return Id::from(row) == item; });
}

std::string suit_name(int suit) {
    constexpr std::array NAMES{"หมวก", "เสื้อ", "กางเกง", "ถุงมือ", "รองเท้า", "อาวุธ", "สร้อยคอ", "กำไล", "แหวน"};
    return suit >= 0 && suit < int(NAMES.size()) ? NAMES[size_t(suit)] : "ชุด";
}

}  // namespace velkor
