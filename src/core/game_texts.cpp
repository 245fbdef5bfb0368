#include "core/game_texts.h"

#include "engine/files/tables.h"

namespace velkor {

std::string game_text(std::string_view key, size_t index, std::string_view otherwise) {
    using namespace engine;
    const Value& entry = at(tables().record("data/gametext.json"), key);
    if (!entry.is_array()) {
        return std::string(as_text(entry, otherwise));
    }
    std::string_view found = as_text(at(as_list(entry), index), otherwise);
    return std::string(!found.empty() ? found : !otherwise.empty() ? otherwise : as_text(at(as_list(entry), 0)));
}

}  // namespace velkor
