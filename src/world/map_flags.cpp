#include "world/map_flags.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"

namespace velkor {

const Record& map_flags(Id map) {
    return record(tables().record("data/mapflags.json"), format("%d_%d", map.main, map.sub));
}

bool is_peace_zone(Id map) { return integer(map_flags(map), "pz") == 1; }

}  // namespace velkor
