#include "engine/net/look_up.h"

#include "engine/net/loop.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>

#include <netdb.h>

#include <memory>
#include <system_error>
#include <thread>

namespace engine {
namespace {

namespace asio = boost::asio;

// Waits as long as the system's name service does, which can be half a minute.
Places look_up_now(const std::string& host, int port, int family) {
    addrinfo wanted{};
    wanted.ai_family = family;
    wanted.ai_socktype = SOCK_STREAM;
    // Addresses are only asked for where there is a network for them. The system then leaves out this machine itself.
    bool is_here = host == "localhost" || host.starts_with("127.");
    wanted.ai_flags = AI_NUMERICSERV | (is_here ? 0 : AI_ADDRCONFIG);
    addrinfo* found = nullptr;
    Places places;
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

void look_up(const std::string& host, int port, std::function<void(const Places& places, bool last)> found) {
    struct Question {
        std::function<void(const Places&, bool)> found;
        int unanswered = 2;

        void answer(const Places& places) { found(places, --unanswered == 0); }
    };
    auto question = std::make_shared<Question>(std::move(found));
    for (int family : {AF_INET, AF_INET6}) {
        auto job = [question, host, port, family]() mutable {
            Places places = look_up_now(host, port, family);
            // The last reference must go on the main thread.
            asio::post(net_loop(),
                       [question = std::move(question), places = std::move(places)] { question->answer(places); });
        };
        // A thread for each, as one that is stuck must not hold up the next.
        try {
            std::thread(std::move(job)).detach();
        } catch (const std::system_error&) {
            asio::post(net_loop(), [question] { question->answer({}); });
        }
    }
}

}  // namespace engine
