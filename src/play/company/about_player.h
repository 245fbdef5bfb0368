// What others are told about a player, in one line: "Lv.20 · นักดาบ · สายลม".
#pragma once

#include "engine/base/value.h"

#include <string>

namespace velkor {

using namespace engine;

// From a record with "lv", "cls" and "school".
std::string about_player(const Value& record);

// "สายลม"
std::string short_school_name(int64_t school);

}  // namespace velkor
