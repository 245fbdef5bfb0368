// Moving about: on foot, through gates, and back to life.
#include "gateway/world/travel.h"
#include "engine/files/tables.h"
#include "gateway/rules.h"

#include <algorithm>

namespace gateway {
namespace {

const List& gates_of(const Value& map) { return list(tables().record("data/gates.json"), key_of(map)); }

bool stands_in(const Hero& hero, const Value& gate) {
    constexpr float SLACK = 20;
    Vec3 a = place_in(at(gate, "min")), b = place_in(at(gate, "max"));
    Vec3 low = lower(a, b), high = upper(a, b), at_ = hero.place;
    return at_.x > low.x - SLACK && at_.x < high.x + SLACK && at_.z > low.z - SLACK && at_.z < high.z + SLACK;
}

Vec3 before(Area& area, const Value& gate) {
    constexpr float AWAY = 70;
    Vec3 middle = (place_in(at(gate, "min")) + place_in(at(gate, "max"))) * 0.5f;
    return area.ground().nearest(middle + normalized(area.start - middle) * AWAY);
}

// Before the gate that leads back, or where the map begins.
Vec3 arrival(Area& area, const Value& from) {
    for (const Value& gate : gates_of(area.id)) {
        for (const Value& back : list(gate, "dests")) {
            if (!same(at(back, "mid"), at(from, size_t(0))) || !same(at(back, "sid"), at(from, 1))) {
                continue;
            }
            return before(area, gate);
        }
    }
    return area.start;
}

void pass_gate(World& world, Hero& hero, const Value& command) {
    const List& gates = gates_of(hero.area->id);
    auto gate = std::ranges::find_if(
        gates, [&](const Value& g) { return integer(g, "id") == integer(command, "id") && stands_in(hero, g); });
    if (gate == gates.end() || !hero.alive() || !hero.player) {
        return;
    }
    const Value& leads_to = at(at(*gate, "dests"), size_t(integer(command, "index")));
    Value map{integer(leads_to, "mid", -1), integer(leads_to, "sid")};
    bool kept_out = false;
    world.at_gate(hero, map, kept_out);
    if (Area* there = kept_out ? nullptr : world.area(hero.player->channel, map)) {
        world.send_to(hero, map, arrival(*there, hero.area->id));
    }
}

void live_again(Hero& hero, const Value& command) {
    constexpr int64_t AT_THE_START = 1, NOTHING_WORN = 2;
    int64_t way = integer(command, "type", AT_THE_START);
    if (way == AT_THE_START) {
        hero.live_again(hero.area->start);
    } else {
        hero.say({{"t", "resFb"}, {"type", way}, {"result", NOTHING_WORN}});
    }
}

struct Travel {
    explicit Travel(World& world) {
        world.on("move", [](Hero& hero, const Value& command) {
            hero.move(place_in(at(command, "from")), place_in(at(command, "to")), truth(command, "run"));
        });
        for (const char* command : {"gate", "instMap"}) {
            world.on(command, pass_gate);
        }
        world.on("resurrect", live_again);
    }
};
const WorldPart<Travel> MADE;

}  // namespace

bool go_home(World& world, Hero& hero) {
    const Value& home = at(hero.kept(), "home");
    const Value& first = at(at(tables().record("data/maps.json"), "maps"), size_t(0));
    Value map = home.is_object() ? at(home, "map") : Value{integer(first, "mid", 1), integer(first, "sid")};
    Area* there = hero.player ? world.area(hero.player->channel, map) : nullptr;
    if (there) {
        world.send_to(hero, map, home.is_object() ? place_in(at(home, "pos")) : there->start);
    }
    return there != nullptr;
}

void make_home(Hero& hero) { hero.kept()["home"] = {{"map", hero.area->id}, {"pos", triple(hero.place)}}; }

std::optional<Vec3> before_gate(Area& area, int64_t gate) {
    for (const Value& one : gates_of(area.id)) {
        if (integer(one, "id") == gate) {
            return before(area, one);
        }
    }
    return std::nullopt;
}

}  // namespace gateway
