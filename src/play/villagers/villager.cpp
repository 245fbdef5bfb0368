#include "play/villagers/villager.h"

#include "play/villagers/villager_service.h"

#include <algorithm>

namespace velkor {

std::string Villager::name(std::string_view otherwise) const {
    return std::string(actor ? actor->known_as(otherwise) : otherwise);
}

const VillagerService* VillagerService::find(int64_t number) {
    auto found = std::ranges::find(all(), number, &VillagerService::number);
    return found == all().end() ? nullptr : *found;
}

}  // namespace velkor
