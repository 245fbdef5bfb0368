// Friends, sorted into groups that have names. The server keeps them; 0 is the group of those who are in none.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"

#include <functional>
#include <map>
#include <string>

namespace velkor {

class FriendGroups {
public:
    explicit FriendGroups(GameHost& game);
    FriendGroups(const FriendGroups&) = delete;
    FriendGroups& operator=(const FriendGroups&) = delete;

    // Above the list of friends: which group it shows.
    void add_bar(Column& to);
    bool shows(const Value& record) const;
    // To which group the friend goes.
    void ask_where(const Value& record);

private:
    static constexpr int64_t ALL = -1, NONE = 0;

    void take_group(const Value& m);
    void take_end(const Value& m);
    void take_move(const Value& m);
    void show(int64_t group);
    void ask_name(std::string title, const std::string& name, std::function<void(const std::string&)> tell);
    void ask_for_new(std::string title);
    void ask_to_remove(int64_t group);
    int count(int64_t group) const;

    GameHost& _game;
    std::map<int64_t, std::string> _groups;
    int64_t _shown = ALL;
    Life _life;
};

}  // namespace velkor
