// What the server says about the player's own character.
//
//     int64_t level = integer(own_character.me, "level", 1);
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

namespace velkor {

using namespace engine;

class Tables;

class OwnCharacter {
public:
    OwnCharacter(Dispatcher& dispatcher, const Tables& tables);
    OwnCharacter(const OwnCharacter&) = delete;
    OwnCharacter& operator=(const OwnCharacter&) = delete;

    // The record of the message "me", changed by what comes later; empty before the first. It stays when the player
    // leaves the world.
    Record me;

    // As the session names it in the list of characters; -1 before there is one.
    int64_t id() const;

    Event<> arrived;  // a new record: the way into the world begins

private:
    void exp_max();

    const Tables& _tables;
    Life _life;
};

}  // namespace velkor
