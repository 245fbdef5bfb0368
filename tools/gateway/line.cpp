#include "gateway/line.h"

#include "engine/base/random.h"

namespace gateway {

Line::Line(std::unique_ptr<WebSocket> socket, Trouble with) : trouble(std::move(with)), _socket(std::move(socket)) {
    _socket->opened.connect(_life, [this] { opened(); });
    _socket->closed.connect(_life, [this](int, const std::string&) { end(); });
    _socket->received.connect(_life, [this](std::string_view text) {
        std::optional<Value> command = parse_json(text);
        if (command && passes(engine::text(*command, "c"))) {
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
    return true;
}

void Line::say(const Value& event) {
    if (!passes(text(event, "t"))) {
        return;
    }
    int times = random_real() < trouble.repeat ? 2 : 1;
    for (int i = 0; i < times; ++i) {
        double delay = trouble.delay + random_real(0, trouble.jitter);
        if (delay > 0) {
            _life.start(say_later(write_json(event), delay));
        } else {
            _socket->send(write_json(event));
        }
    }
}

Task<> Line::say_later(std::string text, double delay) {
    co_await seconds(delay);
    _socket->send(text);
}

void Line::close(int code, std::string_view reason) {
    _socket->close(code, reason);
    end();
}

void Line::end() {
    if (!_ended) {
        _ended = true;
        ended();
    }
}

}  // namespace gateway
