// What a character wears, slot by slot.
//
//     Worn worn = Worn::from(at(m, "puton"));                    // {"1": [51, 4], "5": [0, 1]}
//     if (Id weapon = worn[Slot::RIGHT_HAND]) ...
#pragma once

#include "items/id.h"

#include <array>

namespace velkor {

// The numbers are those of messages and tables.
enum class Slot : int8_t {
    NONE = -1,
    HAT,
    TOP,
    TROUSERS,
    GLOVES,
    SHOES,
    RIGHT_HAND,
    LEFT_HAND,
    NECKLACE,
    BRACELET,
    RIGHT_RING,
    LEFT_RING,
    SECOND_RIGHT_HAND,
    SECOND_LEFT_HAND,
    VEHICLE,
    BELT,
    RIGHT_EARRING,
    LEFT_EARRING,
    RIGHT_CHARM,
    LEFT_CHARM,
};
constexpr int SLOT_COUNT = 19;

// Slot::NONE for a number that is no slot.
constexpr Slot slot_of(int64_t number) { return number >= 0 && number < SLOT_COUNT ? Slot(number) : Slot::NONE; }

class Worn {
public:
    // From a record by slot number, or from a list in the order of the slots.
    static Worn from(const Value& puton);

    Id& operator[](Slot slot) { return _items[size_t(slot)]; }
    Id operator[](Slot slot) const { return slot == Slot::NONE ? Id() : _items[size_t(slot)]; }

    bool operator==(const Worn&) const = default;

private:
    std::array<Id, SLOT_COUNT> _items;
};

}  // namespace velkor
