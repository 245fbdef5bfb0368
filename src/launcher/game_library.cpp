#include "launcher/game_library.h"

#include "engine/base/log.h"
#include "engine/files/pack.h"
#include "launcher/memory_file.h"

#include <dlfcn.h>

#include <algorithm>

namespace velkor {
namespace {

using namespace engine;

constexpr std::string_view LIBRARIES = "lib/";

#ifdef __ANDROID__
constexpr std::string_view SYSTEM = "android";
#else
constexpr std::string_view SYSTEM = "linux";
#endif

#if defined(__aarch64__)
constexpr std::string_view PROCESSOR = "aarch64";
#elif defined(__x86_64__)
constexpr std::string_view PROCESSOR = "x86_64";
#else
#error "Packs need a name for this processor."
#endif

// Without unpacking it to the disk, where it could be changed after it was verified.
RunGame load_from_memory(std::string_view library) {
    MemoryFile file;
    file.write(library);
    return file.seal() ? load_game(file.path()) : nullptr;
}

}  // namespace

RunGame load_game(const std::string& path) {
    void* library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    void* run = library ? dlsym(library, RUN_GAME_NAME) : nullptr;
    if (!run) {
        const char* reason = dlerror();
        log_warn("the game can't be loaded: " + std::string(reason ? reason : path));
    }
    return reinterpret_cast<RunGame>(run);
}

PackedGame load_packed_game(const std::string& path) {
    std::unique_ptr<const Pack> pack = Pack::open(path);
    if (!pack) {
        return {.trouble = "mount"};
    }
    const auto& entries = pack->entries();
    std::string wanted = packed_game_path();
    auto entry = std::find_if(entries.begin(), entries.end(), [&](const Pack::Entry& e) { return e.path == wanted; });
    if (entry == entries.end()) {
        return {};
    }
    std::optional<std::string> library = pack->read(*entry);
    RunGame run = library ? load_from_memory(*library) : nullptr;
    return {run, run ? "" : "library"};
}

std::string packed_game_path() {
    return std::string(LIBRARIES) + std::string(SYSTEM) + "-" + std::string(PROCESSOR) + "/libgame.so";
}

bool holds_library(const Pack& pack) {
    return std::any_of(pack.entries().begin(), pack.entries().end(),
                       [](const Pack::Entry& e) { return e.path.starts_with(LIBRARIES); });
}

}  // namespace velkor
