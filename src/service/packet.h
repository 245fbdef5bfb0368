// A packet of the game's servers which the gateway passed on whole. It holds bytes, or for newer ones a list of values.
//
//     game.part<Relayed>().on(_life, "NET_MSG_CTF_READY_AC", this, &BaseWar::open);
//
//     void BaseWar::open(const Packet& p) {
//         _start = p.heard + 60 * u32_at(p.bytes, 12);          // places count from the first byte, header included
//         if (p.live) say("...");
//     }
//
// Past its end all is 0 or empty (engine/base/bytes.h), and only whole records count:
//
//     for (std::string_view r : records(p.bytes, 16, 104, u32_at(p.bytes, 12), 20)) kills += u32_at(r, 0);
#pragma once

#include "engine/base/bytes.h"
#include "engine/base/math.h"
#include "engine/base/value.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

struct Packet {
    // Of a "sys" message, which it must not outlive.
    explicit Packet(const Value& m);

    std::string_view name;
    std::string bytes;
    const Value& body;   // what it held, if it isn't made of bytes ...
    const List& values;  // ... which nearly always is a list
    bool live;           // false when it was asked for again: then it only says how things stand
    bool news;           // nobody has heard it yet; also true for one that was asked for again and is heard first now
    double heard;        // when it came live, by `unix_time()`; what it says is left was left then
};

// A place of the server, if all of it is there and it can be one.
std::optional<Vec3> place_at(std::string_view bytes, size_t at);
// A text of a fixed width, in TIS-620.
std::string text_at(std::string_view bytes, size_t at, size_t width = std::string_view::npos);
// A text among the values of a packet: it may still be bytes.
std::string packet_text(const Value& v);
// Some scripts write 1 for it.
inline bool packet_truth(const Value& v) { return as_truth(v) || as_real(v) != 0; }

// As many as there are of so many bytes each, at most `most`, however many the packet says that it holds. Some servers
// leave out the last `may_miss` bytes of the last one.
std::vector<std::string_view> records(std::string_view bytes, size_t at, size_t width, size_t count, size_t most,
                                      size_t may_miss = 0);

}  // namespace velkor
