// What the files of this room share: the queue in which sockets and timers report, emptied once a frame.
// Time-outs towards other machines run on the real clock, whatever the game's clock does meanwhile.
#pragma once

#include <cstddef>

namespace boost::asio {
class io_context;
}

namespace engine {

boost::asio::io_context& net_loop();
void poll_sockets();
void poll_transfers();

// What came in since the frame began. When it is more than anyone should have to digest at once, the rest waits in
// the sockets for the next frame, and a flood can't hold up this one for ever.
inline size_t taken_in_this_frame = 0;
constexpr size_t MAX_TAKEN_IN_A_FRAME = 8 << 20;

// Counts as one for as long as it lives.
class Counted {
public:
    explicit Counted(int& counter) : _counter(counter) { ++_counter; }
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;
    ~Counted() { --_counter; }

private:
    int& _counter;
};
inline int open_connections = 0;
inline int ending_connections = 0;

}  // namespace engine
