// Who is in a party with whom. What parties do together is built on it: they roll dice (dice.cpp), and look for members
// (party_finder.cpp).
//
//     if (Group* group = parties.of(hero)) group->tell({{"t", "x45"}, ...});
#pragma once

#include "gateway/world/hero.h"

#include <functional>
#include <set>
#include <vector>

namespace gateway {

class World;

struct Group {
    struct Member {
        Ref<Hero> hero;  // none while he is between two maps, or gone
        Record card;     // how the others know him
        bool missed_something = false;
        std::vector<Value> missed_dice = {};
        double away = 0;  // seconds
    };
    int64_t id = 0, master = 0;
    Value rules;  // how it shares items, and how money
    std::vector<Member> members;

    bool rolls_dice() const {
        constexpr int64_t DICE = 5;
        return as_integer(at(rules, size_t(0))) == DICE;
    }
    void tell(const Value& event);
    Value look() const;
    // Its members know whose they are.
    void mark() const;
    std::vector<Member>::iterator find(int64_t gaea);
    bool has(int64_t gaea) { return find(gaea) != members.end(); }
};

class Parties {
public:
    explicit Parties(World& world);

    // Null for who is in none. It is good until somebody joins or leaves one.
    Group* of(const Hero& hero);
    Group* find(int64_t id);

private:
    void invite(Hero& hero, const Value& command);
    void answer(Hero& hero, const Value& command);
    void leave(Hero& hero, const Value& command);
    void hand_over(Hero& hero, const Value& command);
    void set_rules(Hero& hero, const Value& command);
    // On another map, or back in the game.
    void land(Hero& hero);
    Task<> tell_hp();
    Task<> drop_the_lost();
    // Near him, or anywhere on his channel; null for himself.
    Hero* other_of(const Hero& hero, const std::function<bool(const Hero&)>& is_meant) const;
    void part(Group& group, int64_t gaea);

    const World& _world;
    std::vector<Group> _groups;
    std::set<int64_t> _dropped;  // who will have to be told that he is in none any more
    Life _life;
};

}  // namespace gateway
