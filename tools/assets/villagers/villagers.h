// Those who live in the village, and the hermit in the forest.
#pragma once

#include <filesystem>

namespace villagers {

// Each of these builds one character into the given folder. Those for the tailor and the teacher
// dress a Villager, record its motions and save it as a .glb file under data/crow, so calls don't
// depend on each other.
void make_cook(const std::filesystem::path& folder);
void make_fisher(const std::filesystem::path& folder);
void make_guard(const std::filesystem::path& folder);
void make_headman(const std::filesystem::path& folder);
void make_herbalist(const std::filesystem::path& folder);
void make_hermit(const std::filesystem::path& folder);
void make_keeper(const std::filesystem::path& folder);
void make_kite_girl(const std::filesystem::path& folder);
void make_pet_keeper(const std::filesystem::path& folder);
void make_smith(const std::filesystem::path& folder);
void make_tailor(const std::filesystem::path& folder);
void make_teacher(const std::filesystem::path& folder);

}  // namespace villagers
