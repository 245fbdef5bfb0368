// Effect space: the scene's coordinates with x mirrored. A placement stands for a matrix whose rows are its axes and
// whose last row is its origin; to apply `a` first and then `b` is `b * a`.
#pragma once

#include "engine/base/math.h"
#include "engine/base/random.h"

namespace velkor {

using namespace engine;

// From the scene to effect space, and back.
constexpr Vec3 g2w(Vec3 v) { return {-v.x, v.y, v.z}; }
constexpr Vec3 w2g(Vec3 v) { return {-v.x, v.y, v.z}; }

// From -1 up to 1.
inline float rr() { return float(random_real(-1, 1)); }
inline float random_part() { return float(random_real()); }

// ---- turns
Placement m_rx(float angle);
Placement m_ry(float angle);
Placement m_rz(float angle);
Placement m_raxis(Vec3 axis, float angle);
inline Placement m_s(Vec3 size) { return Placement::sized(size); }
inline Placement m_s(float size) { return Placement::sized({size, size, size}); }

// `b` with its axes turned by `a` in its own frame; it stays where it is.
Placement yr(const Placement& a, const Placement& b);
// Takes the y axis along `d`. Upright for a direction without length.
Placement oo(Vec3 d);
// Takes the x axis along `d`, and stays as upright as it can.
Placement y0(Vec3 d);

}  // namespace velkor
