// A number or a word that rises from above somebody's head.
//
//     float_text(base, wolf, {.kind = FloatKind::OUT, .amount = 245, .critical = true});
//     float_text(base, wolf, MISSED);
#pragma once

#include "models/actor.h"
#include "world/world_base.h"

namespace velkor {

inline const Floating MISSED{.kind = FloatKind::MISS};

inline void float_text(WorldBase& base, const Actor& actor, const Floating& what) {
    base.signals.floated(actor.position() + Vec3{0, actor.height, 0}, what);
}

// By the flag of a hit.
inline bool is_critical(int64_t flag) {
    enum { CRITICAL = 2, CRUSH = 4 };
    return (flag & (CRITICAL | CRUSH)) != 0;
}

}  // namespace velkor
