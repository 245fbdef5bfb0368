// What players write to each other.
//
//     chat.chat_send("/p รอด้วย");                             // as it was typed
//     chat.whisper_to("สายฝน");                                // the player only has to go on
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class Notices;
class OwnCharacter;
class Party;
class Phone;
struct CurrentWorld;

class Chat {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        const CurrentWorld& now;
        const OwnCharacter& own_character;
        const Party& party;
        Notices& notices;
    };
    explicit Chat(const Neighbours& neighbours);
    Chat(const Chat&) = delete;
    Chat& operator=(const Chat&) = delete;

    void build(Phone& phone) { _phone = &phone; }

    void chat_send(std::string_view line);
    void whisper_to(std::string_view name);

    // Another character has come, who has heard nothing of all this.
    void forget();

    std::string last_whisper;  // who whispered to the player

    // Somebody in the world says something to those around: the name, the text, and whether a game master speaks.
    Event<const std::string&, const std::string&, bool> spoken;

private:
    void hear(const Value& m);
    bool is_game_master() const;

    Neighbours _at;
    Phone* _phone = nullptr;
    Life _life;
};

}  // namespace velkor
