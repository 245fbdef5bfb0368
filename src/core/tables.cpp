#include "core/tables.h"

#include "items/item_db.h"

#include <algorithm>

namespace velkor {

bool Tables::load_tables() {
    tables().forget();
    item_db().load_all();
    return !maps().empty();
}

const Value& Tables::map_for(Id map) const {
    auto found = std::ranges::find(maps(), map, Id::of_map);
    static const Value NONE;
    return found == maps().end() ? NONE : *found;
}

std::string Tables::map_name(Id map) const {
    std::string_view name = text(map_for(map), "name");
    return name.empty() ? std::to_string(map.main) + "-" + std::to_string(map.sub) : std::string(name);
}

std::string Tables::crow_name(Id kind, std::string_view otherwise) {
    return std::string(text(at(table("crows"), kind.key()), "n", otherwise));
}

const Record& Tables::table(std::string_view name) { return tables().record("data/" + std::string(name) + ".json"); }

}  // namespace velkor
