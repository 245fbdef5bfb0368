// What the server says about the player's own character.
//
//     int64_t level = integer(own_character.me, "level", 1);
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

namespace velkor {

using namespace engine;

class OwnCharacter {
public:
    explicit OwnCharacter(Dispatcher& dispatcher);
    OwnCharacter(const OwnCharacter&) = delete;
    OwnCharacter& operator=(const OwnCharacter&) = delete;

    // The record of the message "me"; empty before the first. It stays when the player leaves the world.
    Record me;

    // The character's number in the account, as in the list of characters; -1 before there is one.
    int64_t cha() const;

    Event<> arrived;  // with a new record: the way into the world begins

private:
    Life _life;
};

}  // namespace velkor
