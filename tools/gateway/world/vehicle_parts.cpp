// Parts of vehicles, which move between the bag and the vehicle that is worn.
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

namespace gateway {
namespace {

constexpr int64_t FIRST_SUIT = 12, LAST_SUIT = 18;
constexpr int DONE = 1;

Record& parts_of(Hero& hero) {
    Value& parts = hero.kept()["vehicle parts"];
    return parts.is_object() ? parts.get_object() : parts.emplace_object();
}

void answer(Hero& hero, std::string_view op, int fb, int64_t suit, const Value& part) {
    hero.say({{"t", "x44"}, {"k", "vehPart"}, {"op", op}, {"fb", fb}, {"suit", suit}, {"id", part}});
    if (fb == DONE) {
        const Value& now = op == "rm" ? Value() : part;
        hero.tell({{"t", "x44"}, {"k", "vehPartBrd"}, {"gaea", hero.number}, {"suit", suit}, {"id", now}});
    }
}

// What was there before goes into the bag, where the new part leaves a cell.
void put(Hero& hero, const Value& command) {
    constexpr int FAILED = 0, ANOTHER_PLACE = 2;
    Bag bag(hero);
    Cell cell = cell_in(command);
    const Record* found = bag.at(cell);
    Value part = found ? keep(at(*found, "id")) : Value();
    int64_t suit = integer(command, "suit");
    bool has_vehicle = record(hero.character, "puton").contains("13");
    if (!found || !has_vehicle || suit < FIRST_SUIT || suit > LAST_SUIT || kind_of(part).suit != suit) {
        answer(hero, "to", found && has_vehicle ? ANOTHER_PLACE : FAILED, suit, part);
        return;
    }
    bag.take(cell);
    Value& place = parts_of(hero)[std::to_string(suit - FIRST_SUIT)];
    if (place.is_array()) {
        bag.put_in(piece(place));
    }
    place = part;
    answer(hero, "to", DONE, suit, part);
}

void take_out(Hero& hero, const Value& command) {
    int64_t suit = integer(command, "suit");
    std::string place = std::to_string(suit - FIRST_SUIT);
    Value part = keep(at(parts_of(hero), place));
    if (part.is_array() && Bag(hero).put_in(piece(part))) {
        remove(parts_of(hero), place);
        answer(hero, "rm", DONE, suit, part);
    }
}

struct VehicleParts {
    explicit VehicleParts(World& world) {
        world.on("x44/vehSlotTo", put);
        world.on("x44/vehSlotIn", put);
        world.on("x44/vehSlotRm", take_out);
    }
};
const WorldPart<VehicleParts> MADE;

}  // namespace
}  // namespace gateway
