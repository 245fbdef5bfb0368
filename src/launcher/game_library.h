// The game library, as the launcher loads it: packaged beside the program, or out of a code pack, where it lies as
// `lib/<system>-<processor>/libgame.so`.
//
//     PackedGame game = load_packed_game(boot.pack_path());
//     if (!game.trouble.empty()) boot.reject(game.trouble);
//     RunGame run = game.run ? game.run : load_game(folder + "/libgame.so");
#pragma once

#include "engine/files/pack.h"
#include "launcher/interface.h"

#include <string>
#include <string_view>

namespace velkor {

// Null, and a line in the log, when it can't be loaded.
RunGame load_game(const std::string& path);

struct PackedGame {
    // Null when the pack has none for this system: then it goes with the packaged one.
    RunGame run = nullptr;
    // Why the pack is of no use. Its files belong to its library, so without that they don't count either.
    std::string_view trouble;
};

PackedGame load_packed_game(const std::string& pack);

// "lib/linux-x86_64/libgame.so"
std::string packed_game_path();
// Does a pack have a library for any system?
bool holds_library(const engine::Pack& pack);

}  // namespace velkor
