#include "assets/kit/sound_file.h"
#include "assets/kit/workshop.h"
#include "assets/sounds/effects.h"
#include "assets/sounds/music.h"

int main(int count, char** words) {
    using Folder = std::filesystem::path;
    auto save_song = [](const Folder& file, const sounds::Track& song) {
        assets::save_ogg(file, song.left(), song.right());
    };
    auto save_effects = [](const Folder& folder) {
        for (const sounds::Effect& effect : sounds::effects()) {
            assets::save_mp3(folder / "data/fx/sfx" / (std::string(effect.name) + ".mp3"), sounds::finished(effect));
        }
    };
    return assets::workshop(
        count, words,
        {{"login", [&](const Folder& folder) { save_song(folder / "data/bgm/login.ogg", sounds::evening_song()); }},
         {"mor12", [&](const Folder& folder) { save_song(folder / "data/bgm/mor12.ogg", sounds::walking_song()); }},
         {"effects", save_effects}});
}
