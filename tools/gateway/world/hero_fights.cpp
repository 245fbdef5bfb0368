// How a hero strikes, is hurt, recovers and learns.
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/area.h"
#include "gateway/world/hero.h"
#include "gateway/world/ills.h"

#include <algorithm>

namespace gateway {
namespace {

constexpr double LIES_AT_MOST = 20;  // seconds; then it is brought back

// Newcomers win levels without knowing that there is something to spend.
void remind_of_points(Hero& hero) {
    constexpr int64_t WHISPER = 3, FIRST = 3, LAST = 9;
    const List& trained = list(hero.character, "stats");
    bool never = std::ranges::all_of(trained, [](const Value& points) { return as_integer(points) == 0; });
    if (never && hero.level() >= FIRST && hero.level() <= LAST) {
        hero.say({{"t", "chat"}, {"type", WHISPER}, {"name", "ครูฟ้า"}, {"text", "มีแต้มให้อัปแล้วจ้ะ แตะรูปคนมุมขวาบน"}});
    }
}

}  // namespace

Strength Hero::strength() const {
    constexpr size_t ATTACK = 12, DEFENCE = 13;  // of the columns of data/items.json
    double least = 2, most = 4, defence = 0;
    for (const auto& [slot, item] : record(character, "puton")) {
        const Value& row = at(tables().record("data/items.json"), key_of(item));
        least += as_real(at(at(row, ATTACK), size_t(0)));
        most += as_real(at(at(row, ATTACK), 1));
        defence += as_real(at(row, DEFENCE));
    }
    double trained = 2.2 * double(level());
    Strength all{least + trained, most + trained, defence + double(level()), level()};
    train(all, class_bit(), list(character, "stats"));
    double stronger = now() < strong_until ? 1.3 : 1;
    all.least *= stronger;
    all.most *= stronger;
    return all;
}

bool Hero::may_hit(const Creature& target) const {
    const auto* other = dynamic_cast<const Hero*>(&target);
    bool is_wanted = area->player_fights || (other && is_opponent(*other));
    return target.kind == MONSTER || (target.kind == PLAYER && &target != this && is_wanted);
}

bool Hero::is_opponent(const Hero& other) const {
    bool at_war = enemies.contains(integer(record(other.character, "kept"), "club"));
    bool by_side = side != 0 && other.side != 0 && side != other.side;
    return at_war || by_side || rival.get() == &other;
}

float Hero::reach() const {
    const Value& weapon = at(record(character, "puton"), "5");
    return float(real(at(tables().record("data/combat.json"), "wr"), key_of(weapon), 2));
}

void Hero::attack(Creature& target, int swing) {
    constexpr double FASTEST = 0.25, FALLS_AT = 0.35;
    constexpr float SLACK = 15;
    bool near = ground_distance(place, target.place) <= reach() + radius() + target.radius() + SLACK;
    if (!alive() || !target.alive() || !near || !may_hit(target) || now() - _attacked < FASTEST ||
        now() < stunned_until) {
        return;
    }
    _attacked = now();
    struck_last = &target;
    tell({{"t", "attack"}, {"gaea", number}, {"tcrow", int(target.kind)}, {"tid", target.number}, {"ani", swing}});
    strike(target, 1, FALLS_AT);
}

void Hero::tell_blow(const Creature& target, const Blow& blow) {
    const bool hits = blow.damage > 0;
    Value at_whom{{"tcrow", int(target.kind)}, {"tid", target.number}, {"dmg", blow.damage}, {"flag", blow.flag}};
    Record mine = at_whom.as_object(), theirs = mine;
    mine["t"] = hits ? "mydmg" : "myavoid";
    say(mine);
    theirs["t"] = hits ? "dmg" : "avoid";
    theirs["gaea"] = number;
    say(theirs);  // by which clients count what one does
    tell(theirs);
    if (auto* other = area->find<Hero>(target.kind, target.number)) {
        other->struck(*this);
    }
}

void Hero::say_vitals() {
    say({{"t", "mystate"}, {"hp", {hp, full().hp}}, {"mp", {mp, full().mp}}, {"sp", {sp, full().sp}}});
}

void Hero::tell_hp() {
    say_vitals();
    tell({{"t", "hp"}, {"gaea", number}, {"hp", {hp, full().hp}}});
}

void Hero::heal(int64_t more_hp, int64_t more_mp, int64_t more_sp) {
    if (!alive()) {
        return;
    }
    auto filled = [](int64_t& value, int64_t more, int64_t most) {
        int64_t old = value;
        value = std::clamp<int64_t>(value + more, 0, most);
        return value != old;
    };
    bool hp_changed = filled(hp, more_hp, full().hp);
    bool others_changed = int(filled(mp, more_mp, full().mp)) + int(filled(sp, more_sp, full().sp)) > 0;
    if (hp_changed) {
        tell_hp();
    } else if (others_changed) {
        say_vitals();
    }
}

void Hero::learn(int64_t experience) {
    constexpr int64_t HIGHEST = 60;
    int64_t known = as_integer(at(at(character, "exp"), size_t(0))) + experience;
    int64_t reached = level();
    while (reached < HIGHEST && known >= exp_needed(class_bit(), reached)) {
        known -= exp_needed(class_bit(), reached++);
    }
    character["exp"] = {known, exp_needed(class_bit(), reached)};
    if (reached > level()) {
        int64_t steps = reached - level();
        character["level"] = reached;
        character["statPoint"] = integer(character, "statPoint") + 3 * steps;
        character["skillPoint"] = integer(character, "skillPoint") + steps;
        say({{"t", "levelup"}, {"lv", reached}, {"stat", character["statPoint"]}, {"skp", character["skillPoint"]}});
        tell({{"t", "levelupBrd"}, {"gaea", number}});
        full_hp = full().hp;
        heal(full().hp, full().mp, full().sp);
        remind_of_points(*this);
    }
    say({{"t", "exp"}, {"exp", known}});
}

void Hero::follow_stats() {
    full_hp = full().hp;
    heal(0);  // which leaves nobody more than that
    say_vitals();
}

void Hero::die(Creature& by) {
    constexpr int DIES = 11, AT_THE_START = 1, BY_ITSELF = 16;
    _lies = 0;
    cure(*this);
    Value message{{"t", "action"}, {"crow", int(kind)}, {"id", number}, {"action", DIES}};
    announce(message);
    say({{"t", "dead"}});
    say({{"t", "resState"}, {"state", AT_THE_START + BY_ITSELF}, {"time", LIES_AT_MOST}});
    if (auto* other = dynamic_cast<Hero*>(&by)) {
        beaten(*other);
        other->won(*this);
    }
}

void Hero::live_again(Vec3 where) {
    bool was_dead = !alive();
    if (was_dead) {
        hp = std::max<int64_t>(1, full().hp / 2);
        place = area->ground().nearest(where);
        _moved = now();
    }
    // Whoever lives and asks has missed the answer.
    say({{"t", "resurrect"}, {"hp", hp}, {"map", area->id}, {"pos", triple(place)}});
    if (!was_dead) {
        return;
    }
    tell({{"t", "action"}, {"crow", int(kind)}, {"id", number}, {"action", 0}});
    tell({{"t", "jump"}, {"gaea", number}, {"pos", triple(place)}});
    tell_hp();
}

void Hero::tick(double seconds) {
    if (!alive()) {
        _lies += seconds;
        if (_lies > LIES_AT_MOST) {
            live_again(area->start);
        }
        return;
    }
    Creature::tick(seconds);
    _rest -= seconds;
    if (_rest <= 0) {
        _rest = 3;
        heal(1 + full().hp / 80, 1 + full().mp / 40, 1 + full().sp / 30);
    }
}

}  // namespace gateway
