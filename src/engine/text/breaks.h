// Finds the places where a line may end. For the files of this room only.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

struct ShapedSign;

// Marks the signs of a text that may begin a line.
void find_breaks(std::u32string_view codes, std::vector<ShapedSign>& signs);

}  // namespace engine
