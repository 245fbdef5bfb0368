// For JSON texts that nest deeper than messages and tables do, such as trees that were written as chains:
//
//     std::optional<Value> effect = parse_json(bytes, 1024);
//
// Whoever walks such a value by calls within calls needs the stack for it.
#pragma once

#include "engine/base/value.h"

#include <optional>
#include <string_view>

namespace engine {

// None when more than `most_depth` lists and records stand within each other, or the text is broken.
std::optional<Value> parse_json(std::string_view json, size_t most_depth);

}  // namespace engine
