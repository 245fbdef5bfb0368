// Messages that come in families, and the answers that somebody waits for.
//
//     replies.x44.on(life, "vehPart", this, &VehicleParts::take_answer);   // {"t": "x44", "k": "vehPart", "fb": 1}
//     replies.packets.on(life, "NET_MSG_CTF_START", this, &BaseWar::begin);
//
// Each family has a dispatcher of its own, so whoever needs one of its kinds asks for that and touches no list. A kind
// that nobody wants is dropped. To ask the server something and wait for what it says see ask.h.
#pragma once

#include "engine/net/dispatcher.h"

#include <string>

namespace velkor {

using namespace engine;

class Replies {
public:
    explicit Replies(Dispatcher& messages);
    Replies(const Replies&) = delete;
    Replies& operator=(const Replies&) = delete;
    ~Replies();

    // By their "k".
    Dispatcher x42{"k"};  // cards and the market
    Dispatcher x43{"k"};  // clubs, group chat, groups of friends, the search for players
    Dispatcher x44{"k"};  // cards for items, pets and vehicles
    Dispatcher x45{"k"};  // the party and its loot
    // Packets of the game that were passed on whole, by their "name". Who decodes them hands them out here.
    Dispatcher packets{"name"};

    // Raised for every message of a type, after everybody else has had it: "postTakeFb", or "x44/petStyle" for one of a
    // family, and "sys/NET_MSG_CTF_START" for a packet.
    Event<const Value&>& heard(const std::string& type);

    // Those of the running game.
    static Replies& main() { return *_main; }

private:
    void hand_on(const std::string& family, Dispatcher& to);

    Dispatcher& _messages;
    Life _life;
    static inline Replies* _main = nullptr;
};

// A command of the family "x43", whose answers are `replies.x43`: send_x43("gcQuit", {{"key", room}}).
void send_x43(std::string_view op, const Record& fields = {});

}  // namespace velkor
