/*
 * Tries the addresses of a host in turn, starting another attempt when one fails or is late, until
 * the first connection wins and the others are closed. The handlers hold the Dial by shared
 * pointer, so it lives until they have run. An empty `_done` marks it as finished or stopped, and
 * handlers that come later then do nothing.
 */
#include "engine/net/dial.h"

#include "engine/net/loop.h"

#include <boost/asio/io_context.hpp>

#include <chrono>

namespace engine {
namespace {

// When an address hasn't answered by then, the next one is tried beside it: many phones believe that they have
// IPv6, and wait for it in vain.
constexpr auto PATIENCE = std::chrono::milliseconds(250);

}  // namespace

Dial::Dial(Done done) : _done(std::move(done)), _patience(net_loop()) {}

std::shared_ptr<Dial> Dial::start(const std::string& host, int port, Done done) {
    std::shared_ptr<Dial> dial(new Dial(std::move(done)));
    look_up(host, port, [dial](const Places& places, bool last) { dial->add(places, last); });
    return dial;
}

void Dial::add(const Places& places, bool last) {
    _places.insert(_places.end(), places.begin(), places.end());
    _knows_all = last;
    if (_wants_more) {
        try_next();
    }
}

void Dial::try_next() {
    if (!_done) {
        return;
    }
    _wants_more = _next == _places.size();
    if (_wants_more) {
        // Running out of places is a failure only when no attempt is pending and the look-up has
        // ended; otherwise add() or tried() carries on from here.
        if (_trying.empty() && _knows_all) {
            finish(_places.empty() ? "no such host" : "no answer", Socket(net_loop()));
        }
        return;
    }
    auto socket = std::make_shared<Socket>(net_loop());
    _trying.push_back(socket);
    socket->async_connect(_places[_next++], [self = shared_from_this(), socket](const boost::system::error_code& e) {
        self->tried(socket, e);
    });
    // A new expiry cancels the wait before it, whose handler then gets an error and starts
    // nothing.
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
    // The winner must leave the list before finish() calls stop(), which closes every socket still
    // in it.
    std::erase(_trying, socket);
    if (error) {
        try_next();
    } else {
        finish({}, std::move(*socket));
    }
}

void Dial::finish(const std::string& problem, Socket socket) {
    // Moved out first, because stop() clears `_done`.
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
