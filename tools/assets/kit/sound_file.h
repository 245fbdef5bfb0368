// Sound files as the game plays them. Values go from -1 to 1, at 44,100 a second.
//
//     save_ogg(folder / "data/bgm/login.ogg", left, right);     // music
//     save_mp3(folder / "data/fx/sfx/cast.mp3", knock);         // what sounds at a place in the world
#pragma once

#include <filesystem>
#include <vector>

namespace assets {

// Both make the folder, and end the program when they can't write.
void save_ogg(const std::filesystem::path& file, const std::vector<float>& left, const std::vector<float>& right);
void save_mp3(const std::filesystem::path& file, const std::vector<float>& values);

}  // namespace assets
