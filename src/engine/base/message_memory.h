// Memory for the messages of one frame. A buffer that is kept saves a third of the time of parsing.
//
//     memory.clear();                                    // first thing in a frame: the last one's messages are gone
//     while (auto frame = socket.next()) {
//         if (auto message = memory.parse(*frame)) received(*message);
//     }
//
// The values, and plain copies of them, live until `clear`; who needs one for longer says `keep(v)`. In sanitizer
// builds every later look at them is reported.
#pragma once

#include "engine/base/value.h"

#include <memory>

namespace engine {

class MessageMemory {
public:
    MessageMemory();
    ~MessageMemory();

    std::optional<Value> parse(std::string_view json);
    void clear();

private:
    class Buffer;
    std::unique_ptr<Buffer> _buffer;
};

}  // namespace engine
