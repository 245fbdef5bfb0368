#include "core/game_parts.h"

#include <algorithm>

namespace velkor {

GameParts::~GameParts() {
    while (!_parts.empty()) {
        _parts.pop_back();
    }
}

void GameParts::make_listed(GameHost& game) {
    for (const ListedPart* part : ListedPart::all()) {
        part->make(*this, game);
    }
}

void* GameParts::find(const void* key) const {
    auto found = std::ranges::find(_parts, key, &Part::key);
    return found == _parts.end() ? nullptr : found->object;
}

void GameParts::keep(const void* key, void* object, std::unique_ptr<Keeper> keeper) {
    _parts.push_back({key, object, std::move(keeper)});
}

}  // namespace velkor
