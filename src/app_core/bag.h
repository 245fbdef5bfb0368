// What the player carries.
//
//     for (const auto& [cell, item] : bag.inv) ...             // by "column,row", in the order of arrival
//     OwnedItem sword = OwnedItem::from(at(bag.inv, "3,0"));
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

namespace velkor {

using namespace engine;

class Notices;
class OwnCharacter;

class Bag {
public:
    Bag(Dispatcher& dispatcher, OwnCharacter& own_character, Notices& notices);
    Bag(const Bag&) = delete;
    Bag& operator=(const Bag&) = delete;

    // The server's records of the items, with "x", "y", "id", "n" (1 when missing) and more. It stays when the player
    // leaves the world.
    Record inv;

    // Also after a change of money or of the bag's size. Who sorts the bag raises it, too.
    Event<> changed;

private:
    void fill(const Value& m);
    void add(const Value& m);
    void upgrade(const Value& m);
    void take_away(const Value& m);
    void count(const Value& m);
    void take_money(const Value& m);
    void grow(const Value& m);
    void become_premium(const Value& m);
    void put(const Value& item);

    OwnCharacter& _own_character;
    Notices& _notices;
    Life _life;
};

}  // namespace velkor
