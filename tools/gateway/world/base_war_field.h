// The field of the schools' war, with its stones and all who fight there.
//
//     field.rise();
//     while (!field.is_won()) { field.let_time_pass(); ... }
//     field.close();                                          // it is decided
//     field.sink();                                           // until the next war
#pragma once

#include "gateway/world/base_stone.h"
#include "gateway/world/world.h"

#include <optional>
#include <set>
#include <vector>

namespace gateway {

class BaseWarField {
public:
    static constexpr int64_t CHANNEL = 1;

    explicit BaseWarField(World& world) : _world(world) {}

    void rise();
    void close() const;
    void sink() const;
    // Once a second while they fight.
    void let_time_pass();

    // Somebody holds all stones.
    bool is_won() const { return winner(_stones.size()).has_value(); }
    // Who holds at least so many.
    std::optional<size_t> winner(size_t least) const;
    Event<Hero&, int64_t> hit;  // a stone, by whom, and how much
    Event<Hero&> taken;

    // Null before the first war.
    Area* area() const { return _area; }
    void fetch(Hero& hero) const;
    std::vector<Hero*> players() const;
    void say(const Value& event) const;
    // What those who come to a war that runs have to know.
    Value state() const;

private:
    void tell_stone(const BaseStone& stone, bool to_all);
    void tell_allies() const;

    World& _world;
    Area* _area = nullptr;
    std::vector<BaseStone*> _stones;
    std::set<const BaseStone*> _changed;
    Life _life;
};

}  // namespace gateway
