// The texts of the lobby, from `ui/lobby/text.json`: each key has a list of them.
//
//     std::string title = lobby_text("SELECT_SERVER", 0, "เลือกเซิร์ฟเวอร์");
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace velkor {

// `otherwise` when there is none, or an empty one.
std::string lobby_text(std::string_view key, size_t index = 0, std::string_view otherwise = {});

}  // namespace velkor
