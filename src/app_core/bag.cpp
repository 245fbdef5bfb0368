/*
 * Keeps the player's bag in step with the server: each message has a handler that edits `inv` or,
 * for money and size, the character's own record, and then `changed` is raised. Items are filed
 * under the text that `cell_of` makes, so all handlers find a slot by the same key. A failed sort
 * only gives a notice.
 */
#include "app_core/bag.h"

#include "app_core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "hud/notices.h"
#include "ui_toolkit/item_db.h"

namespace velkor {
namespace {

// "column,row"; empty for what is no cell of any bag.
std::string cell_of(const Value& m) {
    constexpr int64_t COLUMNS = 6, MOST_ROWS = 1000;
    // A missing "x" counts as -1 and gives no cell. Columns run from 0 to 5: x 3 with y 0 gives
    // "3,0", x 6 gives an empty text.
    int64_t x = integer(m, "x", -1), y = integer(m, "y");
    bool inside = x >= 0 && x < COLUMNS && y >= 0 && y < MOST_ROWS;
    return inside ? std::to_string(x) + "," + std::to_string(y) : std::string();
}

}  // namespace

Bag::Bag(Dispatcher& dispatcher, OwnCharacter& own_character, Notices& notices)
    : _own_character(own_character), _notices(notices) {
    // Whatever is said about the bag, it is shown anew.
    auto on = [&](const char* type, void (Bag::*handler)(const Value&)) {
        dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            // Comes after the handler, so listeners already read the new contents.
            changed();
        });
    };
    on("inven", &Bag::fill);
    on("invadd", &Bag::add);
    on("itemUpd", &Bag::upgrade);
    on("invdel", &Bag::take_away);
    on("invnum", &Bag::count);
    on("money", &Bag::take_money);
    on("invLine", &Bag::grow);
    on("invPrem", &Bag::become_premium);
    dispatcher.on(_life, "invSortFail",
                  [this](const Value&) { _notices.say_sys("เรียงไอเทมไม่สำเร็จ — รอสักครู่แล้วลองใหม่"); });
}

void Bag::put(const Value& item) {
    if (std::string cell = cell_of(item); !cell.empty()) {
        set(inv, cell, item);
    }
}

void Bag::fill(const Value& m) {
    // The message lists the whole bag, so a cell it leaves out becomes empty.
    inv.clear();
    for (const Value& item : list(m, "list")) {
        put(item);
    }
}

void Bag::add(const Value& m) {
    const Value& item = at(m, "item");
    put(item);
    // Tells only of new items in a valid cell; the count is added from 2 up, as in "x3".
    if (truth(m, "isNew") && !cell_of(item).empty()) {
        int64_t n = integer(item, "n", 1);
        std::string count = n > 1 ? format(" x%d", n) : "";
        _notices.sys_line(format("ได้รับ %s%s", item_db().name_of(Id::from(at(item, "id"))), count));
    }
}

void Bag::upgrade(const Value& m) {
    std::string cell = cell_of(m);
    Id id = Id::from(at(m, "id"));
    if (cell.empty() || !id) {
        return;
    }
    Record item = record(inv, cell);
    // When another item lies in the cell, or none, a fresh record is made, so that no field of the
    // old one is carried over.
    if (Id::from(at(item, "id")) != id) {
        item = {{"x", integer(m, "x")}, {"y", integer(m, "y")}, {"id", id.pair()}, {"n", 1}, {"ro", List()}};
    } else if (list(m, "ro").empty()) {
        remove(item, "ro");
    }
    set(item, "dmg", integer(m, "dmg"));
    set(item, "def", integer(m, "def"));
    if (!list(m, "ro").empty()) {
        set(item, "ro", list(m, "ro"));
    }
    set(inv, cell, std::move(item));
}

void Bag::take_away(const Value& m) { remove(inv, cell_of(m)); }

void Bag::count(const Value& m) {
    // Changes the stored record in place; a count for an empty cell is ignored.
    if (auto* item = inv.if_contains(cell_of(m)); item && item->is_object()) {
        set(item->get_object(), "n", integer(m, "n"));
    }
}

void Bag::take_money(const Value& m) { set(_own_character.me, "money", integer(m, "money")); }

void Bag::grow(const Value& m) {
    Record& me = _own_character.me;
    set(me, "invLine", integer(m, "line", integer(me, "invLine")));
}

void Bag::become_premium(const Value& m) {
    if (real(m, "until") > unix_time()) {
        set(_own_character.me, "invPrem", true);
    }
}

}  // namespace velkor
