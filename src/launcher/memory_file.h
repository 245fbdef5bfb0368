// A file that lies in memory alone and that nobody can change any more once it is sealed, so what was verified of it
// stays verified.
//
//     MemoryFile copy;
//     copy.write(bytes);
//     if (copy.seal()) load_game(copy.path());
#pragma once

#include <string>
#include <string_view>

namespace velkor {

class MemoryFile {
public:
    MemoryFile();
    MemoryFile(MemoryFile&& o) noexcept;
    MemoryFile& operator=(MemoryFile&& o) noexcept;
    ~MemoryFile();

    bool write(std::string_view bytes);
    // False when something before it failed, too.
    bool seal();
    // Good in this process, as long as the object lives.
    std::string path() const;

private:
    int _number = -1;
    bool _whole = true;
};

}  // namespace velkor
