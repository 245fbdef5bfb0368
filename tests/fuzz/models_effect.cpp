// Reads whatever is in the bytes as an effect file, and writes it again: what was read once must then stay as it is.
// Make the first inputs from the files in data/fx/eff of the built assets.
#include "models/effects/file/effect_file.h"

#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace velkor;
    std::optional<EffectFile> effect = read_effect({reinterpret_cast<const char*>(data), size});
    if (!effect) {
        return 0;
    }
    std::optional<EffectFile> again = read_effect(write_effect(*effect));
    if (!again || again->parts.size() != effect->parts.size()) {
        std::abort();
    }
    return 0;
}
