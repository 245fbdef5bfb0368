// Writes a file so that nobody ever finds half of it: under a temporary name beside it, renamed at the end.
// Until `commit` succeeded, a file that stood there before is untouched.
//
//     NewFile file(path);
//     file.write(part);
//     file.write(another);
//     bool good = file.commit();
//
// After the first failure everything else fails too, and the temporary file is gone.
#pragma once

#include "engine/files/descriptor.h"

#include <string>
#include <string_view>

namespace engine {

class NewFile {
public:
    static constexpr int FOR_EVERYONE = 0666;
    static constexpr int FOR_OWNER = 0600;

    // Missing folders are made. An empty path fails.
    explicit NewFile(std::string path, int rights = FOR_EVERYONE);
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;
    ~NewFile() { discard(); }

    explicit operator bool() const { return bool(_file); }
    bool write(std::string_view bytes);
    // Waits until the disk has it, so that a power cut can't leave an empty file. Slow: not for every slider step.
    bool flush();
    bool commit();
    void discard();

private:
    bool fail();

    std::string _path, _temporary;
    Descriptor _file;
};

}  // namespace engine
