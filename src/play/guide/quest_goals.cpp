#include "play/guide/quest_goals.h"

#include "core/game_host.h"
#include "core/quests.h"
#include "engine/base/text.h"

namespace velkor {
namespace {

Goal none(std::string why_not) { return {.label = "", .why_not = std::move(why_not)}; }

// The middle of a square of the map.
Goal zone_goal(const Tables& tables, const Value& step) {
    constexpr float SIDE = 50;
    const List& reach = list(step, "reach");
    Id map = Id::from(reach);
    const Value& known = tables.map_for(map);
    if (known.is_null()) {
        return none(format("จุดหมาย %s ยังไม่มีในแอป", map.key()));
    }
    const Value& land = at(known, "minimap");
    if (!at(land, "x").is_array()) {
        return none("ไม่มีพิกัดของจุดหมายนี้");
    }
    int64_t column = as_integer(at(reach, 2)), row = as_integer(at(reach, 3));
    auto middle = [&](std::string_view axis, int64_t cell) {
        return float(as_real(at(list(land, axis), size_t(0)))) + (float(cell) + 0.5f) * SIDE;
    };
    std::string_view words = text(step, "ozone");
    return {.label = words.empty() ? format("จุดหมาย (%d, %d)", column, row) : std::string(words),
            .places = {{map, {{middle("x", column), middle("z", row)}}}},
            .near = 40};
}

// To whoever drops what the step asks for; an empty list is no way.
Goal finds_goal(const Tables& tables, const List& monsters, const Value& step) {
    Goal goal{.label = "", .near = 60};
    for (const Value& monster : monsters) {
        for (auto& [map, places] : crow_places(tables, Id::from_key(as_text(monster)))) {
            std::vector<Vec2>& all = goal.places[map];
            all.insert(all.end(), places.begin(), places.end());
        }
    }
    if (goal.places.empty()) {
        return none("มอนสเตอร์ที่ดรอปไอเทมเควสนี้ไม่อยู่บนแผนที่");
    }
    std::string_view wanted = text(step, "oqi", "มอนสเตอร์");
    goal.label = Tables::crow_name(Id::from_key(as_text(monsters.front())), wanted);
    return goal;
}

}  // namespace

Goal quest_goal(GameHost& game, int64_t quest) {
    const QuestProgress* known = game.quests.progress(quest);
    QuestProgress progress = known ? *known : QuestProgress();
    const List& steps = list(quest_def(quest), "s");
    if (progress.step < 0 || size_t(progress.step) >= steps.size()) {
        return none("เควสนี้ทำครบแล้ว — กดสำเร็จเพื่อรับรางวัล");
    }
    const Value& step = steps[size_t(progress.step)];
    Id villager = named_in(step, "npc"), monster = named_in(step, "mob");
    if (villager && !progress.talk) {
        return villager_goal(game.tables, villager);
    }
    int64_t kills = integer(step, "mobn");
    if (monster && kills != 0 && progress.mob_n < kills) {
        return monster_goal(game.tables, monster);
    }
    if (Id::from(at(step, "reach")) && !progress.zone) {
        return zone_goal(game.tables, step);
    }
    if (monster) {
        return monster_goal(game.tables, monster);
    }
    const Value& sources = at(tables().record("data/qgen.json"), std::to_string(quest));
    const List& monsters = list(sources, std::to_string(progress.step));
    if (!list(step, "qi").empty() && !progress.qitem && !monsters.empty()) {
        return finds_goal(game.tables, monsters, step);
    }
    return none("ขั้นนี้ไม่มีจุดให้เดินไป (เก็บของ / ใช้ไอเทม / เลเวล)");
}

}  // namespace velkor
