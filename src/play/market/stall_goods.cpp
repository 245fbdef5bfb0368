#include "play/market/stall_goods.h"

#include "engine/base/text.h"
#include "windows/item_controls.h"

namespace velkor {

StallSlot StallSlot::from(const Value& m) {
    const List& sale = list(m, "sale");
    return {as_integer(at(sale, size_t(0))), as_integer(at(sale, 1))};
}

std::optional<int64_t> sum_of(int64_t price, int64_t number) {
    constexpr int64_t MOST = 1LL << 53;  // no message carries larger numbers exactly
    if (price < 0 || number < 1 || price > MOST / number) {
        return std::nullopt;
    }
    return price * number;
}

RowLook look_of(const OwnedItem& item, int64_t price, bool sold) {
    std::string count = item.n > 1 ? format(" x%d", item.n) : "";
    return {
        .title = item_title(item) + count + (sold ? " (ขายแล้ว)" : ""),
        .about = format("ราคา %s%s", with_commas(price), item.n > 1 ? " / ชิ้น" : ""),
        .item = cell_of(item),
        .disabled = sold,
    };
}

}  // namespace velkor
