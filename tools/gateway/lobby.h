// From the open line to the chosen character: the queue, the channels, the second password, the characters.
#pragma once

#include "engine/base/event.h"
#include "gateway/player.h"

namespace gateway {

class Gateway;

// Whether players may hit each other there.
bool has_player_fights(int64_t channel);

class Lobby {
public:
    explicit Lobby(Gateway& gateway);

private:
    Task<> let_in(Player& player);
    void pick(Player& player, const Value& command);
    void log_in(Player& player);

    void create(Player& player, const Value& command);
    void remove(Player& player, const Value& command);
    void join(Player& player, const Value& command);
    bool right_password(Player& player, std::string_view pass2);

    Gateway& _gateway;
    Life _life;
};

}  // namespace gateway
