// What must hold between tables, beyond the shape of each.
#pragma once

#include "check_tables/problems.h"

namespace tables_check {

void check_items(Problems& problems);
void check_maps(Problems& problems);
void check_talks(Problems& problems);
// What villagers do for one: shops have goods, exchanges a price, buses a route.
void check_services(Problems& problems);
void check_quests(Problems& problems);
void check_skills(Problems& problems);

}  // namespace tables_check
