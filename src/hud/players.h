// What the player can do with another one: the menus on them, and the list of friends.
//
//     world.signals.pc_tapped.connect(life, [&](Actor& actor) { players.pc_menu(actor); });
//     bool online = truth(record(players.friends, "สายฝน"), "online");
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

#include <string>

namespace velkor {

using namespace engine;

class Actor;
class Chat;
class Notices;
class OwnCharacter;
class Party;
class Prompts;
struct CurrentWorld;

class Players {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        const CurrentWorld& now;
        const OwnCharacter& own_character;
        const Party& party;
        Chat& chat;
        Notices& notices;
        Prompts& prompts;
    };
    explicit Players(const Neighbours& neighbours);
    Players(const Players&) = delete;
    Players& operator=(const Players&) = delete;

    // By name, as the server sends them: "db" is the friend's character, "flag" -1 one who is blocked.
    Record friends;

    // For somebody who stands in the world, and for a record of the own party.
    void pc_menu(const Actor& actor);
    void party_member_menu(const Value& member);

    // Another character has come, with friends of its own.
    void forget();

    Event<> changed;  // the friends

private:
    void take_friends(const Value& m);
    void take_state(const Value& m);
    void ask_player(const Value& m);
    void take_added(const Value& m);
    void take_removed(const Value& m);
    void take_blocked(const Value& m);

    void invite(int64_t character, const std::string& name);
    void add_friend(const std::string& name);
    void challenge(int64_t gaea, const std::string& name);
    void make_leader(int64_t gaea);
    void leave_party(int64_t gaea);

    Neighbours _at;
    Life _life;
};

}  // namespace velkor
