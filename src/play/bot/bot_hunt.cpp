#include "play/bot/bot_hunt.h"

#include "engine/base/time.h"
#include "play/bot/bot_skills.h"
#include "play/bot/q_boxes.h"
#include "world/actors.h"
#include "world/combat.h"
#include "world/drops.h"
#include "world/fight_events.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr int PAGE = 10;

std::string name_of(const World& world, const Actor& monster) {
    return std::string(text(at(world.tables.crow_tab, monster.cid), "n"));
}

}  // namespace

void BotHunt::begin(Vec3 anchor) {
    _anchor = anchor;
    _engaged = {};
    _ignore.clear();
    loot.begin();
    status.clear();
}

void BotHunt::go_on(World& world) {
    clean_up(world);
    // Of what it wishes for meanwhile only the last would be cast.
    bool stunned = world.host.conditions().stunned();
    if (stunned || world.skills.sk_lock_until > now() || !world.skills.sk_walk().empty() || strengthen()) {
        return;
    }
    Actor* target = world.targeting.target.get();
    if (!target || !goes_on(world, *target)) {
        if (target && target->kind == Actor::MOB) {
            world.targeting.set_target(nullptr);
        }
        target = nullptr;
        _engaged = {};
        if (loot.pick_up(world, _anchor)) {
            status = "เก็บของ";
            return;
        }
    }
    if (!_s.hunt) {
        return;
    }
    if (world.drops.fetching()) {
        return;  // what the player tapped
    }
    if (!target) {
        target = choose(world);
        if (!target) {
            go_home(world);
            return;
        }
        world.targeting.set_target(target);
        _last_attack = 0;
    }
    if (!gets_on(world, *target)) {
        return;
    }
    status = "ตี " + name_of(world, *target);
    constexpr double PATIENCE = 2.5;
    if (_s.skills && use_skill(world, *target)) {
        _last_attack = now();
    } else if (!_s.no_melee && now() - _last_attack > PATIENCE) {
        world.combat.start_attack();
        _last_attack = now();
    }
}

void BotHunt::clean_up(const World& world) {
    constexpr double PAUSE = 60;
    if (now() - _purge_at <= PAUSE) {
        return;
    }
    _purge_at = now();
    std::erase_if(_ignore, [](const auto& ignored) { return ignored.second < now(); });
    std::erase_if(_refused, [](const auto& refused) { return refused.second < now(); });
    loot.clean_up(world);
}

bool BotHunt::strengthen() {
    constexpr double AFTER_REFUSAL = 3;
    for (size_t i = 0; i < _s.buffs.size(); ++i) {
        const BotSettings::Buff& rule = _s.buffs[i];
        if (!rule.on || now() < _buff_at[i]) {
            continue;
        }
        std::optional<BotSkill> skill = bot_skill(_game, rule.slot / PAGE, rule.slot % PAGE);
        if (!skill || !skill->ready) {
            continue;
        }
        bool accepted = cast(_game, skill->key);
        _buff_at[i] = now() + (accepted ? _s.buff_sec : AFTER_REFUSAL);
        status = "บัฟ " + skill->name;
        if (accepted) {
            return true;
        }
    }
    return false;
}

// ---- whom

bool BotHunt::hit_me(const World& world, const Actor& monster) const {
    constexpr double A_MOMENT = 6;
    constexpr float OUTSIDE = 100;
    auto hit = world.fights.hit_me_by.find(monster.id);
    return hit != world.fights.hit_me_by.end() && now() - hit->second < A_MOMENT &&
           flat(monster.position(), _anchor) <= float(_s.radius) + OUTSIDE;
}

// One that strikes back stays the target for as long as it would be chosen again, or the bot would turn to it and away
// from it all the time.
bool BotHunt::goes_on(const World& world, const Actor& target) const {
    constexpr float OUTSIDE = 40;
    return !target.dead && target.kind == Actor::MOB &&
           (flat(target.position(), _anchor) <= float(_s.radius) + OUTSIDE || hit_me(world, target));
}

Actor* BotHunt::choose(const World& world) const {
    constexpr float BEFORE_ALL = 10000;
    Vec3 here = world.actors.player->position();
    Actor* best = nullptr;
    float best_rank = 0;
    for (Actor* monster : world.actors.crows.all()) {
        if (monster->kind != Actor::MOB || monster->dead) {
            continue;
        }
        bool strikes_back = hit_me(world, *monster);
        if (!strikes_back) {
            auto ignored = _ignore.find(monster->id);
            if ((ignored != _ignore.end() && ignored->second > now()) ||
                flat(monster->position(), _anchor) > float(_s.radius) ||
                (!_s.mobs.empty() && !is_among(_s.mobs, name_of(world, *monster)))) {
                continue;
            }
        }
        float rank = flat(monster->position(), here) - (strikes_back ? BEFORE_ALL : 0);
        if (!best || rank < best_rank) {
            best = monster;
            best_rank = rank;
        }
    }
    return best;
}

void BotHunt::go_home(World& world) {
    constexpr float NEAR = 25, OUTSIDE = 100;
    constexpr double PAUSE = 3;
    status = "ไม่มีมอนในรัศมี";
    // Whoever was put far away from his monsters would wait for them all night.
    float least = _s.home ? NEAR : float(_s.radius) + OUTSIDE;
    if (flat(world.actors.player->position(), _anchor) > least && now() > _home_at) {
        world.movement.walk_to(_anchor);
        _home_at = now() + PAUSE;
        status = "เดินกลับจุดเริ่ม";
    }
}

bool BotHunt::gets_on(World& world, Actor& target) {
    constexpr double PATIENCE = 10, IGNORED = 30;
    if (_engaged.monster != &target) {
        _engaged = {&target, target.hp[0], now()};
    }
    if (target.hp[0] < _engaged.hp) {
        _engaged.at = now();
    }
    _engaged.hp = target.hp[0];
    if (now() - _engaged.at <= PATIENCE) {
        return true;
    }
    _ignore[target.id] = now() + IGNORED;
    world.targeting.set_target(nullptr);
    _engaged = {};
    status = "ข้ามมอนที่เข้าไม่ถึง";
    return false;
}

bool BotHunt::killed(const Actor& prey) {
    if (_engaged.monster != &prey) {
        return false;
    }
    _engaged = {};
    return true;
}

// ---- how

void BotHunt::rest_skill(const std::string& key) {
    constexpr double PAUSE = 30;
    _refused[key] = now() + PAUSE;
}

bool BotHunt::is_buff(int slot) const {
    return std::ranges::any_of(_s.buffs,
                               [slot](const BotSettings::Buff& rule) { return rule.on && rule.slot == slot; });
}

bool BotHunt::use_skill(const World& world, const Actor& target) {
    constexpr float BODY = 6;
    float far = flat(world.actors.player->position(), target.position());
    for (int i = 0; i < PAGE; ++i) {
        int place = (_atk_rot + i) % PAGE;
        if ((_s.atk_mask >> place & 1) == 0 || is_buff(_s.atk_tab * PAGE + place)) {
            continue;
        }
        std::optional<BotSkill> skill = bot_skill(_game, _s.atk_tab, place);
        if (!skill || !skill->ready || !skill->enemy || (skill->tar == 0 && far > skill->apply + BODY)) {
            continue;
        }
        if (auto refused = _refused.find(skill->key); refused != _refused.end() && refused->second > now()) {
            continue;
        }
        if (cast(_game, skill->key)) {
            _atk_rot = (place + 1) % PAGE;
            return true;
        }
    }
    return false;
}

}  // namespace velkor
