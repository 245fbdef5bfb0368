// The other side for tests: answers sign-ins as it was told, lets one player in, writes down his commands, and says
// whatever the test wants.
#pragma once

#include "../engine/net/frames.h"
#include "engine/base/value.h"

#include <cstdlib>
#include <memory>
#include <string>
#include <vector>

namespace velkor {

using namespace engine;

struct FakeService : TestServer {
    int status = 200;
    std::string sign_in_answer = R"({"ok":true,"token":"t+/1","user":"Somchai"})";
    std::vector<Value> sign_ins;
    std::string browser_answer = "{}";  // for those who sign in there

    std::string gateway_target, gateway_origin;  // as the last caller asked
    std::vector<Value> commands;
    std::unique_ptr<WebSocket> player;
    int connections = 0;

    FakeService() {
        setenv("VK_HOST", ("localhost:" + std::to_string(port())).c_str(), 1);
        called.connect(_life, [this](const std::shared_ptr<HttpCall>& call) { take(*call); });
    }
    ~FakeService() { unsetenv("VK_HOST"); }

    void say(const Value& message) { player->send(write_json(message)); }

    // How often a command came.
    long heard(std::string_view command) const {
        return std::ranges::count_if(commands, [&](const Value& c) { return text(c, "c") == command; });
    }
    bool is_open() const { return player && player->is_open(); }

private:
    void take(HttpCall& call) {
        if (call.path() == "/play-api/login") {
            sign_ins.push_back(parse_json(call.body).value_or(nullptr));
            call.answer(status, sign_in_answer);
        } else if (call.path() == "/play-api/app-sso") {
            call.answer(200, browser_answer);
        } else if (call.path() == "/gw") {
            gateway_target = call.target;
            gateway_origin = call.header("origin");
            ++connections;
            player = call.accept_socket();
            player->received.connect(
                _life, [this](std::string_view text) { commands.push_back(parse_json(text).value_or(nullptr)); });
        }
    }

    Life _life;
};

}  // namespace velkor
