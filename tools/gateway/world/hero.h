// A character in the world: a player's, or one that plays by itself (see fellow.h). It exists from the moment its
// player has landed on a map until he leaves it; what must last is in the character's record.
#pragma once

#include "engine/base/event.h"
#include "gateway/player.h"
#include "gateway/world/creature.h"

#include <functional>
#include <map>
#include <set>
#include <utility>

namespace gateway {

class Hero : public Creature {
public:
    // Without a player it has nobody to talk to.
    Hero(Record& record, Player* played_by);

    Record& character;
    // The character's own number. By `number` others know him while he is in the world.
    int64_t id() const { return integer(character, "id"); }
    std::string_view name() const { return text(character, "name"); }
    // What is kept of the character, and its client isn't told with the rest.
    Record& kept();
    const Ref<Player> player;
    // What its player was told of, by kind and number.
    using Key = std::pair<int, int64_t>;
    std::set<Key> seen;

    // Monsters always; other players only where fights are wanted.
    bool may_hit(const Creature& target) const override;
    // Both have agreed to fight: in a duel, a match, or a war.
    bool is_opponent(const Hero& other) const;
    int64_t level() const { return integer(character, "level", 1); }
    int64_t class_bit() const { return integer(character, "cls", 1); }
    int64_t mp = 0, sp = 0;
    Vitals full() const { return full_vitals(level(), list(character, "stats")); }

    // He wants to hear nothing from him.
    bool ignores(const Hero& other) const;
    // Nor to be asked by him, but some are pushy.
    bool turns_away(const Hero& other) const;

    // To its own player. What nobody reads is `told`: those who play by themselves listen to it.
    void say(const Value& event);
    Event<const Value&> told;
    // To its own player and to all who see it.
    void announce(const Value& event) {
        say(event);
        tell(event);
    }
    // Itself and what belongs to it: its player knows them without looking.
    bool owns(const Thing& thing) const;

    // ---- moving, as the client says that it does
    void move(Vec3 from, Vec3 to, bool runs);
    // Puts it somewhere, also on its player's screen.
    void jump(Vec3 to);
    // By somebody else, on the way to another place.
    void be_taken_to(Vec3 to, Vec3 next);

    // ---- fighting
    void attack(Creature& target, int swing);
    float reach() const;
    Ref<Creature> struck_last;
    void learn(int64_t experience);
    // After points were trained or taken back.
    void follow_stats();
    // By how much events raise what a monster is worth to him.
    struct Rates {
        double exp = 1, item = 1, money = 1;
    } rates;
    Event<const Value&> defeated;  // a kind of monster
    // Its party rolls dice for what a monster leaves: then it doesn't lie on the ground.
    std::function<bool(const Record& item)> shares_find;
    // In a duel they may hit each other, and leave each other a last bit of life.
    Ref<Hero> rival;
    bool duels = false;  // also while it is counted down
    int64_t party = 0;   // its number; 0 is none
    bool leads_party = false;
    // Clubs with which its own is at war.
    std::set<int64_t> enemies;
    // In a match he may hit those of another side; 0 is none.
    int64_t side = 0;
    Event<Hero&> struck;  // by another one
    Event<Hero&> beaten;  // by another one, who ...
    Event<Hero&> won;     // ... has won
    void heal(int64_t more_hp, int64_t more_mp = 0, int64_t more_sp = 0);
    // On the spot, or where the map begins.
    void live_again(Vec3 where);
    void say_vitals();

    Event<const Value&> talked_to;  // a kind of villager
    Event<const Value&> used;       // a kind of item
    Event<const Value&> picked_up;  // the same
    Event<> finished_quest, won_duel;

    // ---- how it is seen
    std::vector<Value> look() const override;
    Strength strength() const override;
    int64_t spared_by(const Creature& foe) const override { return rival.get() == &foe ? 1 : 0; }
    // What newcomers hear beyond that, until it ends: a stall that is open.
    std::map<std::string, Value, std::less<>> signs;
    // Those who see it look again. Clients keep the name and the body of whom they know: those come only anew.
    void refresh();
    void come_anew();
    void set_riding(bool rides);
    // Who comes back after a broken connection doesn't say it again.
    void set_peaceful(bool is);
    // Game masters may be hard to see, or not at all: bits of messages.
    void set_veil(int64_t bits);
    int64_t veil() const { return integer(record(character, "kept"), "veil"); }
    bool rides() const { return _rides; }
    double boosted_until = 0;

    void tick(double seconds) override;
    // Into the record.
    void save();

    // ---- what holds on it for a while (ills.h, surprise.h)
    static constexpr double DAZED_PACE = 0.7;
    double ill_until = 0, stunned_until = 0, dazed_until = 0, strong_until = 0, lucky_until = 0, surprised_until = 0;
    Life burning, surprised;

    // ---- for skills
    std::map<std::string, double> ready;  // when each can be used again
    std::set<size_t> holds;               // places of the effects that hold on it

private:
    double speed() const override;
    double pace() const;
    void tell_way() override;
    void tell_hp() override;
    void tell_blow(const Creature& target, const Blow& blow) override;
    void die(Creature& by) override;
    int64_t appearance() const;

    bool _rides = false;
    double _moved = 0;     // when its player last said where it is
    double _attacked = 0;  // when it last began a blow
    double _rest = 0;      // seconds until it recovers a little
    double _lies = 0;      // seconds since its death
};

}  // namespace gateway
