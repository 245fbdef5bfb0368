// What the tables say about cards, boxes and costumes, by item.
//
//     int64_t points = as_integer(card_extra("cure", potion.id));
//     for (const Value& thing : as_list(card_extra("box", box.id))) ...
#pragma once

#include "engine/base/value.h"
#include "items/item.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

// Null when there is nothing.
const Value& card_extra(std::string_view table, Id item);

// It can be laid over a garment, which then looks like it.
bool is_costume(Id item);
// By the "dis" of a garment's record, which may also say that there is none.
constexpr bool wears_costume(Id dis) { return dis && dis != Id{0, 0}; }

// "เสื้อ" for what is worn there: by the suit of the item.
std::string suit_name(int suit);

}  // namespace velkor
