// "/str 10" in the chat spends free points: quicker than by the character's window.
#pragma once

#include "core/game_host.h"

#include <string_view>

namespace velkor {

class StatCommands {
public:
    explicit StatCommands(GameHost& game);

private:
    // Whether the line was one.
    bool take(std::string_view line);

    GameHost& _game;
};

}  // namespace velkor
