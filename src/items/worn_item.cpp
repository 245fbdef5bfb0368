#include "items/worn_item.h"

namespace velkor {

OwnedItem worn_item(const Record& me, Slot slot) {
    std::string key = std::to_string(int(slot));
    auto quality = [&](std::string_view map) -> const Value& { return at(record(me, map), key); };
    return OwnedItem::from({{"id", quality("puton")},
                            {"dmg", quality("grade")},
                            {"ro", quality("ro")},
                            {"gres", quality("gres")},
                            {"dis", quality("look")}});
}

}  // namespace velkor
