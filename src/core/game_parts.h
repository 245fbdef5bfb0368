// One object of each class that is built on the whole game: see game_host.h.
#pragma once

#include "engine/base/parts.h"

namespace velkor {

struct GameHost;

using GameParts = engine::Parts<GameHost>;

// A constant of some .cpp file: this class is made when the game starts.
template <class T>
using GamePart = engine::Part<GameHost, T>;

}  // namespace velkor
