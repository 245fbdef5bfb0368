#include "gateway/world/base_stone.h"

#include "gateway/world/hero.h"

#include <algorithm>

namespace gateway {

std::optional<size_t> BaseStone::index_of(const Value& type) {
    constexpr int64_t COUNT = 3;
    int64_t number = as_integer(at(type, 1)) - FIRST;
    bool is_one = as_integer(at(type, size_t(0))) == MAIN && number >= 0 && number < COUNT;
    return is_one ? std::optional(size_t(number)) : std::nullopt;
}

std::vector<Value> BaseStone::look() const {
    List state;
    for (int64_t rest : left) {
        state.push_back(rest);
    }
    state.push_back(int64_t(owner));
    return {{{"t", "crow"},
             {"gid", number},
             {"cid", type()},
             {"hp", least()},
             {"pos", triple(place)},
             {"dir", {0, 0, -1}},
             {"ctf", std::move(state)}}};
}

int64_t BaseStone::least() const { return *std::ranges::min_element(left); }

void BaseStone::was_hit_by(Creature& by) {
    int64_t damage = full_hp - std::exchange(hp, full_hp);
    auto* hero = dynamic_cast<Hero*>(&by);
    if (!hero || !_open || hero->side == 0 || school_of(hero->character) == owner) {
        return;
    }
    size_t school = school_of(hero->character);
    left[school] = std::max<int64_t>(0, left[school] - damage);
    bool falls = left[school] == 0;
    if (falls) {
        left.fill(WHOLE);
        owner = school;
    }
    tell({{"t", "chp"}, {"gid", number}, {"hp", least()}, {"action", 0}});
    hit(*hero, damage);
    if (falls) {
        taken(*hero);
    }
}

}  // namespace gateway
