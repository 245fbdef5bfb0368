// Held by one program at a time. The system lets go of it when that one ends, however it ends.
//
//     FileLock alone(folder.path("maps.lock"));
//     if (alone.take()) change_what_all_share();
#pragma once

#include "engine/files/descriptor.h"

#include <string>

namespace engine {

class FileLock {
public:
    explicit FileLock(std::string path) : _path(std::move(path)) {}
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;
    ~FileLock();

    // False while another one has it; never waits. Where no such file can be made nobody else has it either.
    bool take();

private:
    std::string _path;
    Descriptor _file;
    bool _taken = false;
};

}  // namespace engine
