// A monster: it wanders around its home, goes for whom it is angry with, dies, leaves something behind, and comes back.
#pragma once

#include "gateway/world/creature.h"

#include <string>

namespace gateway {

class Hero;

class Monster : public Creature {
public:
    // A kind of data/crows.json: [0, 1]. Guests don't come back when they are beaten.
    Monster(const Value& type, Vec3 home, bool is_guest = false);

    std::vector<Value> look() const override;
    bool is_there() const override { return _lies < CORPSE; }
    Strength strength() const override { return monster_strength(_level); }
    float radius() const override { return _radius; }
    void tick(double seconds) override;
    const Value& type() const { return _type; }

private:
    static constexpr double CORPSE = 4, AWAY = 20;  // seconds

    double speed() const override;
    void tell_way() override;
    void tell_hp() override;
    void tell_blow(const Creature& target, const Blow& blow) override;
    void was_hit_by(Creature& by) override;
    void die(Creature& by) override;

    void be_dead(double seconds);
    void fight(Hero& foe, double seconds);
    void hit(Hero& foe);
    Task<> use_skill(Ref<Hero> foe, Value skill);
    void recover(double seconds);
    void hurry();
    void calm_down();
    void wander(double seconds);
    void leave_something(const Hero& to);

    const Value _type;
    const Vec3 _home;
    const bool _is_guest;
    int64_t _level;
    double _walking, _running;
    float _radius;

    Ref<Hero> _foe;
    double _patience = 0;  // until the next step of whatever it does
    double _breath = 0;    // until the next blow
    double _lies = 0;      // seconds since its death
    double _is_new = 0;    // seconds for which those who see it see it appear
    double _healed = 0;    // the part of a point of life that is still to come
    double _hurries_until = 0;
    bool _may_hurry = true;
};

}  // namespace gateway
