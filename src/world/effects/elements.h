// The element of a weapon, by the status that its blows inflict: what its hits look like, and which variants of a
// skill's effects it brings.
//
//     int element = wpn_elmt(looks.worn(actor));
//     wfx.play(hit_effect(element), {.pos = chest});
//     Value effects = elmt_x("1,3", at(skill, "x"), looks.worn(actor));
#pragma once

#include "items/worn.h"

#include <string_view>

namespace velkor {

constexpr int LAST_ELEMENT = 8;
// Of one piece; 0 for none.
int elmt_of(Id weapon);
// That of the left hand counts when the weapon has none.
int wpn_elmt(const Worn& worn);
std::string_view hit_effect(int element);
// The skill's own effects, with other files in place of those that depend on the weapon.
Value elmt_x(std::string_view skill, const Value& x, const Worn& worn);

}  // namespace velkor
