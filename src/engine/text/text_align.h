// Where lines of text lie across their room.
#pragma once

#include <cstdint>

namespace engine {

enum class TextAlign : uint8_t { LEFT, CENTRE, RIGHT };

}  // namespace engine
