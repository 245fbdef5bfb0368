#include "gateway/world/shelf.h"

#include <algorithm>

namespace gateway {
namespace {

Cell cell_of(const Record& item) { return {integer(item, "x"), integer(item, "y")}; }

int64_t count_of(const Record& item) { return std::max<int64_t>(1, integer(item, "n", 1)); }

// Improved pieces are one of a kind.
bool can_pile(const Record& item) {
    return !item.contains("ro") && grade_of(item) == 0 && kind_of(at(item, "id")).pile > 1;
}

int64_t room_on(const Record& pile, const Record& item) {
    bool fits = can_pile(pile) && same(at(pile, "id"), at(item, "id"));
    return fits ? std::max<int64_t>(0, kind_of(at(pile, "id")).pile - count_of(pile)) : 0;
}

}  // namespace

Cell cell_in(const Value& m, std::string_view x, std::string_view y) { return {integer(m, x, -1), integer(m, y, -1)}; }

Record piece(const Value& id, int64_t n) { return {{"id", {at(id, size_t(0)), at(id, 1)}}, {"n", n}}; }

// ---- what lies where

Record* Shelf::at(Cell cell) {
    for (Value& item : items()) {
        if (item.is_object() && cell_of(item.get_object()) == cell) {
            return &item.get_object();
        }
    }
    return nullptr;
}

Record* Shelf::find(const Value& id) {
    Record* first = nullptr;
    for (Value& item : items()) {
        auto place = [](const Record& r) { return integer(r, "x") + integer(r, "y") * COLUMNS; };
        if (same(engine::at(item, "id"), id) && (!first || place(item.as_object()) < place(*first))) {
            first = &item.as_object();
        }
    }
    return first;
}

int64_t Shelf::count(const Value& id) {
    int64_t all = 0;
    for (const Value& item : items()) {
        all += same(engine::at(item, "id"), id) ? count_of(as_record(item)) : 0;
    }
    return all;
}

bool Shelf::is_free(Cell cell) {
    return cell.x >= 0 && cell.x < COLUMNS && cell.y >= 0 && cell.y < lines() && !at(cell);
}

std::optional<Cell> Shelf::free_cell() {
    for (int64_t i = 0; i < COLUMNS * lines(); ++i) {
        if (Cell cell{i % COLUMNS, i / COLUMNS}; is_free(cell)) {
            return cell;
        }
    }
    return std::nullopt;
}

bool Shelf::has_room_for(std::span<const Record> pieces, int64_t leaving) {
    int64_t free = COLUMNS * lines() - int64_t(items().size()) + leaving;
    auto is_counted = [&](const Record& item) {
        return can_pile(item) && std::ranges::any_of(pieces.first(size_t(&item - pieces.data())), [&](const Record& r) {
                   return can_pile(r) && same(engine::at(r, "id"), engine::at(item, "id"));
               });
    };
    for (const Record& item : pieces) {
        if (is_counted(item)) {
            continue;
        }
        int64_t left = count_of(item);
        if (can_pile(item)) {
            for (const Record& other : pieces.subspan(size_t(&item - pieces.data()) + 1)) {
                bool is_more = can_pile(other) && same(engine::at(other, "id"), engine::at(item, "id"));
                left += is_more ? count_of(other) : 0;
            }
            for (const Value& pile : items()) {
                left -= room_on(as_record(pile), item);
            }
        }
        int64_t pile = can_pile(item) ? kind_of(engine::at(item, "id")).pile : 1;
        free -= left > 0 ? (left + pile - 1) / pile : 0;
    }
    return free >= 0;
}

// ---- in and out

void Shelf::set_count(Record& item, int64_t n) {
    item["n"] = n;
    tell_count(cell_of(item), n);
}

void Shelf::add(Cell cell, Record item, bool is_news) {
    item["x"] = cell.x;
    item["y"] = cell.y;
    items().push_back(std::move(item));
    tell_item(items().back().as_object(), is_news);
}

bool Shelf::put_in(const Record& item, bool is_news) {
    if (!has_room_for({&item, 1})) {
        return false;
    }
    int64_t left = count_of(item);
    if (can_pile(item)) {
        for (Value& pile : items()) {
            if (int64_t more = std::min(left, room_on(as_record(pile), item)); more > 0) {
                left -= more;
                set_count(pile.as_object(), count_of(pile.as_object()) + more);
            }
        }
    }
    int64_t most = can_pile(item) ? kind_of(engine::at(item, "id")).pile : 1;
    while (left > 0) {
        Record part = item;
        part["n"] = std::min(left, most);
        left -= most;
        add(free_cell().value_or(Cell()), std::move(part), is_news);
    }
    return true;
}

bool Shelf::put_at(Cell cell, Record item) {
    if (Record* pile = at(cell); pile && can_pile(item) && room_on(*pile, item) >= count_of(item)) {
        set_count(*pile, count_of(*pile) + count_of(item));
        return true;
    }
    if (!is_free(cell)) {
        return false;
    }
    add(cell, std::move(item), false);
    return true;
}

bool Shelf::take(Cell cell, int64_t n) {
    Record* item = at(cell);
    if (!item || n <= 0 || count_of(*item) < n) {
        return false;
    }
    if (count_of(*item) > n) {
        set_count(*item, count_of(*item) - n);
    } else {
        take_out(cell);
    }
    return true;
}

bool Shelf::take_kind(const Value& id, int64_t n) {
    if (n <= 0 || count(id) < n) {
        return false;
    }
    while (n > 0) {
        const Record& pile = *find(id);
        int64_t part = std::min(n, count_of(pile));
        n -= part;
        take(cell_of(pile), part);
    }
    return true;
}

Record Shelf::take_out(Cell cell) {
    const Record* item = at(cell);
    if (!item) {
        return {};
    }
    Record taken = *item;
    remove(taken, "x");
    remove(taken, "y");
    List& all = items();
    all.erase(std::ranges::find_if(all, [item](const Value& other) { return &as_record(other) == item; }));
    tell_empty(cell);
    return taken;
}

bool Shelf::split(Cell cell, int64_t n) {
    const Record* item = at(cell);
    std::optional<Cell> free = free_cell();
    if (!item || !free || n <= 0 || n >= count_of(*item)) {
        return false;
    }
    Record part = *item;
    part["n"] = n;
    take(cell, n);
    add(*free, std::move(part), false);
    return true;
}

}  // namespace gateway
