// A number or a word that rises from above somebody's head.
//
//     float_text(base, wolf, "MISS", FloatKind::MISS);
#pragma once

#include "models/actor.h"
#include "world/world_base.h"

namespace velkor {

inline void float_text(WorldBase& base, const Actor& actor, const std::string& line, FloatKind kind) {
    base.signals.floated(actor.position() + Vec3{0, actor.height, 0}, line, kind);
}

}  // namespace velkor
