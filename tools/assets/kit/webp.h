// Picture files as the game likes them: small, and with opacity.
//
//     save_webp(folder / "ui/coin.webp", painting.image());
#pragma once

#include "engine/render/image.h"

#include <filesystem>

namespace assets {

// Quality goes from 0 to 100, where 100 keeps every pixel as it is. Makes the folder; the program ends when it can't.
void save_webp(const std::filesystem::path& file, const engine::Image& image, float quality = 90);

}  // namespace assets
