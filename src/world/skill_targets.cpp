#include "world/skill_targets.h"

#include "world/combat_rates.h"

#include <algorithm>
#include <map>
#include <set>

namespace velkor {
namespace {

// No List: one in braces would be taken for the whole answer.
Value entry(const Actor& actor) { return List{int64_t(actor.kind), actor.id}; }

using ByDistance = std::multimap<float, const Actor*>;

List beginning_with(const Actor* first) {
    List reached;
    if (first) {
        reached.push_back(entry(*first));
    }
    return reached;
}

List with_nearest(const Actor* first, const ByDistance& candidates, int64_t most) {
    List reached = beginning_with(first);
    for (const auto& [far, actor] : candidates) {
        if (int64_t(reached.size()) >= most) {
            break;
        }
        reached.push_back(entry(*actor));
    }
    return reached;
}

// In degrees, from 0 to 180.
float angle_between(Vec2 a, Vec2 b) {
    return degrees(std::acos(std::clamp(dot(normalized(a), normalized(b)), -1.f, 1.f)));
}

Vec2 way_between(const Actor& from, const Actor& to) {
    Vec3 way = to.position() - from.position();
    return {way.x, way.z};
}

bool wakes_the_dead(std::string_view skill) { return skill == "14,9" || skill == "32,4"; }

}  // namespace

std::vector<const Actor*> SkillTargets::pool() const {
    std::vector<const Actor*> all;
    for (const Actor* crow : _actors.crows.all()) {
        if (crow->kind == Actor::MOB && !crow->dead && crow->in_sight()) {
            all.push_back(crow);
        }
    }
    for (const Actor* pc : _actors.pcs.all()) {
        if (!pc->dead && !pc->unseen && _targeting.foe_pc_f(*pc, false)) {
            all.push_back(pc);
        }
    }
    return all;
}

List SkillTargets::foes_near(Vec3 centre, float range, int64_t most, const Actor* first) const {
    constexpr float ALLOWANCE = 6, WIDEST = 14;
    ByDistance candidates;
    for (const Actor* foe : pool()) {
        float far = flat(foe->position(), centre);
        if (foe != first && far <= range + ALLOWANCE + std::min(foe->body_r, WIDEST)) {
            candidates.emplace(far, foe);
        }
    }
    return with_nearest(first, candidates, most);
}

List SkillTargets::fan_tars(std::string_view skill, int64_t level, const Actor& target, float range,
                            int64_t most) const {
    constexpr float WIDEST = 16, ALLOWANCE = 2, SAME_PLACE = 0.01f;
    const Actor& player = *_actors.player;
    float half_angle = float(CombatRates::fan_angle(skill, level)) / 2;
    float radius = std::min(target.body_r, WIDEST) + CombatRates::body() + range + ALLOWANCE;
    Vec2 axis = way_between(player, target);
    if (length(axis) < SAME_PLACE) {
        axis = {0, 1};
    }
    ByDistance candidates;
    for (const Actor* foe : pool()) {
        Vec2 way = way_between(player, *foe);
        float far = length(way);
        bool in_fan = half_angle <= 0 || far < SAME_PLACE || angle_between(axis, way) <= half_angle;
        if (foe != &target && in_fan && far <= radius + std::min(foe->body_r, WIDEST)) {
            candidates.emplace(far, foe);
        }
    }
    return with_nearest(&target, candidates, most);
}

List SkillTargets::line_tars(const Actor& target, float range, int64_t most) const {
    constexpr float LEAST_WIDTH = 10;
    const Actor& player = *_actors.player;
    Vec2 way = way_between(player, target);
    float far = std::max(1.f, length(way));
    Vec2 axis = way / far;
    List reached = beginning_with(&target);
    for (const Actor* foe : pool()) {
        if (int64_t(reached.size()) >= most) {
            break;
        }
        Vec2 to_foe = way_between(player, *foe);
        float along = dot(to_foe, axis), beside = std::abs(cross(to_foe, axis));
        if (foe != &target && along > 0 && along <= far + range && beside <= std::max(LEAST_WIDTH, range)) {
            reached.push_back(entry(*foe));
        }
    }
    return reached;
}

List SkillTargets::party_zone(float range, int64_t most, std::string_view skill) const {
    constexpr float ALLOWANCE = 2;
    const Actor& player = *_actors.player;
    ByDistance candidates;
    std::set<const Actor*> seen;
    for (const Value& member : list(_base.host.party(), "members")) {
        const Actor* pc = _actors.pcs.find(integer(member, "gaea", integer(member, "id", -1)));
        if (!pc || !seen.insert(pc).second || pc->dead != wakes_the_dead(skill)) {
            continue;
        }
        float far = flat(pc->position(), player.position());
        if (far <= CombatRates::body() + range + ALLOWANCE) {
            candidates.emplace(far, pc);
        }
    }
    return with_nearest(&player, candidates, most);
}

}  // namespace velkor
