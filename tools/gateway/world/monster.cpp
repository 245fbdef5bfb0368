/*
 * Lives a monster's life on the map: it wanders about its home, chases and hits a hero, gives up,
 * dies and comes back. tick() drives all of it, counting down the timers and choosing between
 * fighting, giving up and wandering by whether there is a foe and where he stands. A blow from a
 * hero, or from level 9 on the mere sight of one, sets that foe. The tell methods report what
 * happens to clients, while hp grows back silently.
 */
#include "gateway/world/monster.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/world/area.h"
#include "gateway/world/drop.h"
#include "gateway/world/hero.h"
#include "gateway/world/ills.h"
#include "gateway/world/surprise.h"

#include <cmath>
#include <map>

namespace gateway {
namespace {

constexpr float LEASH = 220;       // how far from home it follows somebody
constexpr int64_t HOT_HEADED = 9;  // from this level on they begin fights
constexpr float SEES_STRANGERS = 45;
constexpr double FALLS_AT = 0.45;  // seconds into an attack

// Foxes, lanterns and stumps.
const Value* skill_of(const Value& type) {
    static const std::map<std::string, Value> SKILLS{{"0,6", {12, 0}}, {"0,7", {13, 0}}, {"0,8", {31, 0}}};
    auto known = SKILLS.find(key_of(type));
    return known == SKILLS.end() ? nullptr : &known->second;
}

Vec3 somewhere_near(Vec3 place, float radius) {
    // At least 0.3 of the radius away, so never on the spot itself: a radius of 45 gives 13.5 to
    // 45. The height is left as it was.
    double angle = random_real(0, 2 * PI), distance = random_real(0.3, 1) * radius;
    return place + Vec3{float(std::cos(angle) * distance), 0, float(std::sin(angle) * distance)};
}

}  // namespace

Monster::Monster(const Value& type, Vec3 home, bool is_guest)
    : Creature(MONSTER, new_number(), home),
      _type(type),
      _home(home),
      _is_guest(is_guest),
      _level(integer(creature_kind(type), "lv", 1)),
      _walking(real(creature_kind(type), "wv", 10)),
      _running(real(creature_kind(type), "rv", 30)),
      _radius(float(real(at(tables().record("data/combat.json"), "br"), key_of(type), 5))) {
    // A kind without an entry gets 40 for each level, so 200 at level 5.
    hp = full_hp = integer(tables().record("data/crowhp.json"), key_of(type), 40 * _level);
}

// ---- what others see

std::vector<Value> Monster::look() const {
    Record crow{{"t", "crow"}, {"gid", number}, {"cid", _type}, {"hp", hp}, {"pos", triple(place)}};
    Vec3 ahead = normalized(next_corner() - place);
    // True for about a second after it has come back, until tick() has used up the 1 that
    // be_dead() sets.
    crow["gem"] = _is_new > 0;
    // Who stands has no way ahead to take a direction from, so a fixed one is sent.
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
    Record message{{"gid", number}, {"tcrow", int(target.kind)}, {"tid", target.number}};
    if (blow.damage > 0) {
        message["t"] = "cdmg";
        message["dmg"] = blow.damage;
    } else {
        message["t"] = "cavoid";
        message["gaea"] = number;
        // Among the blows that do no damage, three in ten are shown as blocked.
        message["block"] = random_real() < 0.3;
    }
    tell(message);
}

// ---- life and death

void Monster::tick(double seconds) {
    // The dead do nothing but wait; no timer below runs for them.
    if (!alive()) {
        return be_dead(seconds);
    }
    Creature::tick(seconds);
    _is_new -= seconds;
    recover(seconds);
    _breath -= seconds;
    _patience -= seconds;
    if (!_foe && _level >= HOT_HEADED && _patience > 0) {
        // There is no break, so of several strangers the last in the list becomes the foe. Veiled
        // ones aren't noticed.
        for (Hero* stranger : area->near<Hero>(place, SEES_STRANGERS)) {
            if (stranger->veil() == 0) {
                _foe = stranger;
            }
        }
    }
    // What counts is how far the foe is from the monster's home, not from the monster: at 220 or
    // more it lets go even of somebody right beside it.
    bool follows = _foe && _foe->alive() && _foe->area == area && ground_distance(_foe->place, _home) < LEASH;
    if (follows) {
        fight(*_foe, seconds);
    } else if (_foe) {
        // Giving up undoes the fight: full life at once, a new chance to hurry, and a run home.
        _foe = nullptr;
        calm_down();
        _may_hurry = true;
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
        // While it walks, the way is renewed every half second; if it stands, at once.
        _patience = 0.5;
        // It aims 3 nearer than it can reach, on the side it comes from. With radii of 5 and 3 it
        // reaches 10 and walks up to 7, so a small step of the foe doesn't put him out of reach.
        Vec3 beside = foe.place + normalized(place - foe.place) * (reach - 3);
        walk_to(beside, true);
    }
}

// Some know a skill, which hurts more, and use it now and then.
void Monster::hit(Hero& foe) {
    constexpr double NOW_AND_THEN = 0.25;
    const Value* skill = skill_of(_type);
    if (skill && random_real() < NOW_AND_THEN) {
        return life.start(use_skill(&foe, *skill));
    }
    tell({{"t", "cattack"},
          {"gid", number},
          {"tcrow", int(foe.kind)},
          {"tid", foe.number},
          {"ani", random_integer(0, 1)}});
    strike(foe, 1, FALLS_AT);
}

// Foe and skill are taken by value because the task goes on after hit() has returned.
Task<> Monster::use_skill(Ref<Hero> foe, Value skill) {
    constexpr double HARDER = 1.5, LEAVES_MORE = 0.4;
    List targets;
    targets.push_back({int(foe->kind), foe->number});
    tell({{"t", "cskill"},
          {"gid", number},
          {"skill", skill},
          {"tars", std::move(targets)},
          {"tpos", triple(foe->place)}});
    strike(*foe, HARDER, FALLS_AT);
    // Just after the blow has fallen at 0.45. The foe may have died, left or vanished by then, so
    // he is checked again. A quarter of the attacks are skills and 0.4 of those leave something:
    // about one in ten.
    co_await seconds(FALLS_AT + 0.05);
    if (foe && foe->alive() && foe->area == area && random_real() < LEAVES_MORE) {
        leave_ill(*foe, *this, _type);
    }
}

// As fast as clients reckon.
void Monster::recover(double seconds) {
    const Record& rates = tables().record("data/crowregen.json");
    // Ticks are short, so fractions are saved up and only whole points go to hp. With 200 full, a
    // rate of 0.01 and ticks of 0.1 seconds, each adds 0.2, which makes a point about every fifth
    // tick. At full life the rest is dropped.
    _healed = hp < full_hp
                  ? _healed + double(full_hp) * seconds * real(record(rates, "x"), key_of(_type), real(rates, "d"))
                  : 0;
    auto whole = int64_t(_healed);
    _healed -= double(whole);
    hp = std::min(full_hp, hp + whole);
    if (now() >= _hurries_until) {
        // Reached on most ticks, but calm_down() says something only if there was a hurry to end.
        calm_down();
    }
}

// ---- who is nearly beaten gets faster, once in a fight

double Monster::speed() const {
    constexpr double FASTER = 1.12;
    return (runs() ? _running : _walking) * (now() < _hurries_until ? FASTER : 1);
}

void Monster::hurry() {
    constexpr double LENGTH = 20;
    // Stays false until it gives up or dies, which is what limits it to once in a fight.
    _may_hurry = false;
    _hurries_until = now() + LENGTH;
    tell({{"t", "skillhold"}, {"crow", int(kind)}, {"id", number}, {"skill", {45, 0}}, {"lv", 0}, {"slot", 0}});
}

void Monster::calm_down() {
    // Setting the time to 0 as it is read makes further calls silent, so callers needn't know
    // whether it was hurrying.
    if (std::exchange(_hurries_until, 0) != 0) {
        tell({{"t", "skillholdRs"}, {"crow", int(kind)}, {"id", number}, {"reset", List{true}}});
    }
}

void Monster::wander(double) {
    constexpr float AROUND_HOME = 45;
    if (_patience <= 0) {
        _patience = random_real(5, 14);
        // Around its home and not around where it stands, so it doesn't drift away over time.
        walk_to(somewhere_near(_home, AROUND_HOME), false);
    }
}

void Monster::was_hit_by(Creature& by) {
    // The first hero stays the foe; blows from others don't turn it round.
    if (auto* hero = dynamic_cast<Hero*>(&by); hero && !_foe) {
        _foe = hero;
    }
    constexpr int64_t NEARLY_BEATEN = 3;  // a part of its life
    // Whole numbers: with 200 full the third is 66, so it hurries from 65 down.
    if (_may_hurry && _level >= HOT_HEADED && hp < full_hp / NEARLY_BEATEN) {
        hurry();
    }
}

void Monster::die(Creature& by) {
    _foe = nullptr;
    _lies = 0;
    calm_down();
    _may_hurry = true;
    if (auto* hero = dynamic_cast<Hero*>(&by)) {
        hero->learn(int64_t(double(monster_exp(_level)) * hero->rates.exp));
        hero->defeated(_type);
        // Fellows get the experience too, but only players have things left for them.
        if (hero->player) {
            leave_something(*hero);
        }
    }
}

void Monster::be_dead(double seconds) {
    _lies += seconds;
    // Only guests are marked gone, once is_there() turns false.
    gone = gone || (_is_guest && !is_there());
    if (_lies < AWAY) {
        return;
    }
    _lies = 0;
    _is_new = 1;
    hp = full_hp;
    // It comes back at home, wherever it fell.
    place = _home;
}

void Monster::leave_something(const Hero& to) {
    // The thing that this kind is known for; sometimes a potion instead.
    constexpr int64_t KEEPSAKES = 300;
    Value keepsake{KEEPSAKES, at(_type, 1)};
    const bool lucky = now() < to.lucky_until;
    // Each round takes 1 off the chance, so rates above 1 give several things: 2.5 means two for
    // certain and a third half of the time.
    for (double chance = (lucky ? 1 : 0.65) * to.rates.item; random_real() < chance; --chance) {
        Record item = piece(random_real() < 0.8 ? keepsake : Value{1, 18});
        // If shares_find takes the item, nothing falls to the ground.
        if (!to.shares_find || !to.shares_find(item)) {
            area->add<Drop>(somewhere_near(place, 6), std::move(item));
        }
    }
    if (lucky || random_real() < 0.6) {
        // Level 5 leaves 20 to 50 before the rate. A lucky hero gets money each time, others six
        // times in ten.
        auto money = double(random_integer(4 * _level, 10 * _level));
        area->add<Drop>(somewhere_near(place, 6), int64_t(money * to.rates.money));
    }
    // Neither luck nor rates change this one, and shares_find isn't asked.
    if (random_real() < 0.08) {
        area->add<Drop>(somewhere_near(place, 6), piece(some_surprise()));
    }
}

}  // namespace gateway
