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
    // How much of it isn't here yet.
    int64_t missing() const;
};

enum class Fetched {
    WHOLE,
    FAILED,    // after several attempts; what came is kept
    NO_SPACE,  // or the file can't be written for another reason
    GONE,      // the server has no such file any more
};

// `on_bytes` hears how much of the file is here. Several files may be fetched at once, but none twice.
Task<Fetched> fetch(FileToFetch file, std::function<void(int64_t)> on_bytes = nullptr);

}  // namespace velkor
