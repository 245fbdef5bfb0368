#include "items/worn.h"

#include "engine/base/text.h"

namespace velkor {

Worn Worn::from(const Value& puton) {
    Worn worn;
    for (const auto& [number, id] : as_record(puton)) {
        if (Slot slot = slot_of(whole_number(number, -1)); slot != Slot::NONE) {
            worn[slot] = Id::from(id);
        }
    }
    const List& in_order = as_list(puton);
    for (size_t i = 0; i < in_order.size() && i < SLOT_COUNT; ++i) {
        worn[Slot(i)] = Id::from(in_order[i]);
    }
    return worn;
}

}  // namespace velkor
