#include "engine/net/net.h"

#include "engine/base/time.h"
#include "engine/net/loop.h"

#include <boost/asio/io_context.hpp>

#include <chrono>
#include <thread>

namespace engine {

boost::asio::io_context& net_loop() {
    // Never destroyed: a look-up of a name may still be under way when the program ends.
    static auto* loop = new boost::asio::io_context;
    return *loop;
}

void poll_sockets() {
    net_loop().restart();
    taken_in_this_frame = 0;
    while (taken_in_this_frame < MAX_TAKEN_IN_A_FRAME && net_loop().poll_one() > 0) {
    }
}

void poll_net() {
    // A listener may run frames of its own.
    static bool polling = false;
    if (polling) {
        return;
    }
    polling = true;
    poll_sockets();
    poll_transfers();
    polling = false;
}

bool any_connection_open() { return open_connections > 0; }

void finish_net(double longest) {
    double end = real_now() + longest;
    while (ending_connections > 0 && real_now() < end) {
        poll_net();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

}  // namespace engine
