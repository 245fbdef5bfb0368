// What the practice game knows about a kind of item: a row of data/items.json.
//
//     ItemKind potion = kind_of(at(item, "id"));
//     if (potion.known && potion.pile > 1) ...
#pragma once

#include "gateway/rules.h"

namespace gateway {

struct ItemKind {
    bool known = false;
    std::string_view name;
    int64_t type = -1;    // what it is for
    int64_t suit = -1;    // where it is worn
    int64_t hands = 0;    // 2 in the lowest bits is the left one
    int64_t pile = 1;     // so many lie in one cell
    int64_t rarity = 0;   // from 0 to 5
    int64_t level = 0;    // that its wearer needs
    int64_t classes = 0;  // that may wear it, as bits; 0 is every class
    int64_t price = 0;    // that merchants pay
};

ItemKind kind_of(const Value& id);
// What is shot is bought by the bundle; 1 for all else.
int64_t bundle(const Value& id);
// Whether something lies there, and is of that type.
bool is_of(const Record* item, int64_t type);

// Books and cards are called after the skill that they teach. Null for others.
Value skill_taught_by(const Value& id);

// Of a piece: how often it was improved.
int64_t grade_of(const Value& item);
// Both parts of an id in one number, as some messages and tables have them.
int64_t packed(const Value& id);
Value unpacked(int64_t id);

}  // namespace gateway
