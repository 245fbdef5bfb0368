// Effects that would be played, but not seen as they were meant, or never end.
#pragma once

#include "check_tables/problems.h"

#include <string_view>

namespace tables_check {

// One file. `ends`: nobody stops it, so it has to end by itself.
void check_effect(const std::string& where, std::string_view json, bool ends, Problems& problems);
// All that were built.
void check_effects(Problems& problems);

}  // namespace tables_check
