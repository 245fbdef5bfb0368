// Whether the built files have what the tables ask of them: ground below every villager, clips in every monster,
// something to see in every icon.
#pragma once

#include "check_tables/problems.h"

#include <map>

namespace tables_check {

// By path; what is missing doesn't count.
void check_readable(const std::map<std::string, std::string>& files, Problems& problems);
void check_icons(Problems& problems);
void check_creatures(Problems& problems);
void check_clothes(Problems& problems);
void check_vehicles(Problems& problems);
void check_ground(Problems& problems);

}  // namespace tables_check
