// What players write to each other.
//
//     chat.chat_send("/p รอด้วย");                             // as it was typed
//     chat.whisper_to("สายฝน");                                // the player only has to go on
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

class Notices;
class OwnCharacter;
class Party;
class Phone;
struct CurrentWorld;

// Items in what players write. The chat itself knows only where in a line they stand: records with "s" and "e", the
// first character and the one behind the last, and the item as "it".
struct ChatLinks {
    struct Taken {
        List sent;   // as the server wants them
        List shown;  // for the player's own line
    };
    // Those in a text that is about to be sent.
    std::function<Taken(const std::string& text)> take;
    // Remembers them under the name of who wrote them, and gives what a ChatLine keeps.
    std::function<List(const List& links, const std::string& sender)> wrap;
    // One was tapped, with what `ChatSheet::link_fmt` wrote for it.
    std::function<void(std::string_view meta)> open;
};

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

    // False when it stays here, and the player was told why.
    bool chat_send(std::string_view line);
    void whisper_to(std::string_view name);
    // A line that others have for the chat, of one of the kinds of a ChatLine.
    void add(std::string line, std::string kind);

    // Another character has come, who has heard nothing of all this.
    void forget();

    std::string last_whisper;  // who whispered to the player

    // Asked in their order whether a typed line is a command for them. Then nobody hears it.
    std::vector<std::function<bool(std::string_view line)>> takers;
    ChatLinks links;
    std::function<bool()> has_club;  // set by whoever keeps the own club

    // It wants to be seen: whatever lies over it makes way.
    Event<> opens;
    // Somebody in the world says something to those around: the name, the text, and whether a game master speaks.
    Event<const std::string&, const std::string&, bool> spoken;

private:
    void hear(const Value& m);
    void write(const std::string& begin, const std::string& said, std::string_view kind, const List& found,
               const std::string& sender, const std::string& whispers_with);
    bool is_game_master() const;

    Neighbours _at;
    Phone* _phone = nullptr;
    Life _life;
};

}  // namespace velkor
