// The characters of the account, and what the player does with them: makes one, deletes one, plays one.
//
//     _characters.take_list(m);
//     _characters.start(index);             // asks for the second password where there is one, and then joins
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor {

using namespace engine;

class AwaitedAnswer;
class OwnCharacter;
class Screens;

// All that it takes to come back to him. The second password is never written to a file or a line.
struct PlayedCharacter {
    std::string account;
    int64_t id = -1;
    std::string pass2;
};

class AccountCharacters {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        Screens& screens;
        OwnCharacter& own_character;
        AwaitedAnswer& answer;
    };
    explicit AccountCharacters(const Neighbours& neighbours);
    AccountCharacters(const AccountCharacters&) = delete;
    AccountCharacters& operator=(const AccountCharacters&) = delete;

    // Each connection tells them anew...
    void forget() { _list.reset(); }
    // ... first what the account may do, with the message "login", and then who they are, and be it nobody.
    void take_account(const Value& m);
    void take_list(const Value& m);
    bool are_known() const { return _list.has_value(); }
    bool has(int64_t id) const { return find(id) != nullptr; }

    // ---- what the player wants; by their places in the list
    void start(int64_t index);
    void remove(int64_t index);
    void create(const Record& choices);

    void join(PlayedCharacter whom);
    // The last one who joined.
    const PlayedCharacter& played() const { return _played; }

    Event<std::string> refused;  // and why

private:
    void take_created(const Value& m);
    void take_deleted(const Value& m);
    void set_remain(int64_t count);

    const Value* at_place(int64_t index) const;
    const Value* find(int64_t id) const;

    Neighbours _at;
    std::optional<List> _list;         // on this connection
    std::string _pass2_mode = "none";  // "new": there is none yet; "old": there is one
    int64_t _remain = 0;               // so many can still be created
    PlayedCharacter _played;
    Life _life;
};

}  // namespace velkor
