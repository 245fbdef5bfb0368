// What lies between two points or corners of a shape.
#pragma once

#include "assets/kit/shape.h"

namespace assets {

// Keeps the strongest four of both.
BoneWeights mix(const BoneWeights& a, const BoneWeights& b, float t);

inline Point mix(const Point& a, const Point& b, float t) {
    return {.at = engine::mix(a.at, b.at, t),
            .tone = engine::mix(a.tone, b.tone, t),
            .weights = mix(a.weights, b.weights, t)};
}

inline Corner mix(const Corner& a, const Corner& b, float t, int point) {
    return {.point = point,
            .light = engine::mix(a.light, b.light, t),
            .uv = engine::mix(a.uv, b.uv, t),
            .uv2 = engine::mix(a.uv2, b.uv2, t)};
}

}  // namespace assets
