// Creatures that fight for a player who called them. Only the game's servers speak of them, in packets of their own.
//
//     for (Actor* spirit : actors.summons.all()) ...
//     summons.hits_me.connect(life, [this](int64_t damage) { ... });
#pragma once

#include "service/packet.h"
#include "world/actors.h"

#include <set>

namespace velkor {

class Summons {
public:
    Summons(WorldBase& base, Actors& actors, Looks& looks, const WorldMap& map);

    // The own character loses so much life; no other message tells it.
    Event<int64_t> hits_me;

private:
    struct Kind;
    static const Kind KINDS[];

    void take(const Value& m);
    void out(const Value& m);

    // ---- coming and moving
    void appear(const Packet& p);
    Actor& make(int64_t id, Id creature);
    void go(const Packet& p);
    void change_hp(const Packet& p);

    // ---- fighting
    void strike(const Packet& p);
    void hurt(const Packet& p);
    void miss(const Packet& p);

    // ---- why none comes
    void not_hired(const Packet& p);
    void refused(const Packet& p);

    bool is_mine(const Actor& summon) const;
    Actor* summon_at(const Packet& p, size_t at) const { return _actors.summons.find(u32_at(p.bytes, at)); }
    // Whom a kind and a number mean; null for those who aren't here.
    Actor* target_at(const Packet& p, size_t at) const;
    // In the scene.
    std::optional<Vec3> point_at(const Packet& p, size_t at) const;

    // Who was here, or on a map before. What is told of them again is old, and some have left meanwhile.
    std::set<int64_t>& seen() const;

    WorldBase& _base;
    Actors& _actors;
    Looks& _looks;
    const WorldMap& _map;
};

}  // namespace velkor
