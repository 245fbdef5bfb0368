// Plain lines on standard output. Never hand a password, a token or a player's letter to them.
#pragma once

#include <string_view>

namespace engine {

void log_info(std::string_view line);
void log_warn(std::string_view line);

}  // namespace engine
