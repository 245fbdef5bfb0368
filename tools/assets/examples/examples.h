/*
 * Declares the makers of the example models, each given its target folder.
 */
#pragma once

#include <filesystem>

namespace assets {

void make_garden(const std::filesystem::path& folder);
void make_lantern(const std::filesystem::path& folder);
void make_puff(const std::filesystem::path& folder);

}  // namespace assets
