// The packs that may come while the player signs in and plays, one after the other: costumes, music.
//
//     queue.pack_ready.connect(life, [this](const std::string& id) { refresh_looks(); });
//     queue.fill();
//     queue.want("outfit_7");                     // someone stands there without his clothes: this one first
//
// Costumes are large: without `prefetch` only those come that someone wants.
#pragma once

#include "engine/base/event.h"
#include "updates/pack_store.h"

#include <deque>
#include <set>
#include <string>
#include <string_view>

namespace velkor {

class PackQueue {
public:
    explicit PackQueue(PackStore& store) : _store(store) {}

    void set_prefetch(bool on);
    // With all of the manifest's that aren't here, in place of those of an older one.
    void fill();
    void want(std::string_view id);
    // For the player to read.
    std::string pack_status(std::string_view id) const;

    // It is in the resource tree now.
    Event<const std::string&> pack_ready;

private:
    void go_on();
    bool may_come(const Value& entry) const;
    Task<> bring(Value entry);
    bool is_known(std::string_view id) const;
    Task<> look_again();

    PackStore& _store;
    bool _prefetch = true;
    std::deque<Value> _waiting;
    std::set<std::string, std::less<>> _wanted;
    std::string _current;  // the id of the one that is coming
    int64_t _have = 0, _size = 0;
    bool _pausing = false, _looking = false;
    Life _life;
};

}  // namespace velkor
