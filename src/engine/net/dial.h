// Finds a host and connects to it, without ever holding up the frame.
#pragma once

#include "engine/net/look_up.h"

#include <boost/asio/steady_timer.hpp>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Dial : public std::enable_shared_from_this<Dial> {
public:
    using Socket = boost::asio::ip::tcp::socket;
    // Called once, with a connected socket or with what went wrong.
    using Done = std::function<void(const std::string& problem, Socket socket)>;

    static std::shared_ptr<Dial> start(const std::string& host, int port, Done done);
    // Gives up, without calling `done`.
    void stop();

private:
    explicit Dial(Done done);

    void add(const Places& places, bool last);
    void try_next();
    void tried(const std::shared_ptr<Socket>& socket, const boost::system::error_code& error);
    void finish(const std::string& problem, Socket socket);

    Done _done;
    Places _places;
    size_t _next = 0;
    bool _knows_all = false;  // there are no other places
    bool _wants_more = true;  // those that are known were tried, or are late
    std::vector<std::shared_ptr<Socket>> _trying;
    boost::asio::steady_timer _patience;
};

}  // namespace engine
