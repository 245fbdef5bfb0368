#include "engine/files/file_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

bool FileLock::take() {
    if (held()) {
        return true;
    }
    int file = open(_path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    struct stat mine, there;
    // Who had it has taken its file away: another one may hold the next file of that name.
    bool ours = file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0 && fstat(file, &mine) == 0 &&
                stat(_path.c_str(), &there) == 0 && mine.st_ino == there.st_ino;
    if (ours) {
        _file = file;
    } else if (file >= 0) {
        close(file);
    }
    return ours;
}

FileLock::~FileLock() {
    if (held()) {
        unlink(_path.c_str());
        close(_file);
    }
}

}  // namespace engine
