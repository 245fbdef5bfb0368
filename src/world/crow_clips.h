// Which of its clips a monster plays when it strikes: models name them in many ways.
//
//     std::string clip = crow_atk_clip(wolf, base.tables.crow_tab, 2);
//     wolf.play_once(clip.empty() ? "att01" : clip);
#pragma once

#include "models/actor.h"

#include <string>

namespace velkor {

// Empty when its strikes simply have numbers, or when it has none.
std::string crow_atk_clip(const Actor& crow, const Record& crow_tab, int64_t strike);

}  // namespace velkor
