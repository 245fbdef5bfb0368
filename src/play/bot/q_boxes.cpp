#include "play/bot/q_boxes.h"

#include "engine/files/tables.h"

namespace velkor {

bool q_box_ok(std::span<const std::string> left_lying, Id box) {
    const List& types = list(tables().record("data/qtype.json"), box.key());
    if (types.empty()) {
        return true;
    }
    int64_t type = as_integer(types[0]);
    for (const QGroup& group : Q_GROUPS) {
        if (type != 0 && std::ranges::find(group.types, type) != group.types.end()) {
            return !is_among(left_lying, group.key);
        }
    }
    return false;
}

}  // namespace velkor
