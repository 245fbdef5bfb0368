// What heroes wear: put on from the bag, and taken off into it.
#include "gateway/world/clothes.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

constexpr int64_t VEHICLE = 13;

// ---- what fits where
constexpr int64_t LEFT_HAND = 6, SECOND_LEFT_HAND = 12, RIGHT_HAND = 5, SECOND_RIGHT_HAND = 11;

struct Place {
    int64_t suit, slot;
};
constexpr std::array<Place, 15> PLACES{{{0, 0},
                                        {1, 1},
                                        {2, 2},
                                        {3, 3},
                                        {4, 4},
                                        {6, 7},
                                        {7, 8},
                                        {8, 9},
                                        {8, 10},
                                        {11, VEHICLE},
                                        {19, 14},
                                        {20, 16},
                                        {21, 17},
                                        {21, 18},
                                        {22, 15}}};

bool is_one_of(int64_t type, std::initializer_list<int64_t> types) {
    return std::ranges::find(types, type) != types.end();
}

bool fits(const ItemKind& kind, int64_t slot) {
    constexpr int64_t WEAPON = 5, LEFT = 2, KEY = 45;
    bool in_left_hand = slot == LEFT_HAND || slot == SECOND_LEFT_HAND;
    bool in_right_hand = slot == RIGHT_HAND || slot == SECOND_RIGHT_HAND;
    if (is_one_of(kind.type, {1, 7, 57})) {
        return in_left_hand;  // what weapons shoot
    }
    if (kind.type == KEY) {
        return slot == VEHICLE;
    }
    if (!is_one_of(kind.type, {0, 34, 43, 60, 61})) {
        return false;
    }
    if (kind.suit == WEAPON) {
        return kind.hands == LEFT ? in_left_hand : in_right_hand;
    }
    return std::ranges::any_of(PLACES, [&](const Place& p) { return p.suit == kind.suit && p.slot == slot; });
}

bool may_wear(const Hero& hero, const Value& id, int64_t slot) {
    ItemKind kind = kind_of(id);
    bool is_for_class = kind.classes == 0 || (kind.classes & hero.class_bit()) != 0;
    return kind.known && fits(kind, slot) && is_for_class && kind.level <= hero.level();
}

}  // namespace

Record worn(Hero& hero, const std::string& slot) {
    const Value& whole = at(record_in(hero.kept(), "worn"), slot);
    const Value& id = at(record(hero.character, "puton"), slot);
    if (whole.is_object() && same(at(whole, "id"), id)) {
        return whole.get_object();
    }
    return id.is_array() ? piece(id) : Record();
}

namespace {

// ---- on and off

// Clients know what is worn by slot, in a record for each of its qualities. The whole piece is kept beside them.
constexpr std::array<std::string_view, 5> QUALITIES{"puton", "grade", "look", "ro", "gres"};

void tell(Hero& hero, int64_t slot, Record message) {
    Record to_others{{"t", "pcPutUpd"}, {"gaea", hero.number}, {"slot", slot}, {"id", at(message, "id")}};
    message["t"] = "myputon";
    message["slot"] = slot;
    hero.say(message);
    hero.tell(to_others);
}

Record take_off(Hero& hero, int64_t slot) {
    std::string key = std::to_string(slot);
    Record taken = worn(hero, key);
    for (std::string_view quality : QUALITIES) {
        remove(record_in(hero.character, quality), key);
    }
    remove(record_in(hero.kept(), "worn"), key);
    return taken;
}

void put_on(Hero& hero, int64_t slot, const Record& item) {
    std::string key = std::to_string(slot);
    Record message{{"id", at(item, "id")}, {"grade", grade_of(item)}, {"ro", list(item, "ro")}};
    if (at(item, "gres").is_array()) {
        message["gres"] = at(item, "gres");
    }
    if (at(item, "dis").is_array()) {
        message["look"] = at(item, "dis");
    }
    for (std::string_view quality : QUALITIES) {
        std::string_view name = quality == "puton" ? "id" : quality;
        if (message.contains(name)) {
            record_in(hero.character, quality)[key] = message[name];
        }
    }
    record_in(hero.kept(), "worn")[key] = item;
    tell(hero, slot, std::move(message));
}

void get_off(Hero& hero, int64_t slot) {
    if (slot == VEHICLE && hero.rides()) {
        hero.set_riding(false);
        hero.say({{"t", "vehicleFb"}, {"fb", 1}, {"on", false}});
    }
}

void equip(Hero& hero, const Value& command) {
    Bag bag(hero);
    Cell cell = cell_in(command);
    int64_t slot = integer(command, "slot", -1);
    const Record* item = bag.at(cell);
    if (!item || !hero.alive() || !may_wear(hero, at(*item, "id"), slot)) {
        return;
    }
    get_off(hero, slot);
    Record wanted = bag.take_out(cell);
    if (Record old = take_off(hero, slot); !old.empty()) {
        bag.put_at(cell, std::move(old));
    }
    put_on(hero, slot, wanted);
}

void unequip(Hero& hero, const Value& command) {
    Bag bag(hero);
    Cell cell = cell_in(command);
    int64_t slot = integer(command, "slot", -1);
    if (worn(hero, std::to_string(slot)).empty() || !hero.alive() || !bag.is_free(cell)) {
        return;
    }
    get_off(hero, slot);
    bag.put_at(cell, take_off(hero, slot));
    tell(hero, slot, {});
}

struct Clothes {
    explicit Clothes(World& world) {
        world.on("equip", equip);
        world.on("unequip", unequip);
    }
};
const WorldPart<Clothes> MADE;

}  // namespace
}  // namespace gateway
