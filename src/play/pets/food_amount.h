// How much a portion of pet food fills, as far as its texts say so: "อาหารกระป๋อง 30%".
#pragma once

#include <optional>
#include <string_view>

namespace velkor {

// From 1 to 100.
std::optional<int> percent_in_name(std::string_view name);
// Behind the word for "full"; other numbers there mean other things.
std::optional<int> percent_in_description(std::string_view description);

}  // namespace velkor
