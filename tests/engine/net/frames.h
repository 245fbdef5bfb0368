// A main loop for tests, with a server of our own in it.
#pragma once

#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/net/net.h"
#include "engine/net/server.h"

#include <chrono>
#include <string>
#include <thread>

namespace engine {

inline void run_frame() {
    step_clock(1.0 / 60);
    poll_net();
    Timers::main().run();
}

// False when it hasn't come true for so long that it never will.
template <class Condition>
bool run_until(Condition condition) {
    double end = real_now() + 30;
    while (!condition()) {
        if (real_now() > end) {
            return false;
        }
        run_frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

inline const Certificate& trusted_certificate() {
    static const Certificate certificate = [] {
        Certificate made = make_certificate({"localhost", "127.0.0.1"});
        trust_certificates(made.text);
        return made;
    }();
    return certificate;
}

struct TestServer : Server {
    explicit TestServer(const Certificate& certificate = trusted_certificate()) { listen(certificate); }

    std::string address(std::string_view scheme, std::string_view target = "/") const {
        return std::string(scheme) + "://localhost:" + std::to_string(port()) + std::string(target);
    }
};

// Bytes that look like chance and are always the same.
inline std::string noise(size_t size) {
    std::string bytes(size, 0);
    uint32_t state = 1;
    for (char& c : bytes) {
        state = state * 1664525 + 1013904223;
        c = char(state >> 24);
    }
    return bytes;
}

}  // namespace engine
