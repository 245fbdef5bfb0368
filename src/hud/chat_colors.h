// How lines of the chat look, by their kind (see ChatLine).
#pragma once

#include "engine/base/math.h"

#include <string_view>

namespace velkor {

engine::Color color_of_chat(std::string_view kind);

}  // namespace velkor
