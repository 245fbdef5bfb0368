// Starts the game: finds the library that holds it, loads it and hands over. Everything else is the game's.
#include "module/interface.h"

#include <dlfcn.h>

#include <cstdio>
#include <filesystem>
#include <string>
#include <system_error>

namespace {

// Where the program lies, however it was started.
std::string own_folder(const char* called_as) {
    std::error_code error;
    auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    return (error ? std::filesystem::absolute(called_as, error) : program).parent_path().string();
}

}  // namespace

int main(int count, char** arguments) {
    std::string folder = own_folder(arguments[0]);
    std::string library = folder + "/libgame.so";
    void* handle = dlopen(library.c_str(), RTLD_NOW | RTLD_LOCAL);
    auto* run = handle ? reinterpret_cast<RunGame>(dlsym(handle, RUN_GAME_NAME)) : nullptr;
    if (!run) {
        std::fprintf(stderr, "The game can't be loaded: %s\n", dlerror());
        return 1;
    }
    LaunchInfo info{sizeof(LaunchInfo), GAME_INTERFACE, count, arguments, folder.c_str(), nullptr, nullptr};
    return run(&info);
}
