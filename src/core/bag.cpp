#include "core/bag.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "service/server_time.h"

#include <algorithm>

namespace velkor {

std::optional<BagCell> BagCell::from(const Value& m) {
    constexpr int64_t MOST_ROWS = 1000;
    int64_t x = integer(m, "x", -1), y = integer(m, "y");
    bool inside = x >= 0 && x < COLUMNS && y >= 0 && y < MOST_ROWS;
    return inside ? std::optional(BagCell{int(y), int(x)}) : std::nullopt;
}

namespace {

// Empty for what is no cell of any bag.
std::string cell_of(const Value& m) {
    std::optional<BagCell> cell = BagCell::from(m);
    return cell ? cell->key() : std::string();
}

}  // namespace

Bag::Bag(Dispatcher& dispatcher, OwnCharacter& own_character, Notices& notices)
    : _own_character(own_character), _notices(notices) {
    // Whatever is said about the bag, it is shown anew.
    auto on = [&](const char* type, void (Bag::*handler)(const Value&)) {
        dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            changed();
        });
    };
    on("inven", &Bag::fill);
    on("invadd", &Bag::add);
    on("itemUpd", &Bag::upgrade);
    on("invdel", &Bag::take_away);
    on("invnum", &Bag::take_count);
    // Money and the bag's size are in the character's record.
    dispatcher.on(_life, "money", this, &Bag::take_money);
    dispatcher.on(_life, "invLine", this, &Bag::grow);
    dispatcher.on(_life, "invPrem", this, &Bag::become_premium);
    own_character.changed.connect(_life, [this](OwnCharacter::What what) {
        if (what == OwnCharacter::What::PURSE) {
            changed();
        }
    });
    // The world hears the coins.
    dispatcher.watch(_life, "pickMoney", this, &Bag::take_found_money);
    // Others show whose land it is.
    dispatcher.watch(_life, "land", [this](const Value& m) {
        take_tax(m);
        if (double tax = item_db().land_comm; tax > 0) {
            _notices.sys_line(format("พื้นที่นี้เก็บภาษีการค้า %s%% (ซื้อ/ขายกับ NPC)", short_number(tax)));
        }
    });
    dispatcher.watch(_life, "landComm", [this](const Value& m) {
        take_tax(m);
        _notices.sys_line(format("ภาษีการค้าในพื้นที่นี้เปลี่ยนเป็น %s%%", short_number(item_db().land_comm)));
    });
}

void Bag::forget() {
    inv.clear();
    _free.forget();
    changed();
}

// ---- what is in it

std::vector<Bag::Lying> Bag::in_order() const {
    std::vector<Lying> all;
    for (const auto& [key, record] : inv) {
        if (std::optional<BagCell> cell = BagCell::from(record)) {
            all.push_back({*cell, OwnedItem::from(record)});
        }
    }
    std::ranges::sort(all, {}, &Lying::cell);
    return all;
}

OwnedItem Bag::item(BagCell cell) const { return OwnedItem::from(at(inv, cell.key())); }

std::optional<BagCell> Bag::find(Id kind) const {
    auto is_one = [kind](const auto& entry) { return Id::from(at(entry.value(), "id")) == kind; };
    auto found = std::ranges::find_if(inv, is_one);
    return found == inv.end() ? std::nullopt : BagCell::from(found->value());
}

int64_t Bag::count_of(Id kind) const {
    int64_t count = 0;
    for (const auto& [key, record] : inv) {
        // What doesn't stack may come with a count of 0.
        count += Id::from(at(record, "id")) == kind ? std::max<int64_t>(1, integer(record, "n", 1)) : 0;
    }
    return count;
}

int64_t Bag::money() const { return integer(_own_character.me, "money"); }

// ---- room

int Bag::rows() const {
    constexpr int64_t ALWAYS = 7, MOST = 50;
    constexpr double FOR_EVER = 1e18;  // nobody has said until when
    const Record& me = _own_character.me;
    if (!at(me, "invLine").is_number()) {
        return MOST;
    }
    int64_t bought = std::clamp<int64_t>(integer(me, "invLine"), 0, MOST - ALWAYS - 1);
    bool is_premium = truth(me, "invPrem") && server_time() < real(me, "invPremUntil", FOR_EVER);
    return int(ALWAYS + bought + (is_premium ? 1 : 0));
}

std::optional<BagCell> Bag::free_cell(int among_rows) {
    return _free.next(among_rows, [this](BagCell cell) { return inv.contains(cell.key()); });
}

bool Bag::is_full() const {
    auto filled =
        std::ranges::count_if(in_order(), [rows = rows()](const Lying& lying) { return lying.cell.y < rows; });
    return filled >= rows() * BagCell::COLUMNS;
}

// ---- sorting

void Bag::rearrange(const std::vector<Move>& moves) {
    constexpr size_t REMEMBERED = 20;
    Record before = std::move(inv);
    inv.clear();
    for (const Move& move : moves) {
        Record item = record(before, move.from.key());
        set(item, "x", move.to.x);
        set(item, "y", move.to.y);
        if (integer(item, "n", 1) != move.n) {
            set(item, "n", move.n);
        }
        set(inv, move.to.key(), std::move(item));
    }
    ++_sorts;
    _last_sorts.push_back(moves);
    if (_last_sorts.size() > REMEMBERED) {
        _last_sorts.pop_front();
    }
    changed();
}

std::optional<BagCell> Bag::after_sorts(BagCell cell, uint64_t sorts) const {
    uint64_t missed = _sorts - sorts;
    if (missed > _last_sorts.size()) {
        return std::nullopt;
    }
    for (size_t i = _last_sorts.size() - missed; i < _last_sorts.size(); ++i) {
        auto move = std::ranges::find(_last_sorts[i], cell, &Move::from);
        if (move == _last_sorts[i].end()) {
            return std::nullopt;
        }
        cell = move->to;
    }
    return cell;
}

// ---- what the server says

void Bag::put(const Value& item) {
    if (std::string cell = cell_of(item); !cell.empty()) {
        set(inv, cell, item);
    }
}

void Bag::fill(const Value& m) {
    inv.clear();
    for (const Value& item : list(m, "list")) {
        put(item);
    }
}

void Bag::add(const Value& m) {
    const Value& item = at(m, "item");
    put(item);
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

void Bag::take_count(const Value& m) {
    if (auto* item = inv.if_contains(cell_of(m)); item && item->is_object()) {
        set(item->get_object(), "n", integer(m, "n"));
    }
}

void Bag::take_money(const Value& m) { _own_character.write({{"money", integer(m, "money")}}); }

void Bag::take_found_money(const Value& m) {
    if (at(m, "money").is_number()) {
        take_money(m);
    }
    _notices.sys_line(format("เก็บเงินได้ %s เหรียญ", with_commas(integer(m, "got"))));
}

// What merchants pay is less by that.
void Bag::take_tax(const Value& m) {
    item_db().land_comm = real(m, "comm");
    changed();
}

void Bag::grow(const Value& m) {
    _own_character.write({{"invLine", integer(m, "line", integer(_own_character.me, "invLine"))}});
}

void Bag::become_premium(const Value& m) {
    if (double until = real(m, "until"); until > server_time()) {
        _own_character.write({{"invPrem", true}, {"invPremUntil", until}});
    }
}

}  // namespace velkor
