// Fetches one large file into a folder, through whatever a phone's network does meanwhile.
//
//     Fetched result = co_await fetch({.folder = packs, .name = "maps.pck", .address = address,
//                                      .size = 7'000'000, .sha256 = digest}, [](int64_t have) { show(have); });
//
// What has come lies in "maps.pck.part", also over a restart, and the next attempt goes on from there. The file takes
// its own name only when its length and digest are right; until then an older one of that name stays as it was.
#pragma once

#include "engine/base/flow.h"
#include "engine/files/folder.h"

#include <cstdint>
#include <functional>
#include <string>

namespace velkor {

using namespace engine;

// What downloads call themselves to the server.
constexpr const char* DOWNLOAD_AGENT = "VELKOR-App";

struct FileToFetch {
    Folder folder;
    std::string name;
    std::string address;
    int64_t size = 0;
    std::string sha256;  // in lower-case hexadecimal digits

    std::string part() const { return name + ".part"; }
    // Where the whole file goes that comes from its beginning again, as long as nobody knows whether it is the file.
    std::string anew() const { return name + ".chunk"; }
    // How much of it is here, and how much isn't yet.
    int64_t have() const;
    int64_t missing() const;
};

// What a download leaves free for everything else on the device.
constexpr int64_t HEADROOM = 64 << 20;

enum class Fetched {
    WHOLE,
    FAILED,    // after several attempts that brought nothing; what came is kept
    WRONG,     // the server has another file than the promised one
    NO_SPACE,  // or the file can't be written for another reason
    GONE,      // the server has no such file any more
};

struct Patience {
    int attempts = 6;      // in a row without getting any further
    double longest = 1e9;  // seconds for each
};

// `on_bytes` hears how much of the file is here. Several files may be fetched at once; of one file only the first
// fetches, also when another program does, and the others wait for it.
Task<Fetched> fetch(FileToFetch file, std::function<void(int64_t)> on_bytes = nullptr, Patience patience = {});

}  // namespace velkor
