// The connection of one player, with all the trouble that it is meant to have.
//
//     line.heard.connect(life, [this](const Value& command) { take(command); });
//     line.say({{"t", "queueDone"}});
#pragma once

#include "engine/base/event.h"
#include "engine/net/websocket.h"
#include "gateway/trouble.h"

#include <list>
#include <memory>
#include <string>
#include <string_view>

namespace gateway {

using namespace engine;

class Line {
public:
    Line(std::unique_ptr<WebSocket> socket, Trouble with);

    void say(const Value& event);
    // After what was said before.
    void close(int code, std::string_view reason = {});
    bool is_open() const { return !_ended; }

    Event<> opened;
    Event<const Value&> heard;
    Event<> ended;  // by either side

    Trouble trouble;

private:
    // False when the message gets lost, and maybe the connection with it.
    bool passes(std::string_view message);
    // Nothing overtakes what is late, but for words that jitter: `last` is when the last of it arrives.
    static double behind(double& last, double delay);
    using Late = std::list<std::string>;
    Task<> say_later(Late::iterator text, double delay);
    Task<> hear_later(Value command, double delay);
    // Seconds until the player is out of the tunnel; 0 outside of any.
    double tunnel_left() const;
    void end();

    std::unique_ptr<WebSocket> _socket;
    double _tunnel_ends = 0;
    Late _late;            // words on their way to the player
    int _late_wishes = 0;  // and from him
    double _last_word = 0, _last_wish = 0;
    bool _silent = false;
    bool _ended = false;
    Life _life;
};

}  // namespace gateway
