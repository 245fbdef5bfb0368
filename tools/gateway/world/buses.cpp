// The bus, which takes whoever has a ticket from stop to stop.
#include "engine/files/tables.h"
#include "gateway/world/bag.h"
#include "gateway/world/villager.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

// Where it stops on the maps, by the stop's number. Unknown stops are where a map begins.
struct Stop {
    int64_t id;
    Vec3 place;
};
constexpr std::array<Stop, 3> STOPS{{{1, {10, 0, -45}}, {2, {345, 0, 20}}, {3, {-420, 0, -470}}}};

const Value* stop_called(int64_t id) {
    for (const auto& [name, stops] : record(tables().record("data/bus.json"), "routes")) {
        for (const Value& stop : as_list(stops)) {
            if (integer(stop, "id", -1) == id) {
                return &stop;
            }
        }
    }
    return nullptr;
}

void ride(World& world, Hero& hero, const Value& command) {
    constexpr int FAILED = 0, DONE = 1, NO_TICKET = 2;
    constexpr int64_t TICKET = 8;
    Bag bag(hero);
    const Record* ticket = bag.at(cell_in(command));
    int64_t id = integer(command, "station", -1);
    const Value* stop = stop_called(id);
    Value map = stop ? Value{integer(*stop, "mid"), integer(*stop, "sid")} : Value();
    Area* there = stop && hero.player ? world.area(hero.player->channel, map) : nullptr;
    int answer = !there || !hero.alive() || !villager_near(hero, integer(command, "npc")) ? FAILED
                 : !is_of(ticket, TICKET)                                                 ? NO_TICKET
                                                                                          : DONE;
    hero.say({{"t", "busFb"}, {"fb", answer}});
    if (answer == DONE) {
        bag.take(cell_in(command));
        auto known = std::ranges::find(STOPS, id, &Stop::id);
        world.send_to(hero, map, there->ground().nearest(known == STOPS.end() ? there->start : known->place));
    }
}

struct Buses {
    explicit Buses(World& world) { world.on("bus", ride); }
};
const WorldPart<Buses> MADE;

}  // namespace
}  // namespace gateway
