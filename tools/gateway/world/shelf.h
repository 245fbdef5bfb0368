// Cells in lines of six, each with a piece or a pile of them: a bag, a locker. What lies there are the records that
// messages have: {"x": 0, "y": 2, "id": [1, 18], "n": 20}.
//
//     Bag bag(hero);
//     if (bag.put_in({{"id", {1, 18}}, {"n", 3}})) ...       // false when there is no room
//     bag.take({x, y});                                      // one of the pile
//
// Its owner hears of every change. References to what lies there are good until something is put in or taken out.
#pragma once

#include "gateway/items.h"

#include <optional>
#include <span>

namespace gateway {

struct Cell {
    int64_t x = 0, y = 0;

    bool operator==(const Cell&) const = default;
};
// As messages name it, or one of two that they name.
Cell cell_in(const Value& m, std::string_view x = "x", std::string_view y = "y");
// Without its place, which is the same for nothing that moves.
Record piece(const Value& id, int64_t n = 1);

class Shelf {
public:
    virtual ~Shelf() = default;

    static constexpr int64_t COLUMNS = 6;
    virtual int64_t lines() const = 0;
    virtual List& items() = 0;

    // Null for an empty cell.
    Record* at(Cell cell);
    // The first of a kind in the order of the cells.
    Record* find(const Value& id);
    int64_t count(const Value& id);
    bool is_free(Cell cell);
    std::optional<Cell> free_cell();
    // Also once so many cells have become free.
    bool has_room_for(std::span<const Record> pieces, int64_t leaving = 0);

    // On piles of its kind and into free cells; all of it or nothing. News are announced to the player.
    bool put_in(const Record& item, bool is_news = false);
    // Into a cell that is free, or onto a pile that has room.
    bool put_at(Cell cell, Record item);
    // False when there are fewer; nothing is taken then.
    bool take(Cell cell, int64_t n = 1);
    bool take_kind(const Value& id, int64_t n = 1);
    // The whole pile; empty for an empty cell.
    Record take_out(Cell cell);
    // A part of a pile, into a free cell.
    bool split(Cell cell, int64_t n);

protected:
    virtual void tell_item(const Record& item, bool is_news) = 0;
    virtual void tell_count(Cell cell, int64_t n) = 0;
    virtual void tell_empty(Cell cell) = 0;

private:
    void set_count(Record& item, int64_t n);
    void add(Cell cell, Record item, bool is_news);
};

}  // namespace gateway
