/*
 * Reads one entry of a key's list, trims it, and falls back to `otherwise` when it comes out empty
 * or marked as left out.
 */
#include "lobby/pages/lobby_text.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"

namespace velkor {

std::string lobby_text(std::string_view key, size_t index, std::string_view otherwise) {
    using namespace engine;
    // What translators leave out is marked so.
    constexpr std::string_view LEFT_OUT = "Skip";
    std::string found = trimmed(as_text(at(at(tables().record("ui/lobby/text.json"), key), index)));
    return found.empty() || found == LEFT_OUT ? std::string(otherwise) : found;
}

}  // namespace velkor
