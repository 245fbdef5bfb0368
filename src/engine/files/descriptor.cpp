#include "engine/files/descriptor.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <utility>

namespace engine {

Descriptor::Descriptor(const std::string& path, int flags, int rights)
    : _number(path.empty() ? -1 : ::open(path.c_str(), flags | O_CLOEXEC, rights)) {}

Descriptor::Descriptor(Descriptor&& o) noexcept : _number(std::exchange(o._number, -1)) {}

Descriptor& Descriptor::operator=(Descriptor&& o) noexcept {
    std::swap(_number, o._number);
    return *this;
}

int64_t Descriptor::size() const {
    struct stat facts;
    if (_number < 0 || fstat(_number, &facts) != 0 || !S_ISREG(facts.st_mode)) {
        return -1;
    }
    return facts.st_size;
}

size_t Descriptor::read(char* to, size_t size, uint64_t from) const {
    size_t done = 0;
    while (done < size) {
        ssize_t got = pread(_number, to + done, size - done, off_t(from + done));
        if (got < 0 && errno == EINTR) {
            continue;
        }
        if (got <= 0) {
            break;
        }
        done += size_t(got);
    }
    return done;
}

std::optional<std::string> Descriptor::read_whole() const {
    int64_t length = size();
    if (length < 0 || length > LARGEST_READ) {
        return {};
    }
    std::string bytes(size_t(length), '\0');
    if (read(bytes.data(), bytes.size(), 0) != bytes.size()) {
        return {};
    }
    return bytes;
}

bool Descriptor::write(std::string_view bytes) {
    while (!bytes.empty()) {
        ssize_t written = ::write(_number, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) {
            continue;
        }
        if (written <= 0) {
            return false;
        }
        bytes.remove_prefix(size_t(written));
    }
    return true;
}

bool Descriptor::flush() { return _number >= 0 && fsync(_number) == 0; }

bool Descriptor::close() {
    int number = std::exchange(_number, -1);
    return number < 0 || ::close(number) == 0;
}

}  // namespace engine
