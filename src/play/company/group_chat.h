// Rooms in which several players talk, wherever they are. Each belongs to whoever opened it and has the number of that
// character.
//
//     game.part<GroupChat>().invite(character, name);        // opens the own room, if there is none
//     game.part<GroupChat>().open();                         // shows the rooms
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"

#include <deque>
#include <string>
#include <utility>
#include <vector>

namespace velkor {

class Dialog;

class GroupChat {
public:
    explicit GroupChat(GameHost& game);
    GroupChat(const GroupChat&) = delete;
    GroupChat& operator=(const GroupChat&) = delete;

    void invite(int64_t character, const std::string& name);
    // Without a room, the one that was shown last.
    void open(int64_t room = 0);

private:
    struct Line {
        int64_t from;  // a character; 0 for news of the room
        std::string text;
    };
    struct Room {
        int64_t key;
        std::string owner;
        std::vector<std::pair<int64_t, std::string>> members;  // in the order in which they came
        std::deque<Line> lines;
        std::string written = {};  // and not yet sent
        int unread = 0;

        bool has(int64_t character) const;
        void add(int64_t character, std::string name);
    };

    // ---- what the server says
    void ask_player(const Value& m);
    void take_answer(const Value& m);
    void take_end(const Value& m);
    void take_error(const Value& m);
    void take_members(const Value& m);
    void take_change(const Value& m);
    void take_line(const Value& m);

    // ---- rooms
    Room* find(int64_t key);
    Room& room(int64_t key);
    void add_line(Room& room, Line line);
    void leave(int64_t key);
    void forget(int64_t key);
    int64_t me() const;
    std::string name_of(const Room& room, int64_t character) const;
    bool shows(int64_t key) const;

    // ---- the dialogs
    // Nobody pressed for it, so the finger may mean something else. Who writes to another room goes on with that.
    void open_by_itself(int64_t key);
    // For news that come whenever others like: not over what the player is doing, and no longer after a while.
    void open_at_leisure(int64_t key);
    Task<> wait_for_leisure(int64_t key);
    void changed();
    void send();
    void build_head(Column& head);
    void build_lines(Column& body);
    void build_field(Column& foot);
    void show_people();
    void build_people(Column& body);
    void add_members(Column& to, const Room& room);
    void add_friends(Column& to, const Room* room);

    GameHost& _game;
    std::vector<Room> _rooms;  // in the order in which they became known
    int64_t _shown = 0;
    Ref<Dialog> _dialog, _people;
    Life _waiting;
    Life _life;
};

}  // namespace velkor
