// The maps of the sample world.
#pragma once

#include <filesystem>

namespace maps {

void make_village(const std::filesystem::path& folder);
void make_forest(const std::filesystem::path& folder);
void make_power_plant(const std::filesystem::path& folder);
void make_samples(const std::filesystem::path& folder);

}  // namespace maps
