#include "play/guide/route.h"

#include "world/gates.h"

#include <algorithm>
#include <map>

namespace velkor {
namespace {

struct Visit {
    Id from;
    RouteStep by;
};

std::vector<RouteStep> way_back(const std::map<Id, Visit>& visits, Id start, Id end) {
    std::vector<RouteStep> route;
    for (Id map = end; map != start; map = visits.at(map).from) {
        route.push_back(visits.at(map).by);
    }
    std::ranges::reverse(route);
    return route;
}

}  // namespace

// Maps that this app can't show, or out of which no gate leads, are no way.
std::vector<RouteStep> find_route(const Tables& tables, Id from, const std::set<Id>& to) {
    const Record& gates = tables.gates_tab();
    std::map<Id, Visit> visits{{from, {}}};
    std::vector<Id> queue{from};
    for (size_t next = 0; next < queue.size() && !to.contains(from); ++next) {
        Id here = queue[next];
        for (const Value& gate : list(gates, here.key())) {
            const List& destinations = list(gate, "dests");
            for (size_t i = 0; i < destinations.size() && Gates::usable(gate); ++i) {
                Id map = Id::of_map(destinations[i]);
                if (visits.contains(map) || tables.map_for(map).is_null() || !gates.contains(map.key())) {
                    continue;
                }
                visits[map] = {here, {&gate, int64_t(i), map}};
                if (to.contains(map)) {
                    return way_back(visits, from, map);
                }
                queue.push_back(map);
            }
        }
    }
    return {};
}

}  // namespace velkor
