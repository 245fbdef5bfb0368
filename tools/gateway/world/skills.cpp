// Skills: what they cost, how soon they can be used again, and what they do.
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/world/world.h"

#include <algorithm>

namespace gateway {
namespace {

// What the client is told when a skill can't be used.
enum Refusal { DONE = 0, NOT_LEARNED = 1, COOLING_DOWN = 2, NO_MP = 7, NO_SP = 8, FAILED = 16 };

constexpr double FALLS_AT = 0.55;  // seconds until a skill does something

struct Skill {
    Value id;
    std::string key;
    int64_t level = -1;  // -1 when the hero hasn't learned it
    const Value& rules;
    // ---- of its level
    double pause = 1, range = 0;
    int64_t most_targets = 1, mp = 0, sp = 0;

    Skill(const Hero& hero, const Value& command)
        : id{integer(command, "mid"), integer(command, "sid")},
          key(key_of(id)),
          rules(at(tables().record("data/skills.json"), key)) {
        for (const Value& known : list(hero.character, "skills")) {
            if (key_of(known) == key) {
                level = as_integer(at(known, 2));
            }
        }
        const List& rows = list(rules, "lv");
        if (level >= 0 && !rows.empty()) {
            const Value& row = rows[size_t(std::min(level, int64_t(rows.size()) - 1))];
            pause = as_real(at(row, size_t(0)), pause);
            range = as_real(at(row, 1));
            most_targets = std::max<int64_t>(1, as_integer(at(row, 2)));
            mp = as_integer(at(row, 3));
            sp = as_integer(at(row, 4));
        }
    }
    bool is_attack() const { return integer(rules, "side") == 1; }
    bool brings_back() const { return key == "14,9" || key == "32,4"; }
    // How long its effect holds on a player; 0 when it does its work at once.
    double holds() const {
        const List& lives = list(at(tables().record("data/skillfx.json"), key), "life");
        return lives.empty() ? 0 : as_real(lives[size_t(std::clamp<int64_t>(level, 0, int64_t(lives.size()) - 1))]);
    }
};

Refusal refusal(const Hero& hero, const Skill& skill) {
    auto ready = hero.ready.find(skill.key);
    if (skill.level < 0 || integer(skill.rules, "r") != 0) {
        return NOT_LEARNED;
    }
    if (ready != hero.ready.end() && ready->second > now()) {
        return COOLING_DOWN;
    }
    return hero.sp < skill.sp ? NO_SP : hero.mp < skill.mp ? NO_MP : DONE;
}

// Those whom the client named and the skill can reach.
std::vector<Creature*> targets(const Hero& hero, const Skill& skill, const Value& command) {
    constexpr float SLACK = 45;
    float reach = float(real(skill.rules, "range") + skill.range) + SLACK;
    std::vector<Creature*> found;
    for (const Value& named : list(command, "tars")) {
        auto* target = hero.area->find<Creature>(as_integer(at(named, size_t(0))), as_integer(at(named, 1)));
        bool fits = target && (skill.is_attack() ? hero.may_hit(*target) : target->kind == Thing::PLAYER);
        if (fits && target->alive() != skill.brings_back() &&
            ground_distance(target->place, hero.place) <= reach + target->radius() &&
            int64_t(found.size()) < skill.most_targets) {
            found.push_back(target);
        }
    }
    return found;
}

void tell_change(Hero& by, const Creature& target, int64_t hp, int flag) {
    Value message{
        {"t", "skillfact"}, {"hp", hp},    {"crow", int(target.kind)}, {"id", target.number}, {"acrow", int(by.kind)},
        {"aid", by.number}, {"flag", flag}};
    by.announce(message);
}

void hit(Hero& hero, const Skill& skill, Creature& target) {
    double alone = skill.most_targets == 1 ? 1.7 : 1.2;
    Blow blow = roll(hero.strength(), target.strength(), alone + 0.2 * double(skill.level));
    tell_change(hero, target, -blow.damage, blow.flag);
    hero.say({{"t", "dmg"},
              {"gaea", hero.number},
              {"tcrow", int(target.kind)},
              {"tid", target.number},
              {"dmg", blow.damage},
              {"flag", blow.flag}});  // by which clients count what one does
    hero.struck_last = &target;
    target.lose(blow.damage, hero);
}

Task<> hold(Ref<Hero> target, Value id, int64_t level, double length) {
    size_t slot = 0;
    while (target->holds.contains(slot)) {
        ++slot;
    }
    target->holds.insert(slot);
    Value held{{"t", "skillhold"}, {"crow", 0}, {"id", target->number}, {"skill", id}, {"lv", level}, {"slot", slot}};
    target->announce(held);
    co_await seconds(length);
    target->holds.erase(slot);
    List ended(slot + 1, Value(false));
    ended[slot] = true;
    Value reset{{"t", "skillholdRs"}, {"crow", 0}, {"id", target->number}, {"reset", std::move(ended)}};
    target->announce(reset);
}

void help(Hero& hero, const Skill& skill, Hero& target) {
    if (skill.brings_back()) {
        target.live_again(target.place);
    } else if (double length = skill.holds(); length > 0) {
        target.life.start(hold(&target, skill.id, skill.level, length));
    } else {
        int64_t healed = 30 + 6 * hero.level() + 15 * skill.level;
        tell_change(hero, target, healed, 0);
        target.heal(healed);
    }
}

// Runs on the hero's own life.
Task<> take_effect(Hero& hero, Skill skill, std::vector<Ref<Creature>> on) {
    co_await seconds(FALLS_AT);
    for (const Ref<Creature>& target : on) {
        if (!target || target->area != hero.area) {
            continue;
        }
        if (skill.is_attack()) {
            // Meanwhile a duel may have ended.
            if (target->alive() && hero.may_hit(*target)) {
                hit(hero, skill, *target);
            }
        } else if (auto* friendly = dynamic_cast<Hero*>(target.get())) {
            help(hero, skill, *friendly);
        }
    }
}

void use(Hero& hero, const Value& command) {
    Skill skill(hero, command);
    Record answer{{"t", "skillfb"}, {"skill", skill.id}, {"lv", std::max<int64_t>(0, skill.level)}};
    if (!hero.alive() || now() < hero.stunned_until) {
        return;
    }
    if (Refusal why = refusal(hero, skill); why != DONE) {
        answer["fb"] = int(why);
        return hero.say(answer);
    }
    std::vector<Creature*> reached = targets(hero, skill, command);
    if (reached.empty() && skill.is_attack()) {
        return;  // as the client expects it of a target that is too far away
    }
    if (reached.empty()) {
        answer["fb"] = int(FAILED);  // nobody needs it, such as a call to the dead while all live
        return hero.say(answer);
    }
    hero.ready[skill.key] = now() + 0.9 * skill.pause;
    hero.mp -= skill.mp;
    hero.sp -= skill.sp;
    hero.say({{"t", "skillconsume"}, {"hp", hero.hp}, {"mp", hero.mp}, {"sp", hero.sp}});
    answer["fb"] = int(DONE);
    answer["tcrow"] = int(reached.front()->kind);
    answer["tid"] = reached.front()->number;
    hero.say(answer);
    hero.tell({{"t", "skillbrd"},
               {"crow", int(hero.kind)},
               {"id", hero.number},
               {"skill", skill.id},
               {"tars", at(command, "tars")},
               {"pos", at(command, "pos")}});
    hero.life.start(take_effect(hero, skill, {reached.begin(), reached.end()}));
}

struct Skills {
    explicit Skills(World& world) { world.on("skill", use); }
};
const WorldPart<Skills> MADE;

}  // namespace
}  // namespace gateway
