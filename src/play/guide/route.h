// The way from map to map, through gates that one walks into: with the fewest gates, and of equal ways the first by the
// order of data/gates.json.
//
//     std::vector<RouteStep> route = find_route(tables, here, {Id{222, 0}});
//     if (!route.empty()) go_through(*route.front().gate, route.front().destination);
#pragma once

#include "core/tables.h"

#include <set>
#include <vector>

namespace velkor {

struct RouteStep {
    const Value* gate;    // of the map before
    int64_t destination;  // in the gate's list
    Id map;               // where it leads
};

// From one map to any of the others. Empty when there is no way, or when one is there already.
std::vector<RouteStep> find_route(const Tables& tables, Id from, const std::set<Id>& to);

}  // namespace velkor
