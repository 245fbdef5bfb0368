// Who he is, how he moves, and how he is seen. His fights are in hero_fights.cpp.
#include "gateway/world/hero.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "gateway/characters.h"
#include "gateway/world/area.h"
#include "gateway/world/pet.h"

#include <algorithm>

namespace gateway {

Hero::Hero(Record& record, Player* played_by)
    : Creature(PLAYER, gaea_of(record), place_in(at(record, "pos"))), character(record), player(played_by) {
    auto kept = [&](std::string_view name, int64_t most) {
        return std::clamp<int64_t>(as_integer(at(at(record, name), size_t(0))), 1, most);
    };
    full_hp = full().hp;
    bool is_dead = as_integer(at(at(record, "hp"), size_t(0)), 1) == 0;
    hp = is_dead ? 0 : kept("hp", full().hp);
    mp = kept("mp", full().mp);
    sp = kept("sp", full().sp);
    _moved = now();
}

Record& Hero::kept() { return record_in(character, "kept"); }

void Hero::say(const Value& event) {
    if (player) {
        player->say(event);
    } else {
        told(event);
    }
}

bool Hero::ignores(const Hero& other) const {
    return std::ranges::any_of(list(record(character, "kept"), "blocked"),
                               [&other](const Value& one) { return as_text(one) == other.name(); });
}

bool Hero::turns_away(const Hero& other) const {
    double pushy = other.player ? other.player->line.trouble.pushy : 0;
    return ignores(other) && random_real() >= pushy;
}

bool Hero::owns(const Thing& thing) const {
    auto* pet = dynamic_cast<const Pet*>(&thing);
    return &thing == this || (pet && pet->owner == this);
}

// Whoever loses the line while he is dead still is when he comes back, and only his record tells him so.
void Hero::save() {
    character["pos"] = triple(place);
    character["hp"] = {hp, full().hp};
    character["mp"] = {mp, full().mp};
    character["sp"] = {sp, full().sp};
}

// ---- moving

// The client walks first and tells us then. We believe it as long as it is possible.
void Hero::move(Vec3 from, Vec3 to, bool runs) {
    constexpr float SLACK = 45, BESIDE_THE_GROUND = 4;
    if (!alive() || now() < stunned_until) {
        return;
    }
    float possible = SLACK + float(1.5 * walking_speed(class_bit(), true) * pace() * (now() - _moved));
    Vec3 ground = area->ground().nearest(from);
    if (ground_distance(place, from) > possible || ground_distance(ground, from) > BESIDE_THE_GROUND) {
        return jump(place);
    }
    _moved = now();
    place = ground;
    if (ground_distance(from, to) < 0.01f || !walk_to(to, runs)) {
        stop();
    }
}

void Hero::jump(Vec3 to) {
    stop();
    place = to;
    _moved = now();
    Value message{{"t", "jump"}, {"gaea", number}, {"pos", triple(place)}};
    announce(message);
}

void Hero::be_taken_to(Vec3 to, Vec3 next) {
    constexpr float TRIFLE = 0.5f;
    bool moves = ground_distance(place, to) > TRIFLE;
    place = to;
    _moved = now();
    if (moves) {
        tell({{"t", "goto"}, {"gaea", number}, {"pos", triple(to)}, {"tar", triple(next)}, {"act", 1}});
    }
}

double Hero::speed() const {
    return walking_speed(class_bit(), runs()) * pace() * (now() < dazed_until ? DAZED_PACE : 1);
}

// What is worn can make faster, and a vehicle does while it is ridden. As clients reckon.
double Hero::pace() const {
    constexpr size_t FASTER = 16;  // of the columns of data/items.json
    constexpr std::string_view VEHICLE = "13";
    constexpr double BOOSTED = 1.5;
    double rate = 1;
    for (const auto& [slot, item] : record(character, "puton")) {
        const Value& faster = at(at(tables().record("data/items.json"), key_of(item)), FASTER);
        if (_rides || slot != VEHICLE) {
            rate += as_real(at(faster, 1)) + as_real(at(faster, size_t(0))) / walking_speed(class_bit(), true);
        }
    }
    return rate * (_rides && now() < boosted_until ? BOOSTED : 1);
}

void Hero::tell_way() {
    tell({{"t", "goto"},
          {"gaea", number},
          {"pos", triple(place)},
          {"tar", triple(next_corner())},
          {"act", runs() ? 1 : 0}});
}

// ---- how it is seen

int64_t Hero::appearance() const {
    constexpr int RUNS = 1, AT_PEACE = 4;
    bool is_peaceful = truth(record(character, "kept"), "peace");
    return (walks() && runs() ? RUNS : 0) + (is_peaceful ? AT_PEACE : 0) + veil();
}

std::vector<Value> Hero::look() const {
    Record pc{{"t", "pc"}, {"gaea", number}};
    for (std::string_view key :
         {"id", "cls", "name", "hair", "face", "hairColor", "level", "school", "title", "bright"}) {
        pc[key] = at(character, key);
    }
    pc["club"] = integer(record(character, "kept"), "club");
    for (const auto& [key, value] : record(record(character, "kept"), "plate")) {
        pc[key] = value;
    }
    pc["pos"] = triple(place);
    pc["act"] = appearance();
    pc["hp"] = {hp, full().hp};
    if (walks()) {
        pc["tar"] = triple(next_corner());
    }
    Record clothes{{"t", "pcputon"}, {"id", pc["id"]}, {"puton", character["puton"]}, {"grade", character["grade"]}};
    std::vector<Value> messages{std::move(pc), std::move(clothes)};
    if (_rides) {
        messages.push_back({{"t", "vehicleBrd"}, {"gaea", number}, {"on", true}});
    }
    for (const auto& [what, sign] : signs) {
        messages.push_back(sign);
    }
    return messages;
}

void Hero::refresh() { tell(look().front()); }

void Hero::come_anew() {
    tell({{"t", "out"}, {"ids", List{{int(kind), number}}}});
    for (const Value& message : look()) {
        tell(message);
    }
}

void Hero::set_riding(bool rides) {
    _rides = rides;
    tell({{"t", "vehicleBrd"}, {"gaea", number}, {"on", rides}});
}

void Hero::set_veil(int64_t bits) {
    kept()["veil"] = bits;
    tell({{"t", "movestate"}, {"gaea", number}, {"act", appearance()}});
}

void Hero::set_peaceful(bool is) {
    kept()["peace"] = is;
    tell({{"t", "movestate"}, {"gaea", number}, {"act", appearance()}});
}

}  // namespace gateway
