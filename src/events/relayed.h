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

#include "app_core/game_host.h"
#include "app_core/packet.h"
#include "engine/base/event.h"

#include <deque>
#include <string>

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

    // A body of bytes, or of values; `to` names the server that it is for, where that has to be said.
    void send(int type, std::string_view bytes);
    void send(int type, List values, std::string_view to);

    // What was sent before the player looked: once for each character.
    void ask_again();

    // After a packet, or an answer of `SysInfo`: what shows their state is drawn anew.
    Event<> changed;

private:
    struct Heard {
        size_t packet;  // name and body
        double at;
    };
    void remember(const Value& m, Packet& packet);

    GameHost& _game;
    std::deque<Heard> _heard;  // the latest
    bool _asked = false;
    Life _life;
};

}  // namespace velkor
