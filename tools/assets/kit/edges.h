// Edges of a shape by the two points at their ends, in either order.
#pragma once

#include <algorithm>
#include <cstdint>
#include <unordered_map>

namespace assets {

inline uint64_t edge_key(int a, int b) { return uint64_t(uint32_t(std::min(a, b))) << 32 | uint32_t(std::max(a, b)); }

template <class T>
using Edges = std::unordered_map<uint64_t, T>;

}  // namespace assets
