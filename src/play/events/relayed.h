// What the game's servers say beyond the gateway's own messages: packets about competitions, dungeons, attendance and
// achievements, and the few commands that go back the same way.
//
//     class BaseWar {
//         explicit BaseWar(GameHost& game) : _relayed(game.part<Relayed>()) {
//             _relayed.on(_life, "NET_MSG_CTF_READY_AC", this, &BaseWar::open);
//         }
//         void join() { _relayed.send(1418, u32_bytes(1)); }
//     };
//
// The server sends the latest again when asked. Such a packet sets the state as it was then, and whatever says
// something looks at `Packet::live` or `Packet::news` first, so that nothing is told twice and no clock begins anew.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "service/packet.h"

#include <deque>
#include <map>
#include <set>
#include <string>
#include <utility>

namespace velkor {

class Relayed {
public:
    explicit Relayed(GameHost& game);
    Relayed(const Relayed&) = delete;
    Relayed& operator=(const Relayed&) = delete;

    // Of each name there is one who takes it.
    template <class T>
    void on(Life& life, const std::string& name, T* who, void (T::*take)(const Packet&)) {
        on(life, name, [who, take](const Packet& p) { (who->*take)(p); });
    }
    void on(Life& life, const std::string& name, std::function<void(const Packet&)> take);
    // Some say by their first number what they are about, and are one packet for each.
    template <class T>
    void on(Life& life, const std::string& name, int64_t kind, T* who, void (T::*take)(const Packet&)) {
        on(life, name, kind, [who, take](const Packet& p) { (who->*take)(p); });
    }
    void on(Life& life, const std::string& name, int64_t kind, std::function<void(const Packet&)> take);
    // All that somebody takes, with their kinds.
    const std::map<std::string, std::set<int64_t>>& names() const { return _names; }

    // A body of bytes, or of values; `to` names the server that it is for, where that has to be said.
    void send(int type, std::string_view bytes);
    void send(int type, List values, std::string_view to);

    // What was sent before the player looked: once in each game.
    void ask_again();

    // After a packet, or an answer of `SysInfo`: what shows their state is drawn anew.
    Event<> changed;

private:
    struct Heard {
        size_t packet;  // name and body
        double at;
    };
    void remember(const Value& m, Packet& packet);
    void hand_on(const Packet& packet);

    GameHost& _game;
    std::deque<Heard> _heard;  // the latest
    std::map<std::string, std::set<int64_t>> _names;
    std::map<std::pair<std::string, int64_t>, Event<const Packet&>> _kinds;
    bool _asked = false;
    Life _life;
};

}  // namespace velkor
