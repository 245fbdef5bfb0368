// Who walks and fights: monsters and players.
#pragma once

#include "engine/base/flow.h"
#include "gateway/rules.h"
#include "gateway/world/thing.h"

#include <vector>

namespace gateway {

class Creature : public Thing {
public:
    using Thing::Thing;

    bool alive() const { return hp > 0; }
    int64_t hp = 1, full_hp = 1;
    virtual Strength strength() const = 0;
    // How far its body reaches.
    virtual float radius() const { return 5; }

    // ---- walking
    // False when there is no way.
    bool walk_to(Vec3 goal, bool runs);
    void stop();
    bool walks() const { return !_way.empty(); }
    // The end of the straight part on which it walks.
    Vec3 next_corner() const { return walks() ? _way.front() : place; }
    bool runs() const { return _runs; }

    // ---- fighting
    virtual bool may_hit(const Creature&) const { return true; }
    // Lands a little later, when the arm is down.
    void strike(Creature& target, double power, double delay);
    void lose(int64_t damage, Creature& by);
    // Who answers for what it does: the owner of one that was called.
    virtual Creature& fights_for() { return *this; }
    // So much life remains whatever the foe does.
    virtual int64_t spared_by(const Creature&) const { return 0; }

    void tick(double seconds) override;

protected:
    virtual double speed() const = 0;
    // To those who see it: a new straight part began, or it stands.
    virtual void tell_way() = 0;
    virtual void tell_hp() = 0;
    virtual void tell_blow(const Creature& target, const Blow& blow) = 0;
    virtual void was_hit_by(Creature&) {}
    virtual void die(Creature& by) = 0;

private:
    Task<> land(Ref<Creature> target, double power, double delay);

    std::vector<Vec3> _way;
    bool _runs = false;

public:
    Life life;
};

}  // namespace gateway
