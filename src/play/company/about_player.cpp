#include "play/company/about_player.h"

#include "engine/base/text.h"
#include "items/pc_classes.h"
#include "lobby/pages/lobby_text.h"

#include <algorithm>

namespace velkor {

// All of their names begin with the word for a school.
std::string short_school_name(int64_t school) {
    auto place = size_t(std::clamp<int64_t>(school, 0, 2));
    return replaced(lobby_text("NEW_CHAR_SELECT_SCHOOL_NAME", place), "สถาบัน", "");
}

std::string about_player(const Value& record) {
    const Value& level = at(record, "lv");
    return format("Lv.%s · %s · %s", level.is_null() ? "?" : value_text(level),
                  cls_th(uint32_t(integer(record, "cls"))), short_school_name(integer(record, "school")));
}

}  // namespace velkor
