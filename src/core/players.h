// What the player can do with another one: the menus on them, and the list of friends.
//
//     world.signals.pc_tapped.connect(life, [&](Actor& actor) { players.pc_menu(actor); });
//     bool online = truth(record(players.friends, "สายฝน"), "online");
//
// Others add to the menu what they can do, each at its place:
//
//     players.deeds.push_back([this](const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
//         menu.push_back({PlayerDeed::TRADE, "ขอเทรด", [this, id = player.gaea] { ask_for_trade(id); }});
//     });
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/net/dispatcher.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

class Actor;
class Notices;
class OwnCharacter;
class Party;
class Prompts;
struct Asker;
struct CurrentWorld;

// Somebody in the world on whom a menu opens.
struct OtherPlayer {
    Ref<Actor> actor;
    int64_t gaea;
    int64_t character;  // 0 as long as it isn't known
    std::string name;
};

struct PlayerDeed {
    // From top to bottom.
    enum Place { INVITE, WHISPER, BEFRIEND, MAKE_LEADER, TRADE, CLUB, RIDE, EQUIPMENT, GROUP_CHAT, CLUB_WAR, DUEL };
    Place place;
    std::string title;
    std::function<void()> act;
};

class Players {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        const CurrentWorld& now;
        const OwnCharacter& own_character;
        Party& party;
        Notices& notices;
        Prompts& prompts;
    };
    explicit Players(const Neighbours& neighbours);
    Players(const Players&) = delete;
    Players& operator=(const Players&) = delete;

    // By name, as the server sends them: "db" is the friend's character, "flag" -1 one who is blocked.
    Record friends;
    // Also under a new name.
    bool has_blocked(const Asker& asker) const;
    // Null when he isn't nearby.
    const Actor* in_sight(std::string_view name) const;
    // Empty when one has never heard of him.
    std::string name_of(int64_t character) const;

    // Called each time when the menu opens; they add what can be done at the moment.
    std::vector<std::function<void(const OtherPlayer& player, std::vector<PlayerDeed>& menu)>> deeds;

    // For somebody who stands in the world, and for a record of the own party.
    void pc_menu(Actor& actor);
    void party_member_menu(const Value& member);

    // Into the own party. Without its character nothing is sent, and the player is told.
    void invite(int64_t character, const std::string& name) const;
    void add_friend(const std::string& name) const;

    // The server tells anew who they are.
    void forget();

    Event<> changed;  // the friends
    // Somebody is called otherwise now: the old name and the new one. Nobody says so, but those who are told with their
    // character are known by it.
    Event<const std::string&, const std::string&> renamed;
    Event<const std::string&> addressed;  // the player wants to write to him

private:
    void meet(int64_t character, std::string_view name);
    void take_friends(const Value& m);
    void take_state(const Value& m);
    void ask_player(const Value& m);
    void take_added(const Value& m);
    void take_removed(const Value& m);
    void take_blocked(const Value& m);

    void add_own_deeds(const OtherPlayer& player, std::vector<PlayerDeed>& menu);
    void make_leader(int64_t gaea);

    Neighbours _at;
    std::map<int64_t, std::string> _names;  // of all characters of whom one has heard
    Life _life;
};

}  // namespace velkor
