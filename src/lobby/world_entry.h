// The way from the own character's record into the world, from one map to another, and out again.
//
//     own_character.arrived.connect(life, [this] { world_entry.enter_world(); });
//     world_entry.leave_world();                              // also ends an entry that is still on its way
//
// What isn't on the device yet is downloaded first. Until the player stands in the world, messages for it wait.
#pragma once

#include "core/current_world.h"
#include "engine/net/dispatcher.h"
#include "lobby/map_download.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Node;
}

namespace velkor {

class LazyPacks;
class Notices;
class OwnCharacter;
class Screens;
class Settings;
class Tables;

class WorldEntry {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        CurrentWorld& now;
        const Tables& tables;
        const Settings& settings;
        Notices& notices;
        Screens& screens;
        OwnCharacter& own_character;
        LazyPacks& packs;
    };
    explicit WorldEntry(const Neighbours& neighbours);
    WorldEntry(const WorldEntry&) = delete;
    WorldEntry& operator=(const WorldEntry&) = delete;

    // Worlds hang below `parent`.
    void build(Node& parent) { _parent = &parent; }

    // For the map and the place in the own character's record.
    void enter_world();
    void leave_world();
    // While something is downloaded; a map alone is there in a moment.
    void ask_to_leave(std::function<void()> leave) { _download.ask_to_leave(std::move(leave)); }

private:
    // ---- the way in
    void enter_map();
    Task<> enter();
    Task<> lie_dead();
    World& make_world(const Value& map);
    void arrive(double milliseconds);
    void show_step(double part, std::string_view step);

    // ---- messages
    bool take(const Value& m);
    void live_again(const Value& m);
    void go_through_gate(const Value& m);
    bool is_elsewhere(const Value& map) const;
    void go_to_map(const Value& map, const Value& place);
    // Without one the character stays where it is.
    void set_place(const Value& place);

    Node* _parent = nullptr;
    Neighbours _at;
    MapDownload _download;
    std::string _map_name;
    bool _has_map = false;  // or is on the way there
    std::vector<Value> _pending_ev;
    Life _entry;  // what ends when the world is left
    Life _life;
};

}  // namespace velkor
