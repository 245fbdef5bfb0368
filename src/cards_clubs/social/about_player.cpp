#include "cards_clubs/social/about_player.h"

#include "app_core/lobby/lobby_text.h"
#include "engine/base/text.h"
#include "ui_toolkit/pc_classes.h"

#include <algorithm>

namespace velkor {

std::string about_player(const Value& record) {
    const Value& level = at(record, "lv");
    auto school = size_t(std::clamp<int64_t>(integer(record, "school"), 0, 2));
    // All of their names begin with the word for a school.
    std::string name = replaced(lobby_text("NEW_CHAR_SELECT_SCHOOL_NAME", school), "สถาบัน", "");
    return format("Lv.%s · %s · %s", level.is_null() ? "?" : value_text(level),
                  cls_th(uint32_t(integer(record, "cls"))), name);
}

}  // namespace velkor
