// The app's one link to the game server. Every command leaves through it, and every message arrives through it.
//
//     net().send({{"c", "pick"}, {"ch", 3}});
//     net().ev.connect(life, [this](const Value& m) { dispatcher.take(m); });
//
// It knows nothing of game rules and pages, and never connects again by itself: that is the session's business.
#pragma once

#include "engine/base/event.h"
#include "engine/base/message_memory.h"
#include "engine/net/http_request.h"
#include "engine/net/websocket.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class Net {
public:
    Net();
    Net(const Net&) = delete;
    Net& operator=(const Net&) = delete;

    struct SignIn {
        bool ok = false;
        std::string msg;       // for the player, when it failed
        bool refused = false;  // the server did, not the network
    };
    // With account name and password. When it went well, `token` and `user` are the account's.
    Task<SignIn> login(std::string name, std::string password);

    // Opens the way to the game with the token that is held. An earlier connection ends without a goodbye.
    void connect_gw();
    bool is_open() const { return _socket.is_open(); }
    // Ends the connection, with "logout" if `bye`. No `disconnected` follows.
    void close(bool bye = true);
    // The line may have died while nobody looked: the server has to answer within 5 seconds.
    void doubt() { _doubted(); }
    // Whether the server has come to what was sent at that moment (`now_ms`), as far as its answers to pings show.
    bool has_heard(double sent) const { return !_answers_pings || _answered_ping > sent; }

    // A command goes out at once or, without a connection, nowhere. False when `holds_back` wouldn't let it go.
    bool send(const Value& command);
    // In this frame, besides steps, blows, potions and pings, which go out all the time: what the player has just done
    // asked the server for something.
    bool has_just_sent() const;

    // What a gateway wants to know of the device: "&d=...&f=...".
    std::string device_qs() const;
    // Milliseconds since the app started.
    double now_ms() const;

    Event<const Value&> ev;  // each message, in the order of arrival; it lives until the next frame
    Event<> connected;
    // The other side's code, -1 when the connection could not even begin.
    Event<int, const std::string&> disconnected;
    // The line to the game is gone, whoever closed it: who waits for an answer waits in vain. What the server told
    // holds on, and the world may still be there.
    Event<> ended;

    // ---- kept for the whole run
    std::string token;  // of the last good sign-in; never written to any file or line
    std::string user;   // the account name as the server spells it
    // ---- for the next `connect_gw`
    int64_t want_ch = -1;  // the wished channel
    bool pick = false;     // the player will pick one

    // May hold back the commands "attack" and "skill" by returning false.
    std::function<bool(const Value&)> pre_send;
    // Whoever knows that a command would mean something else by the time that the server reads it returns true, and
    // tells the player: it is as if nobody had sent it.
    std::function<bool(const Value&)> holds_back;
    // Sees every other command, also those that go nowhere.
    std::function<void(const Value&)> test_sink;

    // ---- for diagnostics
    double rtt_ms = 0;
    int64_t in_msgs = 0;
    int64_t in_bytes = 0;

private:
    std::string gateway_address() const;
    void received(std::string_view frame);
    void take(const Value& message);
    Task<> keep_pinging();
    // As if it had broken.
    void give_up();

    HttpRequest _request;
    WebSocket _socket;
    MessageMemory _messages;
    uint64_t _messages_of = 0;           // frame
    std::optional<uint64_t> _last_sent;  // in which frame
    bool _answers_pings = false;         // the server has done so in this run
    double _answered_ping = 0;           // when the last one left that it has answered
    Event<> _doubted;
    Life _connection;  // what ends with the present one
    Life _life;
};

Net& net();

}  // namespace velkor
