// A lasting connection over TLS that carries texts both ways, one message a frame, in order.
//
//     socket.opened.connect(life, [this] { socket.send(R"({"c":"hello"})"); });
//     socket.received.connect(life, [this](std::string_view text) { take(text); });
//     socket.closed.connect(life, [this](int code, const std::string& reason) { lost(code, reason); });
//     if (socket.open("wss://play.example/gw?t=1", {{"Origin", "app://here"}}) != NetError::NONE) ...
//
// Everything that is waiting is heard within one `poll_net`. A listener may send, close, open anew or free the socket.
// Messages are best parsed into a MessageMemory that is cleared once a frame, before `poll_net`.
#pragma once

#include "engine/base/event.h"
#include "engine/net/headers.h"
#include "engine/net/net.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class TlsStream;

class WebSocket {
public:
    enum class State { CLOSED, CONNECTING, OPEN, CLOSING };

    // To be set before `open`.
    struct Limits {
        size_t received_text = 8 << 20;  // a longer one ends the connection
        size_t unsent_bytes = 256 << 10;
        size_t unsent_texts = 8192;
        double connecting = 15;  // seconds
        double closing = 5;
        double silence = 60;  // so long after the last byte, who doesn't even answer a ping is given up
    };

    WebSocket() = default;
    WebSocket(const WebSocket&) = delete;
    WebSocket& operator=(const WebSocket&) = delete;
    ~WebSocket();

    // Ends the present connection, if there is one, and begins another.
    NetError open(const std::string& address, Headers headers = {});
    // False when the text goes nowhere: the socket isn't open, or the other side has stopped reading.
    bool send(std::string_view text);
    // What was sent before still goes out, and then the goodbye, even if this object is freed at once. From now on
    // nothing more is heard, not even `closed`.
    void close(int code = 1000, std::string_view reason = {});
    State state() const;
    bool is_open() const { return state() == State::OPEN; }

    Event<> opened;
    // The text is there during the call only; its size is that of the payload.
    Event<std::string_view> received;
    // The other side or the network ended it, or it never came to be. The code is the other side's: 1005 when it
    // named none, 1006 when it said no goodbye.
    Event<int, const std::string&> closed;

    Limits limits;

private:
    class Connection;
    friend std::unique_ptr<WebSocket> accept_websocket(TlsStream stream, std::string request, const Limits& limits);

    std::shared_ptr<Connection> _connection;
};

}  // namespace engine
