#include "core/quest_table.h"

#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int64_t NO_ID = 4294967295;
constexpr int64_t NO_PLACE = 65535;
constexpr int64_t NO_LEVEL = 65535;

// A step's own words, or ours.
std::string words(const Value& step, std::string_view key, std::string ours) {
    std::string_view own = text(step, key);
    return own.empty() ? std::move(ours) : std::string(own);
}

std::string crow_name(Id id) { return Tables::crow_name(id, "เป้าหมาย"); }

std::string item_names(const List& items) {
    std::vector<std::string> names;
    for (const Value& item : items) {
        names.push_back(format("%s x%d", item_db().name_of(Id::from(item)), as_integer(at(item, 2))));
    }
    return join(names, ", ");
}

Objective counted(const std::string& what, int64_t n, int64_t of) {
    return {format("%s (%d/%d)", what, std::min(n, of), of), n >= of};
}

}  // namespace

const Record& quest_def(int64_t quest) {
    return as_record(at(tables().record("data/quests.json"), std::to_string(quest)));
}

std::string quest_title(int64_t quest) {
    std::string_view title = text(quest_def(quest), "t");
    return title.empty() ? std::to_string(quest) : std::string(title);
}

Id named_in(const Value& step, std::string_view key) {
    int64_t packed = integer(step, key, NO_ID);
    return packed < 0 || packed >= NO_ID ? Id() : Id::from_packed(uint32_t(packed));
}

std::vector<Objective> objectives(const Value& step, const QuestProgress& progress) {
    std::vector<Objective> all;
    if (Id mob = named_in(step, "mob"); mob && integer(step, "mobn") != 0) {
        all.push_back(counted(words(step, "omob", "กำจัด " + crow_name(mob)), progress.mob_n, integer(step, "mobn")));
    }
    if (Id npc = named_in(step, "npc")) {
        all.push_back({words(step, "onpc", "คุยกับ " + crow_name(npc)), progress.talk});
    }
    if (const List& items = list(step, "qi"); !items.empty()) {
        all.push_back({words(step, "oqi", "เก็บไอเท็มเควส: " + item_names(items)), progress.qitem});
    }
    bool has_place = as_integer(at(list(step, "reach"), size_t(0)), NO_PLACE) != NO_PLACE;
    if (std::string_view place = text(step, "ozone"); has_place && !place.empty()) {
        all.push_back({std::string(place), progress.zone});
    }
    if (Id item = named_in(step, "use"); item && integer(step, "usen") != 0) {
        std::string use = words(step, "ouse", format("ใช้ %s", item_db().name_of(item)));
        all.push_back(counted(use, progress.use_n, integer(step, "usen")));
    }
    if (int64_t level = integer(step, "lv"); level != 0 && level != NO_LEVEL) {
        // Only the server says when this is done.
        all.push_back({words(step, "olv", format("เลเวล %d", level)), false});
    }
    return all;
}

bool is_done_but_for_talk(const Value& step, const QuestProgress& progress) {
    QuestProgress spoken = progress;
    spoken.talk = true;
    return progress.complete || std::ranges::all_of(objectives(step, spoken), &Objective::done);
}

}  // namespace velkor
