#include "gateway/world/monster.h"

#include "engine/base/random.h"
#include "engine/files/tables.h"
#include "gateway/world/area.h"
#include "gateway/world/drop.h"
#include "gateway/world/hero.h"

#include <cmath>
#include <map>

namespace gateway {
namespace {

constexpr float LEASH = 220;       // how far from home it follows somebody
constexpr int64_t HOT_HEADED = 9;  // from this level on they begin fights
constexpr float SEES_STRANGERS = 45;
constexpr double FALLS_AT = 0.45;  // seconds into an attack

const Value& rules_of(const Value& type) { return at(tables().record("data/crows.json"), key_of(type)); }

// Foxes, lanterns and stumps.
const Value* skill_of(const Value& type) {
    static const std::map<std::string, Value> SKILLS{{"0,6", {12, 0}}, {"0,7", {13, 0}}, {"0,8", {31, 0}}};
    auto known = SKILLS.find(key_of(type));
    return known == SKILLS.end() ? nullptr : &known->second;
}

Vec3 somewhere_near(Vec3 place, float radius) {
    double angle = random_real(0, 2 * PI), distance = random_real(0.3, 1) * radius;
    return place + Vec3{float(std::cos(angle) * distance), 0, float(std::sin(angle) * distance)};
}

}  // namespace

Monster::Monster(const Value& type, Vec3 home)
    : Creature(MONSTER, new_number(), home),
      _type(type),
      _home(home),
      _level(integer(rules_of(type), "lv", 1)),
      _walking(real(rules_of(type), "wv", 10)),
      _running(real(rules_of(type), "rv", 30)),
      _radius(float(real(at(tables().record("data/combat.json"), "br"), key_of(type), 5))) {
    hp = full_hp = integer(tables().record("data/crowhp.json"), key_of(type), 40 * _level);
}

// ---- what others see

std::vector<Value> Monster::look() const {
    Record crow{{"t", "crow"}, {"gid", number}, {"cid", _type}, {"hp", hp}, {"pos", triple(place)}};
    Vec3 ahead = normalized(next_corner() - place);
    crow["gem"] = _is_new > 0;
    crow["dir"] = triple(walks() ? ahead : Vec3{0, 0, 1});
    if (walks()) {
        crow["tar"] = triple(next_corner());
    }
    return {std::move(crow)};
}

void Monster::tell_way() {
    tell({{"t", "cmove"},
          {"gid", number},
          {"pos", triple(place)},
          {"tar", triple(next_corner())},
          {"act", runs() ? 1 : 0}});
}

void Monster::tell_hp() {
    constexpr int DIES = 11;
    tell({{"t", "chp"}, {"gid", number}, {"hp", hp}, {"action", alive() ? 0 : DIES}});
}

void Monster::tell_blow(const Creature& target, const Blow& blow) {
    tell({{"t", "cdmg"}, {"gid", number}, {"tcrow", int(target.kind)}, {"tid", target.number}, {"dmg", blow.damage}});
}

// ---- life and death

void Monster::tick(double seconds) {
    if (!alive()) {
        return be_dead(seconds);
    }
    Creature::tick(seconds);
    _is_new -= seconds;
    _breath -= seconds;
    _patience -= seconds;
    if (!_foe && _level >= HOT_HEADED && _patience > 0) {
        for (Hero* stranger : area->near<Hero>(place, SEES_STRANGERS)) {
            if (stranger->veil() == 0) {
                _foe = stranger;
            }
        }
    }
    bool follows = _foe && _foe->alive() && _foe->area == area && ground_distance(_foe->place, _home) < LEASH;
    if (follows) {
        fight(*_foe, seconds);
    } else if (_foe) {
        _foe = nullptr;
        hp = full_hp;
        tell_hp();
        walk_to(_home, true);
    } else {
        wander(seconds);
    }
}

void Monster::fight(Hero& foe, double) {
    float reach = radius() + foe.radius() + 2;
    if (ground_distance(place, foe.place) <= reach) {
        stop();
        if (_breath <= 0) {
            _breath = random_real(1.7, 2.4);
            hit(foe);
        }
    } else if (_patience <= 0 || !walks()) {
        _patience = 0.5;
        Vec3 beside = foe.place + normalized(place - foe.place) * (reach - 3);
        walk_to(beside, true);
    }
}

// Some know a skill, which hurts more, and use it now and then.
void Monster::hit(Hero& foe) {
    constexpr double NOW_AND_THEN = 0.25, HARDER = 1.5;
    const Value* skill = skill_of(_type);
    if (skill && random_real() < NOW_AND_THEN) {
        List targets;
        targets.push_back({int(foe.kind), foe.number});
        tell({{"t", "cskill"},
              {"gid", number},
              {"skill", *skill},
              {"tars", std::move(targets)},
              {"tpos", triple(foe.place)}});
        return strike(foe, HARDER, FALLS_AT);
    }
    tell({{"t", "cattack"},
          {"gid", number},
          {"tcrow", int(foe.kind)},
          {"tid", foe.number},
          {"ani", random_integer(0, 1)}});
    strike(foe, 1, FALLS_AT);
}

void Monster::wander(double) {
    constexpr float AROUND_HOME = 45;
    if (_patience <= 0) {
        _patience = random_real(5, 14);
        walk_to(somewhere_near(_home, AROUND_HOME), false);
    }
}

void Monster::was_hit_by(Creature& by) {
    if (auto* hero = dynamic_cast<Hero*>(&by); hero && !_foe) {
        _foe = hero;
    }
}

void Monster::die(Creature& by) {
    _foe = nullptr;
    _lies = 0;
    if (auto* hero = dynamic_cast<Hero*>(&by)) {
        hero->learn(int64_t(double(monster_exp(_level)) * hero->rates.exp));
        hero->defeated(_type);
        if (hero->player) {
            leave_something(*hero);
        }
    }
}

void Monster::be_dead(double seconds) {
    _lies += seconds;
    if (_lies < AWAY) {
        return;
    }
    _lies = 0;
    _is_new = 1;
    hp = full_hp;
    place = _home;
}

void Monster::leave_something(const Hero& to) {
    // The thing that this kind is known for; sometimes a potion instead.
    constexpr int64_t KEEPSAKES = 300;
    Value keepsake{KEEPSAKES, at(_type, 1)};
    for (double chance = 0.65 * to.rates.item; random_real() < chance; --chance) {
        Record item = piece(random_real() < 0.8 ? keepsake : Value{1, 18});
        if (!to.shares_find || !to.shares_find(item)) {
            area->add<Drop>(somewhere_near(place, 6), std::move(item));
        }
    }
    if (random_real() < 0.6) {
        auto money = double(random_integer(4 * _level, 10 * _level));
        area->add<Drop>(somewhere_near(place, 6), int64_t(money * to.rates.money));
    }
}

}  // namespace gateway
