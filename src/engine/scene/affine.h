// A placement as the processor likes it: each axis in one register. For those places that multiply thousands of them in
// a frame; everyone else uses Placement.
#pragma once

#include "engine/base/math.h"

#include <cstddef>
#include <cstring>

namespace engine {

struct Affine {
    using Lanes = float __attribute__((vector_size(16)));

    Lanes x, y, z, origin;  // the fourth lanes hold nothing of use

    Affine() = default;
    explicit Affine(const Placement& p)
        : x{p.x.x, p.x.y, p.x.z},
          y{p.y.x, p.y.y, p.y.z},
          z{p.z.x, p.z.y, p.z.z},
          origin{p.origin.x, p.origin.y, p.origin.z} {}

    Affine operator*(const Placement& p) const {
        Affine out;
        out.x = turned(p.x);
        out.y = turned(p.y);
        out.z = turned(p.z);
        out.origin = turned(p.origin) + origin;
        return out;
    }

    void store(Placement& to) const {
        static_assert(sizeof(Placement) == 12 * sizeof(float));
        // Each axis writes one number too many, which the next one replaces.
        auto* at = reinterpret_cast<std::byte*>(&to);
        std::memcpy(at, &x, 16);
        std::memcpy(at + 12, &y, 16);
        std::memcpy(at + 24, &z, 16);
        std::memcpy(at + 36, &origin, 12);
    }

private:
    Lanes turned(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
};

}  // namespace engine
