// What the player reads for the codes with which the server answers before the game.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace velkor {

// Why the connection was closed; empty for codes that say nothing to players.
std::string_view close_text(int code);
std::string login_text(int64_t code);
std::string create_text(int64_t code);
std::string_view delete_text(std::string_view result);

}  // namespace velkor
