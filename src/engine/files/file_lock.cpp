#include "engine/files/file_lock.h"

#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

namespace engine {
namespace {

bool another_has(int file) {
    if (flock(file, LOCK_EX | LOCK_NB) != 0) {
        return errno == EWOULDBLOCK;
    }
    // Who had it has taken its file away: another one may hold the next file of that name.
    struct stat mine;
    return fstat(file, &mine) == 0 && mine.st_nlink == 0;
}

}  // namespace

bool FileLock::take() {
    if (!_taken) {
        _file = Descriptor(_path, O_RDWR | O_CREAT, 0600);
        _taken = !_file || !another_has(_file.number());
    }
    return _taken;
}

FileLock::~FileLock() {
    if (_taken && _file) {
        unlink(_path.c_str());
    }
}

}  // namespace engine
