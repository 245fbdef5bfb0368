// The own club: what it is called, who leads it and who is in it, as the server tells it.
//
//     auto& club = game.part<Club>();
//     if (club.joined() && club.leads()) ...
//     text(club.club, "notice");
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <deque>
#include <map>

namespace velkor {

class Club {
public:
    explicit Club(GameHost& game);

    // Both 0 and 4294967295 stand for no club.
    static uint32_t real_id(int64_t id);

    // "id", "name", "master" (a character) and "masterName", "rank" from 0 up, "notice", "nick", "markVer" and whatever
    // else the server says about it.
    Record club;
    // Their records by their characters: "db", "name", "lv", "online", "map", "ch", "grade", "nick".
    std::map<int64_t, Value> members;

    uint32_t id() const { return real_id(integer(club, "id")); }
    bool joined() const { return id() != 0; }
    // The own character's number, as clubs know it.
    int64_t me() const;
    bool leads() const { return joined() && integer(club, "master", -2) == me(); }

    void kick(int64_t member);

    // Each word of the server about which club it is, 0 for none.
    void belong_to(uint32_t id);

    Event<> changed;
    // The own club is another one than before, or none: what belonged to the last one is forgotten.
    Event<> ended;

private:
    void take_club(const Value& m);
    void take_members(const Value& m);
    void take_notice(const Value& m);
    void take_end(const Value& m);
    void take_kicked(const Value& m);
    void ask_to_join(const Value& m);
    void take_reply(const Value& m);
    void add_invitation();

    GameHost& _game;
    uint32_t _last = 0;           // the club to which belongs what is kept of one
    bool _joins = false;          // he has agreed to an invitation
    bool _leaves = false;         // by himself
    std::deque<int64_t> _kicked;  // the server names none of them in its answers
    Life _life;
};

}  // namespace velkor
