// Someone who is connected, from the moment the line opens until it ends.
//
//     player.say({{"t", "money"}, {"money", 120}});
//     player.life.start(heal_slowly(player));          // ends with the connection
#pragma once

#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "gateway/accounts.h"
#include "gateway/line.h"

#include <cstdint>
#include <deque>
#include <string_view>

namespace gateway {

class Player : public Tracked {
public:
    enum class Stage { WAITING, PICKING, CHOOSING, PLAYING };

    Player(Account& whose, std::unique_ptr<WebSocket> socket, Trouble trouble)
        : account(whose), line(std::move(socket), std::move(trouble)) {}

    void say(const Value& event) {
        constexpr size_t MOST = 100;
        if (knows_all && text(event, "t") != "gateout") {
            return;
        }
        // Creatures that were called say more than all others, and nothing that matters later.
        bool matters = text(event, "t") == "sys" && text(event, "name").find("SUMMON") == std::string_view::npos;
        if (matters) {
            _relayed.push_back(event);
            if (_relayed.size() > MOST) {
                _relayed.pop_front();
            }
        }
        line.say(event);
    }
    // The last packets of the game's servers once more, in their order.
    void replay() {
        for (const Value& packet : _relayed) {
            Record again = packet.as_object();
            again["replay"] = true;
            line.say(again);
        }
    }

    Account& account;
    Line line;
    Stage stage = Stage::WAITING;
    int64_t channel = -1;  // the wished one, then the one where the player is
    bool picks = false;    // wants to be asked for the channel
    bool said_goodbye = false;
    bool is_new = true;      // wasn't in the world yet, or missed what was said there
    bool knows_all = false;  // for the moment: nothing is said but that he is taken elsewhere
    int wrong_passwords = 0;
    Record* character = nullptr;  // while playing; one of the account's
    Life life;

private:
    std::deque<Value> _relayed;
};

}  // namespace gateway
