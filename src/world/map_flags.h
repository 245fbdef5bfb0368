// What the server lets happen on a map, as far as the client shows it.
//
//     if (is_peace_zone(map)) ...
#pragma once

#include "items/id.h"

namespace velkor {

// From data/mapflags.json, empty for a map without any: "pz" 1 where nobody fights.
const Record& map_flags(Id map);
bool is_peace_zone(Id map);

}  // namespace velkor
