// A number or a word that rises from above somebody's head.
//
//     float_text(base, wolf, "MISS", FloatKind::MISS);
#pragma once

#include "models/actor.h"
#include "world/world_base.h"

#include <string>

namespace velkor {

inline void float_text(WorldBase& base, const Actor& actor, const std::string& line, FloatKind kind) {
    base.signals.floated(actor.position() + Vec3{0, actor.height, 0}, line, kind);
}

// What is said about a hit that did so much, by the bits of its flag.
inline std::string hit_text(int64_t damage, int64_t flag) {
    enum { CRITICAL = 2, CRUSH = 4 };
    std::string_view how = flag & CRUSH ? "CRUSH " : flag & CRITICAL ? "CRITICAL " : "";
    return std::string(how) + std::to_string(damage);
}

}  // namespace velkor
