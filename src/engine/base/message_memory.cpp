#include "engine/base/message_memory.h"

#include <sanitizer/asan_interface.h>

#include <algorithm>
#include <vector>

namespace engine {

// Hands out its blocks from the front to the back and takes nothing back until all of it is cleared.
class MessageMemory::Buffer final : public boost::json::memory_resource {
public:
    Buffer() { renew(SMALLEST); }

    void clear() {
        size_t used = _full + _used;
        _quiet_frames = used * 8 < _size ? _quiet_frames + 1 : 0;
        if (_blocks.size() > 1) {
            // One block that would have held everything.
            renew(used + used / 4);
        } else if (_quiet_frames > MAX_QUIET_FRAMES && _size > SMALLEST) {
            renew(SMALLEST);
        }
        ASAN_POISON_MEMORY_REGION(_blocks.back().get(), _size);
        _full = _used = 0;
    }

private:
    static constexpr size_t SMALLEST = 256 << 10;
    // The messages of a map change take tens of megabytes, which a phone wants back soon after.
    static constexpr int MAX_QUIET_FRAMES = 600;

    void* do_allocate(size_t size, size_t alignment) override {
        size_t start = (_used + alignment - 1) / alignment * alignment;
        if (start + size > _size) {
            _full += _used;
            add_block(std::max(size, _size * 2));
            start = 0;
        }
        _used = start + size;
        char* place = _blocks.back().get() + start;
        ASAN_UNPOISON_MEMORY_REGION(place, size);
        return place;
    }
    void do_deallocate(void*, size_t, size_t) override {}
    bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }

    void renew(size_t size) {
        _blocks.clear();
        add_block(size);
    }
    void add_block(size_t size) {
        _blocks.emplace_back(new char[size]);
        _size = size;
        _used = 0;
        ASAN_POISON_MEMORY_REGION(_blocks.back().get(), size);
    }

    std::vector<std::unique_ptr<char[]>> _blocks;
    size_t _size = 0;  // of the last block
    size_t _used = 0;  // in the last block
    size_t _full = 0;  // in those before it
    int _quiet_frames = 0;
};

}  // namespace engine

// Values in such memory need no destructors.
template <>
struct boost::json::is_deallocate_trivial<engine::MessageMemory::Buffer> {
    static constexpr bool value = true;
};

namespace engine {

MessageMemory::MessageMemory() : _buffer(std::make_unique<Buffer>()) {}
MessageMemory::~MessageMemory() = default;

std::optional<Value> MessageMemory::parse(std::string_view json) { return parse_json(json, _buffer.get()); }
void MessageMemory::clear() { _buffer->clear(); }

}  // namespace engine
