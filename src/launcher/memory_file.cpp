#include "launcher/memory_file.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <utility>

namespace velkor {

MemoryFile::MemoryFile() : _number(memfd_create("velkor", MFD_CLOEXEC | MFD_ALLOW_SEALING)), _whole(_number >= 0) {}

MemoryFile::MemoryFile(MemoryFile&& o) noexcept : _number(std::exchange(o._number, -1)), _whole(o._whole) {}

MemoryFile& MemoryFile::operator=(MemoryFile&& o) noexcept {
    std::swap(_number, o._number);
    std::swap(_whole, o._whole);
    return *this;
}

MemoryFile::~MemoryFile() {
    if (_number >= 0) {
        close(_number);
    }
}

bool MemoryFile::write(std::string_view bytes) {
    while (_whole && !bytes.empty()) {
        ssize_t count = ::write(_number, bytes.data(), bytes.size());
        _whole = count > 0;
        bytes.remove_prefix(_whole ? size_t(count) : 0);
    }
    return _whole;
}

bool MemoryFile::seal() {
    constexpr int ALL = F_SEAL_SHRINK | F_SEAL_GROW | F_SEAL_WRITE | F_SEAL_SEAL;
    return _whole && fcntl(_number, F_ADD_SEALS, ALL) == 0;
}

std::string MemoryFile::path() const { return "/proc/self/fd/" + std::to_string(_number); }

}  // namespace velkor
