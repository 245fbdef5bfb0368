// The skills on the player's pages, as the bot uses them: quietly, since it looks by itself for what can be done.
//
//     if (std::optional<BotSkill> skill = bot_skill(game, 0, 3); skill && skill->ready) cast(game, skill->key);
#pragma once

#include "core/game_host.h"

#include <optional>
#include <string>

namespace velkor {

struct BotSkill {
    std::string key;
    std::string name;
    bool ready = false;  // not without a world
    bool enemy = true;   // it is cast at enemies
    int64_t tar = 1;     // 0 works around the character...
    float apply = 0;     // ... so far
};

// None for a place without a skill that could be used.
std::optional<BotSkill> bot_skill(GameHost& game, int page, int place);
// False when the world refused it.
bool cast(GameHost& game, const std::string& key);

}  // namespace velkor
