// A party on its way through a dungeon. The monsters of each stage have to be beaten before the next one begins, and
// who plays by himself comes along.
#pragma once

#include "engine/base/flow.h"
#include "gateway/world/world.h"

#include <map>
#include <memory>
#include <set>
#include <string_view>
#include <vector>

namespace gateway {

struct Stage {
    std::string_view monster;
    int count;
};
struct Dungeon {
    int64_t map;
    std::vector<Stage> stages;
};

// How often a hero was in each of them, by its map.
Record& dungeons_today(Hero& hero);

class DungeonVisit {
public:
    enum Answer : uint8_t { NONE, COMES, REFUSED };

    DungeonVisit(World& world, const Dungeon& which, int64_t on_channel, const std::vector<Hero*>& party);
    DungeonVisit(const DungeonVisit&) = delete;
    DungeonVisit& operator=(const DungeonVisit&) = delete;
    ~DungeonVisit();

    const Dungeon& dungeon;
    const int64_t channel, id;
    std::map<int64_t, Answer> members;  // by character
    bool has(const Hero& hero) const;
    void say(const Value& event) const;

    // From the way in to the way home.
    Task<> play();
    bool has_begun() const { return _stage > 0; }
    bool is_inside(const Hero& hero) const;
    void tell_state() const;
    void forget(Hero& hero);
    void send_home(Hero& hero);

private:
    class Companion;

    Area& area() const;
    void take_in();
    Task<> play_stage(const Stage& stage);
    std::vector<Hero*> players() const;
    bool goes_on();

    World& _world;
    std::set<int64_t> _players;  // who is inside, or on his way there
    std::vector<std::unique_ptr<Companion>> _companions;
    double _ends = 0;
    double _seen = -1e9;  // when somebody was last inside
    size_t _stage = 0;
};

}  // namespace gateway
