// Players of the practice game who play by themselves: they walk about the village, fight in the meadow, and talk.
// Whoever greets them is greeted, and who speaks of a party is invited to one. They like to join, to make friends,
// to trade and to fight duels, buy something from every stall with fair prices, and take those who speak of it into
// their club. Their club fights and stands together with whoever says so.
#pragma once

#include "gateway/world/hero.h"
#include "gateway/world/shelf.h"

#include <memory>
#include <vector>

namespace gateway {

class World;

class Fellow {
public:
    Fellow(const World& world, Area& area, Record character);
    virtual ~Fellow() = default;

    virtual void tick(double seconds);

protected:
    // They do what players do: they send commands.
    void act(const Value& command) const;
    void act_soon(const Value& command);
    // What a client would show its player.
    virtual void hear(const Value& event);
    Hero& hero() const { return _hero; }
    // What to do next, whenever the last thing is done.
    virtual void decide();
    void fight(Creature& foe);
    // For whoever wants something.
    void wait_for_others(double seconds);
    // Until he has left, for those who aren't the world's own.
    Task<> keep_playing();

private:
    void walk(Vec3 to, bool runs) const;
    void stroll();
    void cast(const Creature& monster);
    void rest();

    void listen(const Value& chat);
    void agree(const Value& question);
    void trade(const Value& event);
    std::optional<Cell> single_potion() const;
    void go_shopping();
    void buy(const Value& good);

    const World& _world;
    Record _character;
    Hero& _hero;
    Ref<Creature> _prey;
    int _beaten = 0;    // monsters since the last rest
    double _pause = 0;  // until the next thing to do
    int _swing = 0;
    size_t _next_words = 0;
    Ref<Hero> _seller;  // whose stall he goes to
    double _gives_up = 0;
    bool _wants_something = false;  // of that stall
    Life _life;
};

void add_fellows(World& world, Area& area, std::vector<std::unique_ptr<Fellow>>& to);

}  // namespace gateway
