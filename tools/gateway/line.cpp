/*
 * Carries messages between one player and the gateway and puts the wished trouble in their way.
 * Both directions first go through passes(), which may lose a message, open a tunnel or end the
 * connection. What gets through is sent or heard at once, or waits in a task on _life until its
 * delay is over. The two directions share the tunnel, but each keeps its own order.
 */
#include "gateway/line.h"

#include "engine/base/random.h"
#include "engine/base/time.h"

#include <algorithm>

namespace gateway {

Line::Line(std::unique_ptr<WebSocket> socket, Trouble with) : trouble(std::move(with)), _socket(std::move(socket)) {
    _socket->opened.connect(_life, [this] { opened(); });
    _socket->closed.connect(_life, [this](int, const std::string&) { end(); });
    _socket->received.connect(_life, [this](std::string_view text) {
        std::optional<Value> command = parse_json(text);
        if (!command || !passes(engine::text(*command, "c"))) {
            return;
        }
        // A command that comes just after the tunnel must still queue while earlier ones wait, or
        // it would be heard before them.
        if (tunnel_left() > 0 || _late_wishes > 0) {
            _life.start(hear_later(std::move(*command), behind(_last_wish, tunnel_left())));
        } else {
            heard(*command);
        }
    });
}

bool Line::passes(std::string_view message) {
    if (_ended || _silent || message.empty() || message == trouble.lost) {
        return false;
    }
    if (message == trouble.silent) {
        _silent = true;
        return false;
    }
    if (message == trouble.cut || random_real() < trouble.drop) {
        close(int(trouble.code));
        return false;
    }
    // The message that opens the tunnel is itself held by it, since callers read tunnel_left()
    // afterwards.
    if (random_real() < trouble.tunnel) {
        constexpr double SHORTEST = 3, LONGEST = 12;
        _tunnel_ends = now() + random_real(SHORTEST, LONGEST);
    }
    return random_real() >= trouble.loss;
}

double Line::tunnel_left() const { return std::max(0.0, _tunnel_ends - now()); }

void Line::say(const Value& event) {
    if (!passes(text(event, "t"))) {
        return;
    }
    int times = random_real() < trouble.repeat ? 2 : 1;
    for (int i = 0; i < times; ++i) {
        double delay = tunnel_left() + trouble.delay + random_real(0, trouble.jitter);
        // A word without delay also waits while others are late. With jitter the bare delay is
        // used, so words may overtake each other.
        if (delay > 0 || !_late.empty()) {
            auto text = _late.insert(_late.end(), write_json(event));
            _life.start(say_later(text, trouble.jitter > 0 ? delay : behind(_last_word, delay)));
        } else {
            _socket->send(write_json(event));
        }
    }
}

// With last = 10, now = 9.5 and a delay of 0.2, the word is due at 10.000001, not at 9.7.
double Line::behind(double& last, double delay) {
    constexpr double NEXT = 1e-6;  // more than rounding makes of it
    last = std::max(now() + delay, last + NEXT);
    return last - now();
}

Task<> Line::say_later(Late::iterator text, double delay) {
    co_await seconds(delay);
    // close() has already sent everything in _late, so a task that wakes later must not send it
    // again.
    if (!_ended) {
        _socket->send(*text);
        _late.erase(text);
    }
}

Task<> Line::hear_later(Value command, double delay) {
    ++_late_wishes;
    co_await seconds(delay);
    --_late_wishes;
    if (!_ended) {
        heard(command);
    }
}

void Line::close(int code, std::string_view reason) {
    // Why it ends is often the last word.
    for (const std::string& text : _late) {
        _socket->send(text);
    }
    _socket->close(code, reason);
    end();
}

void Line::end() {
    // The socket may report its closing after close() was called here; ended still fires once.
    if (!_ended) {
        _ended = true;
        ended();
    }
}

}  // namespace gateway
