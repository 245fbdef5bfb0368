// Arrows that stay in somebody for a while. They move with him.
//
//     stick_arrow("asn0001.effskin_a", archer, wolf);
#pragma once

#include "models/actor.h"

#include <string_view>

namespace velkor {

// So that the first one is there when it hits.
void prepare_arrow(std::string_view skin);
// `skin` says which arrow. The dead get none.
void stick_arrow(std::string_view skin, const Actor& from, Actor& to);
// Whoever falls takes none down with him: they would hang in the air.
void remove_arrows(const Actor& from);

}  // namespace velkor
