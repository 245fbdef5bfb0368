// A small HTTPS server on the loopback address, whose callers may turn into web sockets. The practice gateway stands
// on it, and so do tests. It runs within `poll_net`, like everything else in this room.
//
//     Server server;
//     server.called.connect(life, [](const std::shared_ptr<HttpCall>& call) {
//         if (call->path() == "/login") call->answer(200, R"({"ok":true})");
//     });
//     if (!server.listen(certificate, 8443)) ...
//
// Whoever needs time for an answer keeps the call. One that nobody answered gets a 404.
#pragma once

#include "engine/base/event.h"
#include "engine/net/certificate.h"
#include "engine/net/websocket.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Caller;

class HttpCall {
public:
    std::string method;
    std::string target;
    std::string body;

    std::string_view path() const { return std::string_view(target).substr(0, target.find('?')); }
    // A decoded value of the query; empty when missing.
    std::string query(std::string_view key) const;
    std::string_view header(std::string_view name) const { return header_value(_headers, name); }

    void answer(int status, std::string_view text = {}, const Headers& headers = {});
    // As a file server does: whole, or from the byte on that was asked for.
    void answer_file(std::string_view bytes);
    // The socket is there at once and opens a little later. None when a web socket wasn't what the caller wanted.
    std::unique_ptr<WebSocket> accept_socket(const WebSocket::Limits& limits = {.unsent_bytes = 64 << 20,
                                                                                .unsent_texts = 1 << 20});

    // ---- to answer as badly as real networks do
    void write(std::string_view bytes);
    // After what was written: with a goodbye, or as if a cable had been cut.
    void hang_up();
    void cut();

    explicit HttpCall(std::shared_ptr<Caller> caller, std::string head, std::string content);
    HttpCall(const HttpCall&) = delete;
    HttpCall& operator=(const HttpCall&) = delete;
    ~HttpCall();

private:
    std::shared_ptr<Caller> _caller;
    std::string _head;
    std::vector<std::string> _headers;
    bool _answered = false;
};

class Server {
public:
    Server() = default;
    Server(const Server&) = delete;
    Server& operator=(const Server&) = delete;
    // Web sockets that were accepted live on.
    ~Server();

    // Port 0 takes any that is free. False when the port is taken or the certificate unusable.
    bool listen(const Certificate& certificate, int port = 0);
    int port() const;

    Event<const std::shared_ptr<HttpCall>&> called;

private:
    friend class Caller;
    class Door;

    std::shared_ptr<Door> _door;
};

}  // namespace engine
