// Those who live in the village, and the hermit in the forest.
#pragma once

#include <filesystem>

namespace villagers {

void make_headman(const std::filesystem::path& folder);

}  // namespace villagers
