#include "engine/base/message_memory.h"

#include <sanitizer/asan_interface.h>
#include <sys/mman.h>

#include <algorithm>
#include <cstdlib>
#include <new>
#include <vector>

namespace engine {

// Hands out its blocks from the front to the back and takes nothing back until all of it is cleared.
class MessageMemory::Buffer final : public boost::json::memory_resource {
public:
    Buffer() {
        _blocks.emplace_back(SMALLEST);
        use(0);
    }

    void clear() {
        _quiet_frames = _current == 0 ? _quiet_frames + 1 : 0;
        if (_quiet_frames > MAX_QUIET_FRAMES) {
            _blocks.erase(_blocks.begin() + 1, _blocks.end());
        }
        for (Block& block : _blocks) {
            ASAN_POISON_MEMORY_REGION(block.memory.get(), block.size);
        }
        use(0);
    }

private:
    static constexpr size_t SMALLEST = 256 << 10;
    static constexpr size_t LARGE_PAGE = 2 << 20;
    // The messages of a map change take tens of megabytes, which a phone wants back soon after.
    static constexpr int MAX_QUIET_FRAMES = 600;

    struct Free {
        void operator()(char* memory) const { std::free(memory); }
    };
    struct Block {
        explicit Block(size_t s) : memory(static_cast<char*>(std::aligned_alloc(std::min(s, LARGE_PAGE), s))), size(s) {
            if (!memory) {
                throw std::bad_alloc();
            }
            // The first touch of ten thousand small pages takes longer than all the parsing.
            madvise(memory.get(), size, MADV_HUGEPAGE);
            ASAN_POISON_MEMORY_REGION(memory.get(), size);
        }
        std::unique_ptr<char, Free> memory;
        size_t size;
    };

    void* do_allocate(size_t size, size_t alignment) override {
        size_t start = (_used + alignment - 1) & ~(alignment - 1);
        while (start + size > _size) [[unlikely]] {
            next_block(size);
            start = 0;
        }
        _used = start + size;
        char* place = _memory + start;
        ASAN_UNPOISON_MEMORY_REGION(place, size);
        return place;
    }
    void do_deallocate(void*, size_t, size_t) override {}
    bool do_is_equal(const memory_resource& other) const noexcept override { return this == &other; }

    void next_block(size_t needed) {
        if (++_current == _blocks.size()) {
            size_t size = std::max(needed, _blocks.back().size * 2);
            _blocks.emplace_back((size + LARGE_PAGE - 1) / LARGE_PAGE * LARGE_PAGE);
        }
        use(_current);
    }
    void use(size_t block) {
        _current = block;
        _memory = _blocks[block].memory.get();
        _size = _blocks[block].size;
        _used = 0;
    }

    std::vector<Block> _blocks;
    size_t _current = 0;
    char* _memory = nullptr;  // of the current block
    size_t _size = 0, _used = 0;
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
