// What all connections have in common: their place in the frame, whom they trust, and how they fail.
//
// Web sockets (websocket.h), requests (http_request.h) and downloads (http_download.h) run on the main thread and
// do their work within `poll_net`, so their events arrive at one point of the frame. Nothing here ever blocks.
// Certificates and host names are always checked.
#pragma once

#include <string_view>

namespace engine {

// The numbers are shown to players, who read them out to support: never change one.
enum class NetError {
    NONE = 0,
    BUSY = 1,           // this object has a request under way
    BAD_ADDRESS = 2,    // malformed, or of a kind that isn't allowed here
    BAD_HEADER = 3,     // a header that would break the request
    NO_CONNECTION = 4,  // no such name, or nobody answers there
    NOT_TRUSTED = 5,    // the certificate is not for this host, or nobody we know vouches for it
    TIMED_OUT = 6,
    CUT_OFF = 7,  // the connection broke, or what came over it made no sense
    TOO_LARGE = 8,
    REFUSED = 9,  // a status that says no
};

// Called by the main loop once a frame.
void poll_net();
// While this is true the clock must not run faster than the world outside.
bool any_connection_open();
// For leaving: a last word and a goodbye may still be under way. Waits no longer than so many real seconds.
void finish_net(double longest = 1.0);

// Certificates to trust besides those of the system, as PEM text: the roots that a phone doesn't give us, or the
// one of a practice server. False when the text holds none.
bool trust_certificates(std::string_view pem);

}  // namespace engine
