// Texts with which the scripts of matches and dungeons speak. They send keys, and what is to be filled in:
//
//     instance_text(Value{"START_IN", 0, 0, {"10"}})      // "เริ่มในอีก 10 วินาที"
//     instance_text("MATCH_CLUB_ARENA")                   // the first of its texts, or nothing
#pragma once

#include "engine/base/value.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

// Of [key, part of the table, which of its texts, [arguments]]. An unknown key stands there itself.
std::string instance_text(const Value& reference);
std::string instance_text(std::string_view key);

}  // namespace velkor
