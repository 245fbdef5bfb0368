// What the player carries, and his money.
//
//     for (const Bag::Lying& lying : bag.in_order()) ...       // {cell, item}, as one reads
//     if (bag.count_of(potion) == 0) ...
//     OwnedItem sword = bag.item({.y = 0, .x = 3});
//     header.set_text(with_commas(bag.money()));
//
// Beside it lie `BagSpot`, for commands that follow a question, and `BagSort`. What holds pieces elsewhere finds room
// for them with `FreeCells`.
#pragma once

#include "core/free_cells.h"
#include "engine/base/event.h"
#include "engine/net/dispatcher.h"
#include "items/item.h"

#include <deque>
#include <vector>

namespace velkor {

using namespace engine;

class Notices;
class OwnCharacter;

class Bag {
public:
    Bag(Dispatcher& dispatcher, OwnCharacter& own_character, Notices& notices);
    Bag(const Bag&) = delete;
    Bag& operator=(const Bag&) = delete;

    // The server's records of the items by "column,row", in the order of arrival, with "x", "y", "id", "n" (1 when
    // missing) and more. It stays when the player leaves the world.
    Record inv;

    // ---- what is in it
    struct Lying {
        BagCell cell;
        OwnedItem item;
    };
    // Row by row.
    std::vector<Lying> in_order() const;
    // Without an id when nothing lies there.
    OwnedItem item(BagCell cell) const;
    // A cell with one of a kind: that which came first.
    std::optional<BagCell> find(Id kind) const;
    // How many of a kind, all stacks together.
    int64_t count_of(Id kind) const;
    int64_t money() const;

    // ---- room
    // How many may be used.
    int rows() const;
    // Where something may be put that the player takes off or out of a locker; none when the bag is full. The next call
    // names another cell, though the server hasn't answered yet.
    std::optional<BagCell> free_cell() { return free_cell(rows()); }
    std::optional<BagCell> free_cell(int among_rows);
    bool is_full() const;

    // Also after a change of money, of the bag's size, or of the land's tax on what is sold.
    Event<> changed;

    // Another character has come, with a bag of its own.
    void forget();

    // ---- for sorting
    struct Move {
        BagCell from, to;
        int64_t n;  // how many it is then
    };
    // What no move names is gone: it was put together with something else.
    void rearrange(const std::vector<Move>& moves);
    // How often that has happened, and where a piece is now that lay somewhere after so many times.
    uint64_t sorts() const { return _sorts; }
    std::optional<BagCell> after_sorts(BagCell cell, uint64_t sorts) const;

private:
    void fill(const Value& m);
    void add(const Value& m);
    void upgrade(const Value& m);
    void take_away(const Value& m);
    void take_count(const Value& m);
    void take_money(const Value& m);
    void take_found_money(const Value& m);
    void take_tax(const Value& m);
    void grow(const Value& m);
    void become_premium(const Value& m);
    void put(const Value& item);

    OwnCharacter& _own_character;
    Notices& _notices;
    FreeCells _free;
    uint64_t _sorts = 0;
    std::deque<std::vector<Move>> _last_sorts;
    Life _life;
};

}  // namespace velkor
