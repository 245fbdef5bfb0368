// Held by one program at a time. The system lets go of it when that one ends, however it ends.
//
//     FileLock alone(folder.path("maps.lock"));
//     if (alone.take()) change_what_all_share();
#pragma once

#include <string>

namespace engine {

class FileLock {
public:
    explicit FileLock(std::string path) : _path(std::move(path)) {}
    FileLock(const FileLock&) = delete;
    ~FileLock();

    // False while another one has it; never waits.
    bool take();
    bool held() const { return _file >= 0; }

private:
    std::string _path;
    int _file = -1;
};

}  // namespace engine
