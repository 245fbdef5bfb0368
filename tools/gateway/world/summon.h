// A creature that fights for a hero who called it: it follows him, and goes for whatever he strikes. Clients hear of it
// in packets of the game's servers.
//
//     hero.area->add<Summon>(hero, Value{9, 2});
#pragma once

#include "gateway/world/hero.h"

namespace gateway {

class Summon : public Creature {
public:
    // A kind of data/crows.json.
    Summon(Hero& whose, const Value& type);

    std::vector<Value> look() const override;
    Strength strength() const override;
    // Its owner learns from what it beats.
    Creature& fights_for() override { return _owner ? static_cast<Creature&>(*_owner) : *this; }
    bool belongs_to(const Hero& hero) const { return _owner.get() == &hero; }
    void tick(double seconds) override;

private:
    double speed() const override;
    void tell_way() override;
    void tell_hp() override;
    void tell_blow(const Creature& target, const Blow& blow) override;
    void die(Creature&) override { vanish(); }

    void follow();
    void fight(Creature& foe);

    const Ref<Hero> _owner;
    const Value _type;
    double _pause = 0;  // until the next step or blow
    int _swing = 0;
};

}  // namespace gateway
