// What a code pack says of itself under its signature: which release it is, and for which apps. The manifest says the
// same, and where the two differ someone offers an old pack as a new one.
//
//     pack.add(CODE_FACTS, write_json(code_facts(entry)));
#pragma once

#include "engine/base/value.h"

#include <string_view>

namespace velkor {

// Its path in the pack.
constexpr std::string_view CODE_FACTS = "code.json";

// Of an entry of the manifest, or of the file in the pack.
engine::Record code_facts(const engine::Value& entry);

}  // namespace velkor
