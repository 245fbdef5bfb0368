// An open file that closes itself, with reads and writes that go on until everything was moved.
// Only for the files of this room.
#pragma once

#include <fcntl.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Larger files aren't read whole: a broken or hostile one must not take all memory.
constexpr int64_t LARGEST_READ = 256 << 20;

class Descriptor {
public:
    Descriptor() = default;
    Descriptor(const std::string& path, int flags, int rights = 0);
    Descriptor(Descriptor&& o) noexcept;
    Descriptor& operator=(Descriptor&& o) noexcept;
    ~Descriptor() { close(); }

    explicit operator bool() const { return _number >= 0; }
    int number() const { return _number; }
    // -1 for what is not an ordinary file: folders, pipes and devices have no length to rely on.
    int64_t size() const;

    // Fewer bytes than asked for only at the end of the file or when it can't be read. Safe from any thread.
    size_t read(char* to, size_t size, uint64_t from) const;
    // Up to LARGEST_READ bytes.
    std::optional<std::string> read_whole() const;
    bool write(std::string_view bytes);
    // Waits until the disk has it.
    bool flush();
    // Some file systems report a full disk only here.
    bool close();

private:
    int _number = -1;
};

}  // namespace engine
