#include "play/guide/goal.h"

#include "engine/base/text.h"
#include "play/guide/route.h"

namespace velkor {
namespace {

Goal goal_at(const Tables& tables, Id kind) {
    Goal goal{.label = Tables::crow_name(kind, "เป้าหมาย"), .places = crow_places(tables, kind)};
    if (goal.places.empty()) {
        goal.why_not = format("ไม่พบตำแหน่ง %s บนแผนที่", goal.label);
    }
    return goal;
}

}  // namespace

std::vector<Vec2> crow_places(Id map, Id kind) {
    std::vector<Vec2> places;
    for (const Value& place : list(at(tables().record("data/crowpos.json"), map.key()), kind.key())) {
        places.push_back({float(as_real(at(place, size_t(0)))), float(as_real(at(place, 1)))});
    }
    return places;
}

std::map<Id, std::vector<Vec2>> crow_places(const Tables& tables, Id kind) {
    std::map<Id, std::vector<Vec2>> all;
    for (const Value& known : tables.maps()) {
        Id map = Id::of_map(known);
        if (std::vector<Vec2> places = crow_places(map, kind); !places.empty()) {
            all[map] = std::move(places);
        }
    }
    return all;
}

Goal monster_goal(const Tables& tables, Id kind) {
    Goal goal = goal_at(tables, kind);
    goal.near = 60;
    return goal;
}

Goal villager_goal(const Tables& tables, Id kind) {
    Goal goal = goal_at(tables, kind);
    goal.near = 28;
    goal.villager = kind;
    return goal;
}

}  // namespace velkor
