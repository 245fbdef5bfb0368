#include "engine/files/new_file.h"

#include "engine/base/log.h"

#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>

namespace engine {

// Another program of the same player may be writing the same file.
NewFile::NewFile(std::string path, int rights)
    : _path(std::move(path)), _temporary(_path + "." + std::to_string(getpid()) + ".tmp") {
    if (_path.empty()) {
        return;
    }
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(_path).parent_path(), ignored);
    // What a crash left there may belong to a link or have other rights: never write into it.
    unlink(_temporary.c_str());
    _file = Descriptor(_temporary, O_WRONLY | O_CREAT | O_EXCL, rights);
    if (!_file) {
        fail();
    }
}

bool NewFile::write(std::string_view bytes) { return _file && (_file.write(bytes) || fail()); }

bool NewFile::flush() { return _file && (_file.flush() || fail()); }

bool NewFile::commit() {
    if (!_file) {
        return false;
    }
    if (!_file.close() || std::rename(_temporary.c_str(), _path.c_str()) != 0) {
        int reason = errno;
        unlink(_temporary.c_str());
        errno = reason;
        return fail();
    }
    return true;
}

void NewFile::discard() {
    if (_file) {
        _file.close();
        unlink(_temporary.c_str());
    }
}

bool NewFile::fail() {
    log_warn("can't write " + _path + ": " + std::strerror(errno));
    discard();
    return false;
}

}  // namespace engine
