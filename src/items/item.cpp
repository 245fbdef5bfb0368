#include "items/item.h"

#include <tuple>

namespace velkor {

Resistances read_resistances(const Value& list) {
    Resistances out{};
    for (size_t i = 0; i < out.size(); ++i) {
        out[i] = int(as_integer(at(list, i)));
    }
    return out;
}

OwnedItem OwnedItem::from(const Value& record) {
    OwnedItem item;
    item.id = Id::from(at(record, "id"));
    item.n = integer(record, "n", 1);
    item.dmg = int(integer(record, "dmg"));
    item.def = int(integer(record, "def"));
    for (const Value& option : list(record, "ro")) {
        item.ro.push_back({int(as_integer(at(option, size_t(0)))), as_real(at(option, 1))});
    }
    if (at(record, "gres").is_array()) {
        item.gres = read_resistances(at(record, "gres"));
    }
    // The server says [0, 0] when there is none, though a sword has that number.
    Id costume = Id::from(at(record, "dis"));
    item.dis = costume == Id{0, 0} ? Id() : costume;
    return item;
}

bool OwnedItem::is_piece(const OwnedItem& other) const {
    auto all = [](const OwnedItem& item) {
        return std::tie(item.id, item.dmg, item.def, item.ro, item.gres, item.dis);
    };
    return all(*this) == all(other);
}

}  // namespace velkor
