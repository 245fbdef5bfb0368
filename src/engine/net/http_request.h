// Asks a web server for something small: a sign-in, a list, a picture. One request at a time for each object.
//
//     HttpRequest request;
//     request.time_limit = 8;
//     HttpAnswer answer = co_await request.get("https://play.example/list.json");
//     if (answer.ok()) use(answer.body);
//
// Without a flow: `start`, then listen to `done`. Redirects are not followed: they are answers like any other.
#pragma once

#include "engine/base/event.h"
#include "engine/net/http_transfer.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct HttpAnswer {
    NetError error = NetError::NONE;
    int status = 0;  // 0 when no answer came
    std::vector<std::string> headers;
    std::string body;  // empty when it didn't arrive whole

    bool ok() const { return error == NetError::NONE && status == 200; }
    std::string_view header(std::string_view name) const { return header_value(headers, name); }
};

class HttpRequest final : HttpTransfer::Listener {
public:
    HttpRequest() = default;
    ~HttpRequest() { cancel(); }

    double time_limit = 15;  // seconds for everything together
    size_t largest_body = 16 << 20;
    bool allow_plain = false;  // also addresses without TLS

    // These answer at once when the request can't begin, for example because another is under way.
    Task<HttpAnswer> get(std::string address, Headers headers = {});
    Task<HttpAnswer> post(std::string address, std::string body, Headers headers = {});

    // A GET, or a POST when there is a body to post. `done` follows only when this gives NONE.
    NetError start(std::string address, Headers headers = {}, std::optional<std::string> posted = {});
    Event<const HttpAnswer&> done;

    // The answer is never delivered; a flow that waits for it ends there, as if its owner had gone.
    void cancel();
    bool running() const { return _transfer != nullptr; }

private:
    class Waiting;

    Task<HttpAnswer> ask(std::string address, Headers headers, std::optional<std::string> posted);
    void take_header(std::string_view line) override;
    HttpTransfer::Taken take_body(std::string_view part) override;
    void ended(NetError error) override;

    std::unique_ptr<HttpTransfer> _transfer;
    HttpAnswer _answer;
    Waiting* _waiting = nullptr;
};

}  // namespace engine
