// The picture of a skill; all skills of a class lie on one sheet.
//
//     phone.wheel.set_skill(0, skill_icon(phone.atlas, "1,3"));
#pragma once

#include "hud/hud_atlas.h"

namespace velkor {

// None for a skill without one.
Picture skill_icon(HudAtlas& atlas, std::string_view key);

}  // namespace velkor
