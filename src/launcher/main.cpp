// Starts the game: finds the library that holds it, in a downloaded code pack or beside the program, loads it and hands
// over. Everything else is the game's.
#include "engine/files/folder.h"
#include "launcher/boot.h"
#include "launcher/build_settings.h"
#include "launcher/game_library.h"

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

// Null when there is no pack, or none that brings a game for this system.
RunGame downloaded_game(velkor::Boot& boot) {
    boot.start();
    if (boot.mounted.empty()) {
        return nullptr;
    }
    velkor::PackedGame game = velkor::load_packed_game(boot.pack_path());
    if (!game.trouble.empty()) {
        boot.reject(game.trouble);
    }
    return game.run;
}

}  // namespace

int main(int count, char** arguments) {
    std::string folder = own_folder(arguments[0]);
    engine::set_user_folder(velkor::home_folder());
    velkor::Boot boot(velkor::rules_of_this_build());
    RunGame run = downloaded_game(boot);
    if (!run) {
        run = velkor::load_game(folder + "/libgame.so");
    }
    if (!run) {
        return 1;
    }
    std::string pack = boot.pack_path();
    LaunchInfo info{
        .size = sizeof(LaunchInfo),
        .interface = GAME_INTERFACE,
        .argument_count = count,
        .arguments = arguments,
        .folder = folder.c_str(),
        .pack = pack.empty() ? nullptr : pack.c_str(),
        .status = boot.status.c_str(),
    };
    return run(&info);
}
