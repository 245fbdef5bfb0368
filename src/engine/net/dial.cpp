#include "engine/net/dial.h"

#include "engine/net/loop.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>

#include <netdb.h>

#include <chrono>
#include <system_error>
#include <thread>

namespace engine {
namespace {

namespace asio = boost::asio;

// When an address hasn't answered by then, the next one is tried beside it: many phones believe that they have
// IPv6, and wait for it in vain.
constexpr auto PATIENCE = std::chrono::milliseconds(250);

// Waits as long as the system's name service does, which can be half a minute.
std::vector<asio::ip::tcp::endpoint> look_up_now(const std::string& host, int port) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = AI_ADDRCONFIG | AI_NUMERICSERV;
    addrinfo* found = nullptr;
    std::vector<asio::ip::tcp::endpoint> places;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) {
        return places;
    }
    for (addrinfo* one = found; one; one = one->ai_next) {
        asio::ip::tcp::endpoint place;
        if (one->ai_addrlen <= place.capacity()) {
            memcpy(place.data(), one->ai_addr, one->ai_addrlen);
            place.resize(one->ai_addrlen);
            places.push_back(place);
        }
    }
    freeaddrinfo(found);
    return places;
}

}  // namespace

Dial::Dial(Done done) : _done(std::move(done)), _patience(net_loop()) {}

std::shared_ptr<Dial> Dial::start(const std::string& host, int port, Done done) {
    std::shared_ptr<Dial> dial(new Dial(std::move(done)));
    dial->look_up(host, port);
    return dial;
}

void Dial::look_up(const std::string& host, int port) {
    auto job = [self = shared_from_this(), host, port]() mutable {
        auto places = look_up_now(host, port);
        // The last reference must go on the main thread.
        asio::post(net_loop(), [self = std::move(self), places = std::move(places)]() mutable {
            self->_places = std::move(places);
            self->try_next();
        });
    };
    // A thread for each, as one that is stuck must not hold up the next.
    try {
        std::thread(std::move(job)).detach();
    } catch (const std::system_error&) {
        asio::post(net_loop(), [self = shared_from_this()] { self->try_next(); });
    }
}

void Dial::try_next() {
    if (!_done) {
        return;
    }
    if (_next == _places.size()) {
        if (_trying.empty()) {
            finish(_places.empty() ? "no such host" : "no answer", Socket(net_loop()));
        }
        return;
    }
    auto socket = std::make_shared<Socket>(net_loop());
    _trying.push_back(socket);
    socket->async_connect(_places[_next++], [self = shared_from_this(), socket](const boost::system::error_code& e) {
        self->tried(socket, e);
    });
    _patience.expires_after(PATIENCE);
    _patience.async_wait([self = shared_from_this()](const boost::system::error_code& e) {
        if (!e) {
            self->try_next();
        }
    });
}

void Dial::tried(const std::shared_ptr<Socket>& socket, const boost::system::error_code& error) {
    if (!_done) {
        return;
    }
    std::erase(_trying, socket);
    if (error) {
        try_next();
    } else {
        finish({}, std::move(*socket));
    }
}

void Dial::finish(const std::string& problem, Socket socket) {
    Done done = std::move(_done);
    stop();
    done(problem, std::move(socket));
}

void Dial::stop() {
    _done = nullptr;
    _patience.cancel();
    for (const auto& socket : _trying) {
        boost::system::error_code ignored;
        ignored = socket->close(ignored);
    }
    _trying.clear();
}

}  // namespace engine
