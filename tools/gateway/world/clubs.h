// Clubs, as they are kept: who is in one, and what it owns.
//
//     if (Club club = club_of(world, hero)) club.tell({{"t", "clubNotice"}, {"notice", "..."}});
#pragma once

#include "gateway/world/world.h"

namespace gateway {

class Club {
public:
    Club() = default;
    Club(World& world, int64_t id);

    explicit operator bool() const { return _world != nullptr; }
    int64_t id() const { return _id; }
    // {"name", "master", "masterName", "rank", "notice", "members": by their characters' ids, "money", "storage"}
    Record& kept() const;
    Record& members() const;
    bool is_master(const Hero& hero) const;
    // To members who are in the world.
    void tell(const Value& event) const;

private:
    World* _world = nullptr;
    int64_t _id = 0;
};

Club club_of(World& world, const Hero& hero);

}  // namespace gateway
