#include "engine/base/bytes.h"
#include "frames.h"

#include <gtest/gtest.h>
#include <openssl/sha.h>

#include <vector>

namespace engine {
namespace {

using Texts = std::vector<std::string>;

// Accepts every caller and writes down what becomes of him.
struct Gateway : TestServer {
    using TestServer::TestServer;

    std::unique_ptr<WebSocket> socket;
    std::string target, origin, host;
    Texts heard;
    int calls = 0, code = 0;
    Life life;

    void accept_all() {
        called.connect(life, [this](const std::shared_ptr<HttpCall>& call) {
            ++calls;
            target = call->target;
            origin = call->header("origin");
            host = call->header("host");
            socket = call->accept_socket();
            socket->received.connect(life, [this](std::string_view text) { heard.emplace_back(text); });
            socket->closed.connect(life, [this](int with, const std::string&) { code = with; });
        });
    }
};

struct Client : WebSocket {
    Texts heard;
    int code = 0;
    std::string reason;
    Life life;

    Client() {
        received.connect(life, [this](std::string_view text) { heard.emplace_back(text); });
        closed.connect(life, [this](int with, const std::string& why) {
            code = with;
            reason = why;
        });
    }
};

struct Pair {
    Gateway gateway;
    Client client;

    explicit Pair(double silence = 60) {
        gateway.accept_all();
        client.limits.silence = silence;
        EXPECT_EQ(client.open(gateway.address("wss", "/gw?t=a%2Fb"), {{"Origin", "app://here"}}), NetError::NONE);
        EXPECT_TRUE(run_until([this] { return client.is_open() && gateway.socket && gateway.socket->is_open(); }));
    }
};

Texts numbered(int count) {
    Texts texts;
    for (int i = 0; i < count; ++i) {
        texts.push_back("ข้อความ " + std::to_string(i));
    }
    return texts;
}

TEST(WebSocket, carries_texts_both_ways_in_order) {
    Pair pair;
    EXPECT_EQ(pair.gateway.target, "/gw?t=a%2Fb");
    EXPECT_EQ(pair.gateway.origin, "app://here");
    EXPECT_EQ(pair.gateway.host, "localhost:" + std::to_string(pair.gateway.port()));
    Texts texts = numbered(3000);
    for (const std::string& text : texts) {
        EXPECT_TRUE(pair.client.send(text));
        EXPECT_TRUE(pair.gateway.socket->send(text));
    }
    EXPECT_TRUE(run_until([&] { return pair.client.heard.size() == 3000 && pair.gateway.heard.size() == 3000; }));
    EXPECT_EQ(pair.client.heard, texts);
    EXPECT_EQ(pair.gateway.heard, texts);
}

TEST(WebSocket, hears_everything_that_was_sent_before_the_goodbye) {
    Pair pair;
    Texts texts = numbered(100);
    for (const std::string& text : texts) {
        pair.gateway.socket->send(text);
    }
    pair.gateway.socket->close(4003, "ซ้ำ");
    EXPECT_TRUE(run_until([&] { return pair.client.code != 0; }));
    EXPECT_EQ(pair.client.heard, texts);
    EXPECT_EQ(pair.client.code, 4003);
    EXPECT_EQ(pair.client.reason, "ซ้ำ");
    EXPECT_EQ(pair.client.state(), WebSocket::State::CLOSED);
}

TEST(WebSocket, says_its_last_words_and_goodbye_though_freed_at_once) {
    Gateway gateway;
    gateway.accept_all();
    auto client = std::make_unique<Client>();
    client->open(gateway.address("wss"));
    EXPECT_TRUE(run_until([&] { return client->is_open(); }));
    Texts texts = numbered(1000);
    texts.push_back(std::string(200'000, 'x'));
    for (const std::string& text : texts) {
        EXPECT_TRUE(client->send(text));
    }
    client->close(1000);
    client.reset();
    finish_net(30);
    EXPECT_EQ(gateway.heard, texts);
    EXPECT_EQ(gateway.code, 1000);
    EXPECT_FALSE(any_connection_open());
}

// From inside the drain, with more texts waiting behind the first.
TEST(WebSocket, may_be_closed_opened_anew_or_freed_by_a_listener) {
    for (std::string act : {"close", "open", "free"}) {
        SCOPED_TRACE(act);
        Gateway gateway;
        gateway.accept_all();
        auto client = std::make_unique<Client>();
        int heard = 0;
        client->received.connect([&](std::string_view) {
            ++heard;
            if (act == "close") {
                client->close(4000);
            } else if (act == "free") {
                client.reset();
            } else if (heard == 1) {
                client->open(gateway.address("wss", "/again"));
            }
        });
        client->open(gateway.address("wss"));
        EXPECT_TRUE(run_until([&] { return gateway.socket && gateway.socket->is_open(); }));
        gateway.socket->send("one");
        gateway.socket->send("two");
        if (act == "open") {
            EXPECT_TRUE(run_until([&] { return gateway.calls == 2 && gateway.socket->is_open(); }));
            gateway.socket->send("three");
            EXPECT_TRUE(run_until([&] { return client->heard.size() == 2; }));
            EXPECT_EQ(client->heard, (Texts{"one", "three"}));
        } else {
            EXPECT_TRUE(run_until([&] { return gateway.code != 0; }));
            EXPECT_EQ(heard, 1);
            EXPECT_EQ(gateway.code, act == "close" ? 4000 : 1000);
        }
        EXPECT_TRUE(!client || client->code == 0);
    }
}

TEST(WebSocket, takes_large_texts_but_no_endless_ones) {
    Pair pair;
    std::string largest(8 << 20, 'a');
    pair.gateway.socket->send(largest);
    EXPECT_TRUE(run_until([&] { return !pair.client.heard.empty(); }));
    EXPECT_TRUE(pair.client.heard.front() == largest);
    pair.gateway.socket->send(largest + "a");
    EXPECT_TRUE(run_until([&] { return pair.client.code != 0; }));
    EXPECT_EQ(pair.client.code, 1009);
}

TEST(WebSocket, keeps_a_quiet_connection_whose_other_side_answers_pings) {
    Pair pair(0.8);
    double end = real_now() + 1.5;
    EXPECT_TRUE(run_until([&] { return real_now() > end; }));
    EXPECT_TRUE(pair.client.is_open());
}

TEST(WebSocket, refuses_to_pile_up_what_it_cannot_send) {
    Pair pair;
    EXPECT_FALSE(pair.client.send(std::string((256 << 10) + 1, 'a')));
    EXPECT_FALSE(pair.client.send("\xE0\xB8"));
    int taken = 0;
    while (taken < 100'000 && pair.client.send("a")) {
        ++taken;
    }
    EXPECT_EQ(taken, 8192);
    EXPECT_TRUE(run_until([&] { return pair.gateway.heard.size() == 8192; }));
    EXPECT_TRUE(pair.client.send("and on"));
}

TEST(WebSocket, tells_at_once_when_it_cannot_start) {
    Client client;
    for (std::string address : {"", "wss://", "ws://localhost/", "https://localhost/", "wss://a b/", "wss://a:0/",
                                "wss://a:99999/", "wss://me@a/", "wss://a/\r\nHost: b"}) {
        EXPECT_EQ(client.open(address), NetError::BAD_ADDRESS) << address;
    }
    EXPECT_EQ(client.open("wss://localhost/", {{"Origin", "a\r\nCookie: b"}}), NetError::BAD_HEADER);
    EXPECT_EQ(client.state(), WebSocket::State::CLOSED);
    EXPECT_EQ(client.code, 0);
}

TEST(WebSocket, talks_only_to_those_it_trusts) {
    Certificate elsewhere = make_certificate({"elsewhere.example"});
    trust_certificates(elsewhere.text);
    for (const Certificate& certificate : {make_certificate({"localhost"}), elsewhere}) {
        Gateway gateway(certificate);
        gateway.accept_all();
        Client client;
        client.open(gateway.address("wss"));
        EXPECT_TRUE(run_until([&] { return client.code != 0; }));
        EXPECT_EQ(client.code, 1006);
        EXPECT_EQ(gateway.calls, 0);
    }
}

// The head of a frame from the server: the first byte, then a short payload.
std::string frame(uint8_t first, std::string_view payload) {
    return std::string{char(first), char(payload.size())} + std::string(payload);
}

std::string agreement(const HttpCall& call) {
    std::string key = std::string(call.header("Sec-WebSocket-Key")) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), digest);
    return "HTTP/1.1 101 \r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
           to_base64({reinterpret_cast<const char*>(digest), sizeof digest}) + "\r\n\r\n";
}

// A server that says what no sound one would, byte by byte.
struct RawLine {
    TestServer server;
    std::shared_ptr<HttpCall> call;
    Client client;

    explicit RawLine(double silence = 60) {
        server.called.connect([this](const std::shared_ptr<HttpCall>& made) {
            call = made;
            call->write(agreement(*call));
        });
        client.limits.silence = silence;
        client.open(server.address("wss"));
        EXPECT_TRUE(run_until([this] { return client.is_open(); }));
    }
};

TEST(WebSocket, spreads_a_flood_over_many_frames) {
    for (const auto& [name, flood] : {std::pair{"pings", frame(0x89, "")}, std::pair{"texts", frame(0x81, "")}}) {
        SCOPED_TRACE(name);
        RawLine line;
        std::string bytes;
        for (int i = 0; i < 50'000; ++i) {
            bytes += flood;
        }
        line.call->write(bytes + frame(0x81, "end"));
        int frames = 0;
        EXPECT_TRUE(run_until([&] {
            ++frames;
            return !line.client.heard.empty() && line.client.heard.back() == "end";
        }));
        EXPECT_GE(frames, 5);
    }
}

// Time is counted in letters here: a busy machine may take its time over all of this.
TEST(WebSocket, tells_a_slow_line_from_a_dead_one) {
    constexpr double SILENCE = 0.8;
    constexpr char LETTERS = 24;
    RawLine slow(SILENCE), dead(SILENCE);
    slow.call->write(std::string{char(0x81), LETTERS});
    int written = 0;
    double next = 0;
    EXPECT_TRUE(run_until([&] {
        if (real_now() > next) {
            next = real_now() + SILENCE / 12;
            slow.call->write("a");
            if (++written == 15) {
                EXPECT_EQ(dead.client.code, 1006);
            }
        }
        return written == LETTERS;
    }));
    EXPECT_TRUE(run_until([&] { return !slow.client.heard.empty() || slow.client.code; }));
    EXPECT_EQ(slow.client.heard, Texts{std::string(LETTERS, 'a')});
}

TEST(WebSocket, survives_servers_that_misbehave) {
    struct Case {
        std::string name;
        int code;
        std::function<void(HttpCall&)> answer;
    };
    for (const Case& c : std::vector<Case>{
             {"a refusal", 1006, [](HttpCall& call) { call.answer(401); }},
             {"a redirect", 1006, [](HttpCall& call) { call.answer(302, {}, {{"Location", "https://localhost/"}}); }},
             {"cut before the answer", 1006, [](HttpCall& call) { call.cut(); }},
             {"cut within the answer", 1006,
              [](HttpCall& call) {
                  call.write("HTTP/1.1 101 \r\nUpgr");
                  call.cut();
              }},
             {"an endless answer", 1006,
              [](HttpCall& call) { call.write("HTTP/1.1 101 \r\nA: " + std::string(1 << 20, 'a')); }},
             {"a wrong key", 1006,
              [](HttpCall& call) {
                  call.write(
                      "HTTP/1.1 101 \r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                      "Sec-WebSocket-Accept: AAAAAAAAAAAAAAAAAAAAAAAAAAA=\r\n\r\n");
              }},
             {"no answer", 1006, [](HttpCall& call) { call.write("HTTP/1.1"); }},
             {"cut when open", 1006,
              [](HttpCall& call) {
                  call.write(agreement(call));
                  call.cut();
              }},
             {"silence when open", 1006, [](HttpCall& call) { call.write(agreement(call)); }},
             {"broken UTF-8", 1007, [](HttpCall& call) { call.write(agreement(call) + frame(0x81, "\xE0\xB8")); }},
             {"an unknown kind of frame", 1002, [](HttpCall& call) { call.write(agreement(call) + frame(0xFF, "a")); }},
             {"a goodbye without a code", 1005, [](HttpCall& call) { call.write(agreement(call) + frame(0x88, "")); }},
         }) {
        SCOPED_TRACE(c.name);
        TestServer server;
        std::shared_ptr<HttpCall> kept;
        server.called.connect([&](const std::shared_ptr<HttpCall>& call) {
            kept = call;
            c.answer(*call);
        });
        Client client;
        client.limits.connecting = client.limits.closing = client.limits.silence = 0.5;
        client.open(server.address("wss"));
        EXPECT_TRUE(run_until([&] { return client.code != 0; }));
        EXPECT_EQ(client.code, c.code) << client.reason;
        EXPECT_FALSE(any_connection_open());
    }
}

}  // namespace
}  // namespace engine
