// What goes wrong before anyone speaks HTTP.
#include "engine/net/address.h"
#include "engine/net/http_request.h"
#include "frames.h"

#include <arpa/inet.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>

namespace {

// A name service that keeps quiet for as long as this is true.
std::atomic<bool> name_service_stuck;

}  // namespace

extern "C" __attribute__((visibility("default"))) int getaddrinfo(const char* host, const char* service,
                                                                  const addrinfo* hints, addrinfo** found) {
    if (host && std::string_view(host) == "stuck.example") {
        name_service_stuck.wait(true);
        return EAI_AGAIN;
    }
    static auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (host && std::string_view(host) == "half.example") {
        if (hints->ai_family != AF_INET) {
            name_service_stuck.wait(true);
        }
        addrinfo wanted = *hints;
        wanted.ai_flags = 0;  // this machine is also there without any network
        return real("127.0.0.1", service, &wanted, found);
    }
    return real(host, service, hints, found);
}

namespace engine {
namespace {

// Takes connections without a word of TLS.
class BarePort {
public:
    BarePort() : _port(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0)) {
        sockaddr_in place{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof place;
        EXPECT_EQ(bind(_port, reinterpret_cast<sockaddr*>(&place), size), 0);
        listen(_port, 5);
        getsockname(_port, reinterpret_cast<sockaddr*>(&place), &size);
        number = ntohs(place.sin_port);
    }
    ~BarePort() {
        for (int one : _callers) {
            close(one);
        }
        close(_port);
    }

    void answer(std::string_view bytes) {
        int caller = accept(_port, nullptr, nullptr);
        if (caller >= 0) {
            EXPECT_EQ(write(caller, bytes.data(), bytes.size()), ssize_t(bytes.size()));
            shutdown(caller, SHUT_WR);
            _callers.push_back(caller);
        }
    }

    int number = 0;

private:
    int _port;
    std::vector<int> _callers;
};

struct Attempt {
    WebSocket socket;
    HttpRequest request;
    int code = 0;
    NetError error = NetError::NONE;

    explicit Attempt(const std::string& place, double limit = 15) {
        socket.closed.connect([this](int with, const std::string&) { code = with; });
        request.done.connect([this](const HttpAnswer& answer) { error = answer.error; });
        request.time_limit = socket.limits.connecting = limit;
        EXPECT_EQ(socket.open("wss://" + place), NetError::NONE);
        EXPECT_EQ(request.start("https://" + place), NetError::NONE);
    }
    bool over() const { return code != 0 && error != NetError::NONE; }
};

TEST(Network, gives_up_on_whoever_speaks_no_tls) {
    BarePort port;
    std::string place = "localhost:" + std::to_string(port.number);
    for (std::string_view bytes : {"", "HTTP/1.1 200 OK\r\n\r\n"}) {
        Attempt attempt(place);
        EXPECT_TRUE(run_until([&] {
            port.answer(bytes);
            return attempt.over();
        }));
        EXPECT_EQ(attempt.error, NetError::NO_CONNECTION);
    }
    Attempt unanswered(place, 0.3);
    EXPECT_TRUE(run_until([&] { return unanswered.over(); }));
    EXPECT_EQ(unanswered.error, NetError::TIMED_OUT);
    EXPECT_FALSE(any_connection_open());
}

// The system may stop a program between two frames for as long as it likes.
TEST(Network, time_without_frames_counts_as_no_waiting) {
    constexpr double LIMIT = 1.5;
    TestServer server;
    std::unique_ptr<WebSocket> other;
    server.called.connect([&](const std::shared_ptr<HttpCall>& call) {
        if (call->header("Upgrade").empty()) {
            call->answer(200, "late");
        } else {
            other = call->accept_socket();
        }
    });
    Attempt attempt("localhost:" + std::to_string(server.port()), LIMIT);
    run_frame();
    std::this_thread::sleep_for(std::chrono::duration<double>(LIMIT + 0.3));
    EXPECT_TRUE(run_until([&] { return !attempt.request.running() && attempt.socket.is_open(); }));
    EXPECT_EQ(attempt.error, NetError::NONE);
    EXPECT_EQ(attempt.code, 0);
}

TEST(Network, does_without_tls_only_when_told_to) {
    BarePort port;
    std::string address = "http://localhost:" + std::to_string(port.number);
    HttpRequest request;
    EXPECT_EQ(request.start(address), NetError::BAD_ADDRESS);
    request.allow_plain = true;
    EXPECT_EQ(request.start(address), NetError::NONE);
    std::string body;
    request.done.connect([&](const HttpAnswer& answer) { body = answer.body; });
    EXPECT_TRUE(run_until([&] {
        port.answer("HTTP/1.1 200 OK\r\n\r\nplain");
        return !request.running();
    }));
    EXPECT_EQ(body, "plain");
}

// Whatever waits for the look-up here waits for ever, as the name service only answers in the end.
TEST(Network, goes_on_while_the_name_service_is_stuck) {
    name_service_stuck = true;
    {
        Attempt given_up("stuck.example"), timed_out("stuck.example", 0.1);
        EXPECT_TRUE(run_until([&] { return timed_out.over(); }));
        EXPECT_EQ(timed_out.error, NetError::TIMED_OUT);
        EXPECT_TRUE(given_up.request.running());
    }
    TestServer server;
    std::unique_ptr<WebSocket> other;
    server.called.connect([&](const std::shared_ptr<HttpCall>& call) { other = call->accept_socket(); });
    WebSocket socket;
    socket.open(server.address("wss"));
    EXPECT_TRUE(run_until([&] { return socket.is_open(); }));
    name_service_stuck = false;
    name_service_stuck.notify_all();
    Attempt unknown("stuck.example");
    EXPECT_TRUE(run_until([&] { return unknown.over(); }));
    EXPECT_EQ(unknown.error, NetError::NO_CONNECTION);
}

// Some routers never answer for IPv6.
TEST(Network, needs_only_one_kind_of_address) {
    name_service_stuck = true;
    TestServer server;
    Attempt attempt("half.example:" + std::to_string(server.port()), 5);
    EXPECT_TRUE(run_until([&] { return attempt.over(); }));
    EXPECT_EQ(attempt.error, NetError::NOT_TRUSTED) << "it got there, where another name is at home";
    name_service_stuck = false;
    name_service_stuck.notify_all();
}

TEST(Address, is_taken_apart) {
    auto address = parse_address("https://play.example:8443/files/list.json?t=7&n=%E0%B8%81+x#top");
    ASSERT_TRUE(address);
    EXPECT_EQ(address->scheme, "https");
    EXPECT_EQ(address->host, "play.example");
    EXPECT_EQ(address->port, 8443);
    EXPECT_EQ(address->target, "/files/list.json?t=7&n=%E0%B8%81+x");
    EXPECT_EQ(query_value(address->target, "t"), "7");
    EXPECT_EQ(query_value(address->target, "n"), "ก+x");
    EXPECT_EQ(query_value(address->target, "x"), "");
    EXPECT_EQ(parse_address("http://a")->port, 80);
    EXPECT_EQ(parse_address("wss://a")->target, "/");
}

}  // namespace
}  // namespace engine
