// Everything that lives in the sample world, and the things that lie and drive about in it.
#pragma once

#include <filesystem>

namespace beasts {

void make_base_stone(const std::filesystem::path& folder);
void make_beetle(const std::filesystem::path& folder);
void make_certifier(const std::filesystem::path& folder);
void make_chang(const std::filesystem::path& folder);
void make_coins(const std::filesystem::path& folder);
void make_drops(const std::filesystem::path& folder);
void make_fox(const std::filesystem::path& folder);
void make_frog(const std::filesystem::path& folder);
void make_lantern(const std::filesystem::path& folder);
void make_mailbox(const std::filesystem::path& folder);
void make_mushroom(const std::filesystem::path& folder);
void make_puff(const std::filesystem::path& folder);
void make_rooster(const std::filesystem::path& folder);
void make_scooter(const std::filesystem::path& folder);
void make_spirit(const std::filesystem::path& folder);
void make_stump(const std::filesystem::path& folder);

}  // namespace beasts
