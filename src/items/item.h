// What is known about a kind of item, and about one piece that somebody owns.
#pragma once

#include "items/id.h"
#include "items/worn.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

// A row of the item table. An unknown item is an empty one: `if (!item) ...`
struct Item {
    Id id;
    std::string name;
    std::string icon_sheet;  // empty: no icon
    int icon_column = 0;
    int icon_row = 0;
    int type = 0;                           // decides what can be done with it
    int suit = 0;                           // family of things to wear: decides the slot
    int att = 0;                            // kind of weapon
    int hand = 0;                           // 1 and 2 are bits; only 2 means the left hand, both mean two hands
    int pile = 1;                           // most pieces in one cell
    int grade = 0;                          // how rare it is, from 0 to 5
    int level = 0;                          // that its wearer must have
    uint32_t cls = 0;                       // bits of the classes that may wear it; 0 is every class
    std::optional<std::array<int, 2>> dmg;  // least and most
    int def = 0;
    int64_t sell = 0;         // what a merchant pays for one sale unit; 0: merchants don't want it
    std::string drop_effect;  // plays where it lies on the ground
    struct Speed {
        double flat = 0, rate = 0;
    };
    std::optional<Speed> speed;  // how much faster its wearer runs

    // Types that somebody treats specially. What using any of them does stands in item_use.cpp.
    static constexpr int GEAR = 0, VEHICLE = 45;
    static constexpr int ARROWS = 1, CHARMS = 7, PELLETS = 57;
    static constexpr int POTION = 2, EVEN_RESET = 11, CHOSEN_RESET = 64;
    static constexpr int WAY_HOME = 4, BUS_TICKET = 8, TAXI_CARD = 54;
    static constexpr int STONE = 6, ORE = 55, REBUILD_CARD = 44, REBUILD_STAMP = 73;
    static constexpr int BOX = 12, CHANCE_BOX = 22, SURPRISE = 26, LOCKED_BOX = 79, CHOICE_BOX = 91;
    static constexpr int WRAPPING = 81, WRAPPED = 82;
    static constexpr int BAG_CARD = 17, LOCKER_CARD = 19, STALL_CARD = 21, MARKET_CARD = 71;
    static constexpr int LOUDSPEAKER = 14, SCHOOL_CARD = 83, RENT_CARD = 87;
    static constexpr int PET_CARD = 35, PET_FOOD = 36, PET_LESSON = 40;
    static constexpr int PET_PAINT = 38, PET_PATTERN = 39, PET_TWO_SKILLS = 59;

    bool stacks() const { return pile > 1; }
    // Whether somebody with these bits may wear it; without any he is anybody.
    bool fits(uint32_t wearer) const { return cls == 0 || wearer == 0 || (cls & wearer) != 0; }
    explicit operator bool() const { return bool(id); }
};

// Elements of resistances, in this order everywhere: fire, ice, electric, poison, spirit.
using Resistances = std::array<int, 5>;
Resistances read_resistances(const Value& list);

// What an item needs and gives beyond its row.
struct ItemOptions {
    std::array<int, 5> stats{};   // needed: power, strength, spirit, dexterity, stamina
    std::array<int, 2> attack{};  // needed: near, far
    struct Added {
        int type = 0;
        double value = 0;
    };
    std::vector<Added> added;
    struct Blow {
        int kind = 0;  // of status that it inflicts, also the weapon's element; 0 is none
        double chance = 0, seconds = 0;
    } blow;
    std::optional<Resistances> resistances;
};

// A piece in a bag, worn, stored or for sale.
struct OwnedItem {
    Id id;
    int64_t n = 1;  // how many
    int dmg = 0;    // how often its attack was upgraded
    int def = 0;    // and its defence
    struct Random {
        int type = 0;
        double value = 0;
        bool operator==(const Random&) const = default;
    };
    std::vector<Random> ro;           // options that chance gave it
    std::optional<Resistances> gres;  // by gems
    Id dis;                           // the costume laid over it

    static OwnedItem from(const Value& record);
    // Shown as "+7".
    int grade() const { return std::max(dmg, def); }
    // By all but the number.
    bool is_piece(const OwnedItem& other) const;
};

}  // namespace velkor
