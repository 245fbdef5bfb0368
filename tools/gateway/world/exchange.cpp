// Villagers who give something for other things: data/npctrade.json.
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "gateway/world/bag.h"
#include "gateway/world/talk_table.h"
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

// Each row holds the two numbers of an id and then a count. A count that is missing or below 1
// becomes 1, so {3, 7, 0} gives one piece of {3, 7}.
std::vector<Record> things(const List& rows) {
    std::vector<Record> all;
    for (const Value& row : rows) {
        all.push_back(piece({at(row, size_t(0)), at(row, 1)}, std::max<int64_t>(1, as_integer(at(row, 2), 1))));
    }
    return all;
}

void exchange(Hero& hero, const Value& command) {
    constexpr int DONE = 0, FAILED = 1, TOO_LITTLE = 2, BAG_FULL = 3;
    constexpr int64_t NOTHING = 4'294'967'295;
    auto answer = [&](int fb) { hero.say({{"t", "npcTradeFb"}, {"fb", fb}}); };
    const Villager* villager = villager_near(hero, integer(command, "npc"));
    if (!villager) {
        return answer(FAILED);
    }
    const Value& deal = at(at(tables().record("data/npctrade.json"), lower_case(talk_set(villager->type))),
                           name_of_answer(villager->type, integer(command, "talk", -1)));
    std::vector<Record> needed = things(list(deal, "need")), given = things(list(deal, "trade"));
    // The packed id in p2 is read only when the trade list gave nothing, and 4294967295 there
    // means that there is no such thing either.
    if (given.empty() && at(deal, "p2").is_number() && integer(deal, "p2") != NOTHING) {
        given.push_back(piece(unpacked(integer(deal, "p2"))));
    }
    if (given.empty()) {
        return answer(FAILED);
    }
    Bag bag(hero);
    // Both checks come before the first change, so a refusal leaves the bag as it was.
    if (!std::ranges::all_of(needed, [&](const Record& r) { return bag.count(at(r, "id")) >= integer(r, "n"); })) {
        return answer(TOO_LITTLE);
    }
    // The needed things still lie in the bag here, so the cells that they will free are not
    // counted as room.
    if (!bag.has_room_for(given)) {
        return answer(BAG_FULL);
    }
    for (const Record& thing : needed) {
        bag.take_kind(at(thing, "id"), integer(thing, "n"));
    }
    for (const Record& thing : given) {
        bag.put_in(thing, true);
    }
    answer(DONE);
}

struct Exchange {
    explicit Exchange(World& world) { world.on("npcTrade", exchange); }
};
const WorldPart<Exchange> MADE;

}  // namespace
}  // namespace gateway
