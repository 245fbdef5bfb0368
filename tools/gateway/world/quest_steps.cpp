#include "gateway/world/quest_steps.h"

#include "engine/files/tables.h"
#include "gateway/items.h"
#include "gateway/world/area.h"

namespace gateway {
namespace {

constexpr int64_t NONE = 4'294'967'295, NO_PLACE = 65535;

bool is_packed(const Value& packed_id, const Value& id) {
    return packed_id.is_number() && as_integer(packed_id) != NONE && as_integer(packed_id) == packed(id);
}

bool has_place(const Value& step) {
    const Value& place = at(step, "reach");
    return place.is_array() && as_integer(at(place, size_t(0)), NO_PLACE) != NO_PLACE;
}

}  // namespace

const Value& quest(int64_t number) { return at(tables().record("data/quests.json"), std::to_string(number)); }

const Value& step_of(int64_t number, int64_t step) { return at(list(quest(number), "s"), size_t(step)); }

bool is_last_step(int64_t number, int64_t step) { return step + 1 >= int64_t(list(quest(number), "s").size()); }

bool asks_for_monster(const Value& step, const Value& kind) { return is_packed(at(step, "mob"), kind); }

bool asks_for_talk(const Value& step) { return at(step, "npc").is_number() && integer(step, "npc") != NONE; }

bool asks_for_talk_with(const Value& step, const Value& villager) { return is_packed(at(step, "npc"), villager); }

bool asks_for_use_of(const Value& step, const Value& item) { return is_packed(at(step, "use"), item); }

std::vector<Record> items_of(const Value& step) {
    std::vector<Record> all;
    for (const Value& item : list(step, "qi")) {
        all.push_back(piece({at(item, size_t(0)), at(item, 1)}, std::max<int64_t>(1, as_integer(at(item, 2), 1))));
    }
    return all;
}

// Places are squares of the map, counted from its corner.
bool is_reached(const Value& step, const Hero& hero) {
    constexpr float SQUARE = 50, NEAR = 75;
    const Value& place = at(step, "reach");
    if (!has_place(step) || !same(List{at(place, size_t(0)), at(place, 1)}, hero.area->id)) {
        return false;
    }
    const Value& land = at(*map_record(hero.area->id), "minimap");
    auto middle = [&](std::string_view axis, size_t i) {
        return float(as_real(at(at(land, axis), size_t(0)))) + (float(as_real(at(place, i))) + 0.5f) * SQUARE;
    };
    return ground_distance(hero.place, {middle("x", 2), 0, middle("z", 3)}) < NEAR;
}

bool is_done_but_for_talk(const Value& step, const Record& progress, const Hero& hero) {
    int64_t level = integer(step, "lv");
    bool has_monster = at(step, "mob").is_number() && integer(step, "mob") != NONE;
    bool has_use = at(step, "use").is_number() && integer(step, "use") != NONE;
    return (!has_monster || integer(progress, "mobN") >= integer(step, "mobn")) &&
           (!has_use || integer(progress, "useN") >= integer(step, "usen")) &&
           (!has_place(step) || truth(progress, "zone")) && (list(step, "qi").empty() || truth(progress, "qitem")) &&
           (level == 0 || level == NO_PLACE || hero.level() >= level);
}

}  // namespace gateway
