// Vehicles: worn like clothes, and then ridden.
#include "engine/base/text.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

constexpr std::string_view VEHICLE_SLOT = "13";

void ride(Hero& hero, const Value& command) {
    constexpr int OK = 1, NOTHING_WORN = 4, NOT_NOW = 0;
    bool on = truth(command, "on");
    bool has_one = record(hero.character, "puton").contains(VEHICLE_SLOT);
    int answer = !hero.alive() ? NOT_NOW : has_one ? OK : NOTHING_WORN;
    if (answer == OK) {
        hero.set_riding(on);
    }
    hero.say({{"t", "vehicleFb"}, {"fb", answer}, {"on", hero.rides()}});
}

// Its client announces a vehicle before the first ride, and only then hears what was built into it.
void tell_vehicle(Hero& hero, const Value&) {
    hero.say({{"t", "vehicleInfo"}, {"self", true}, {"boost", integer(hero.kept(), "booster")}});
    for (const auto& [place, part] : record(hero.kept(), "vehicle parts")) {
        hero.say({{"t", "vehicleInfo"}, {"self", true}, {"idx", whole_number(place)}, {"acc", part}});
    }
}

struct Rides {
    explicit Rides(World& world) {
        world.on("vehicle", ride);
        world.on("getVehicle", tell_vehicle);
    }
};
const WorldPart<Rides> MADE;

}  // namespace
}  // namespace gateway
