#include "windows/villagers/villager.h"

#include "windows/villagers/villager_service.h"

#include <algorithm>

namespace velkor {

std::string Villager::name(std::string_view otherwise) const {
    if (actor && actor->label && !actor->label->text().empty()) {
        return actor->label->text();
    }
    std::string_view known = actor ? text(actor->info, "name") : std::string_view();
    return std::string(known.empty() ? otherwise : known);
}

const VillagerService* VillagerService::find(int64_t number) {
    auto found = std::ranges::find(all(), number, &VillagerService::number);
    return found == all().end() ? nullptr : *found;
}

}  // namespace velkor
