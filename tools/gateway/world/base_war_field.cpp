#include "gateway/world/base_war_field.h"

#include "engine/base/random.h"
#include "gateway/world/relay.h"

#include <algorithm>

namespace gateway {
namespace {

const Value MAP{222, 0};

// What is no longer true in a moment isn't repeated to those who ask for what they missed.
void say_once(const Hero& hero, const Value& packet) { hero.player->line.say(packet); }

}  // namespace

void BaseWarField::rise() {
    if (!_area) {
        _area = _world.area(CHANNEL, MAP);
        _stones = _area->all<BaseStone>();
        for (BaseStone* stone : _stones) {
            stone->hit.connect(_life, [this, stone](Hero& by, int64_t damage) {
                _changed.insert(stone);
                hit(by, damage);
            });
            stone->taken.connect(_life, [this, stone](Hero& by) {
                taken(by);
                tell_stone(*stone, true);
            });
        }
    }
    for (BaseStone* stone : _stones) {
        stone->rise();
    }
}

void BaseWarField::close() const {
    for (BaseStone* stone : _stones) {
        stone->close();
    }
}

void BaseWarField::sink() const {
    for (BaseStone* stone : _stones) {
        stone->sink();
    }
}

std::optional<size_t> BaseWarField::winner(size_t least) const {
    for (size_t school = 0; school < SCHOOLS; ++school) {
        if (size_t(std::ranges::count(_stones, school, &BaseStone::owner)) >= least) {
            return school;
        }
    }
    return std::nullopt;
}

// ---- who is there

void BaseWarField::fetch(Hero& hero) const {
    constexpr double AROUND = 60;
    auto aside = float(random_real(-AROUND, AROUND));
    _world.send_to(hero, _area->id, _area->ground().at(_area->start.x + aside, _area->start.z));
}

std::vector<Hero*> BaseWarField::players() const {
    std::vector<Hero*> all = _area ? _area->all<Hero>() : std::vector<Hero*>();
    std::erase_if(all, [](const Hero* hero) { return !hero->player || hero->side == 0; });
    return all;
}

void BaseWarField::say(const Value& event) const {
    for (Hero* hero : players()) {
        hero->say(event);
    }
}

// ---- what they hear

Value BaseWarField::state() const {
    ByteRecord packet(50);
    for (const BaseStone* stone : _stones) {
        packet.place(8 + 12 * stone->index, stone->place);
        packet.u16(44 + 2 * stone->index, uint32_t(stone->owner));
    }
    return relayed("NET_MSG_CTF_START_2PLAYERS_FC", packet);
}

void BaseWarField::tell_stone(const BaseStone& stone, bool to_all) {
    ByteRecord packet(48);
    packet.u16(16, uint32_t(as_integer(at(stone.type(), size_t(0)))))
        .u16(18, uint32_t(as_integer(at(stone.type(), 1))));
    for (size_t i = 0; i < SCHOOLS; ++i) {
        packet.u32(20 + 4 * i, stone.left[i]);
    }
    packet.u16(32, uint32_t(stone.owner)).place(36, stone.place);
    Value news = relayed("NET_MSG_CTF_CROW_AUTHED", packet);
    _changed.erase(&stone);
    if (to_all) {
        return _world.say_all(news);
    }
    // Who only hunts there sees the board as well.
    for (Hero* hero : _area->all<Hero>()) {
        if (hero->player) {
            say_once(*hero, news);
        }
    }
}

// Where nobody looks, nothing moves: there the dice decide.
void BaseWarField::let_time_pass() {
    constexpr double HOLDS = 30;
    for (const BaseStone* stone : std::set(_changed)) {
        tell_stone(*stone, false);
    }
    tell_allies();
    if (!_area->is_awake() && random_real() * HOLDS < 1) {
        BaseStone& stone = *_stones[size_t(random_integer(0, int64_t(_stones.size()) - 1))];
        stone.owner = size_t(random_integer(0, SCHOOLS - 1));
        tell_stone(stone, true);
    }
}

void BaseWarField::tell_allies() const {
    std::vector<Hero*> all = _area->all<Hero>();
    for (Hero* hero : players()) {
        std::vector<Vec3> allies;
        for (const Hero* other : all) {
            if (other != hero && school_of(other->character) == school_of(hero->character)) {
                allies.push_back(other->place);
            }
        }
        ByteRecord packet(28 + 12 * allies.size());
        packet.u32(12, int64_t(allies.size()));
        for (size_t i = 0; i < allies.size(); ++i) {
            packet.place(28 + 12 * i, allies[i]);
        }
        say_once(*hero, relayed("NET_MSG_CTF_UPDATE_PLAYERS_VECTOR_FC", packet));
    }
}

}  // namespace gateway
