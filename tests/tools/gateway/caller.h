// A player of the practice gateway, reduced to the messages.
#pragma once

#include "../../engine/files/temporary_folder.h"
#include "../../engine/net/frames.h"
#include "engine/base/value.h"
#include "engine/files/resources.h"
#include "engine/net/http_request.h"
#include "gateway/gateway.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

namespace gateway {

using namespace engine;

// Those of the checkout.
inline bool has_tables = [] {
    resources().add_packaged(std::make_unique<PackagedFolder>(TEST_DATA "/../.."));
    return true;
}();

// An open gateway that this program trusts.
struct TestGateway : Gateway {
    explicit TestGateway(const Folder& kept_in = fresh_folder("practice")) : Gateway(kept_in) {
        EXPECT_TRUE(open());
        trust_certificates(certificate().text);
    }
};

class Caller {
public:
    explicit Caller(Gateway& gateway) : _gateway(gateway) {
        _socket.received.connect(_life, [this](std::string_view text) { heard.push_back(*parse_json(text)); });
        _socket.closed.connect(_life, [this](int code, const std::string&) { closed = code; });
    }

    HttpAnswer ask(const std::string& path, std::optional<std::string> posted = {}) {
        HttpRequest request;
        HttpAnswer answer;
        bool done = false;
        Life life;
        request.done.connect(life, [&](const HttpAnswer& got) {
            answer = got;
            done = true;
        });
        request.start("https://" + _gateway.address() + path, {}, std::move(posted));
        EXPECT_TRUE(run_until([&] { return done; })) << path;
        return answer;
    }
    Value sign_in(std::string_view name, std::string_view password) {
        HttpAnswer answer = ask("/play-api/login", write_json({{"user", name}, {"pass", password}}));
        return parse_json(answer.body).value_or(nullptr);
    }

    void connect(std::string_view token, const std::string& more = "", const std::string& origin = "app://velkor") {
        closed = 0;
        heard.clear();
        _socket.open("wss://" + _gateway.address() + "/gw?t=" + std::string(token) + more, {{"Origin", origin}});
    }
    // Up to the list of characters.
    void enter(const std::string& account, const std::string& more = "") {
        Value reply = sign_in(account, account);
        connect(text(reply, "token"), more);
        EXPECT_TRUE(hears("chars"));
    }

    void say(const Value& command) { _socket.send(write_json(command)); }
    // Waits for the next message of a type; it becomes `last`, and what came before it is forgotten.
    bool hears(std::string_view type) {
        auto is_it = [type](const Value& m) { return text(m, "t") == type; };
        if (!run_until([&] { return std::ranges::any_of(heard, is_it) || closed != 0; })) {
            return false;
        }
        auto found = std::ranges::find_if(heard, is_it);
        if (found == heard.end()) {
            return false;
        }
        last = *found;
        heard.erase(heard.begin(), found + 1);
        return true;
    }
    Value answer(const Value& command, std::string_view type) {
        say(command);
        EXPECT_TRUE(hears(type)) << type;
        return last;
    }
    bool is_closed() {
        return run_until([&] { return closed != 0; });
    }

    std::vector<Value> heard;
    Value last;
    int closed = 0;  // the code

private:
    Gateway& _gateway;
    WebSocket _socket;
    Life _life;
};

}  // namespace gateway
