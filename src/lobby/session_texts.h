// What the player reads for the codes with which the server answers before the game.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace velkor {

// Why the connection was closed, as far as that says anything to players: what the code means, and what the server
// gave as its reason. Reasons that this program gave are for the log.
std::string close_text(int code, std::string_view reason);
std::string login_text(int64_t code);
std::string create_text(int64_t code);
std::string_view delete_text(std::string_view result);

}  // namespace velkor
