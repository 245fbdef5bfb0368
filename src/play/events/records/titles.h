// The titles that the character was given, one of which may stand before his name. The choice is also kept on the
// device, by the character's name, and is made again when the server has forgotten it.
//
//     Titles& titles = game.part<Titles>();
//     for (const Titles::Title& title : titles.owned()) add(Titles::name_of(title.key), title.chosen);
//     titles.choose(&title);                                 // or null for none
//     ask_for_title(game);                                   // lets the player do so
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "service/packet.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class Titles {
public:
    explicit Titles(GameHost& game);

    struct Title {
        int64_t index;  // by which the server knows it
        int64_t grade;
        bool chosen;
        std::string key;
    };
    std::vector<Title> owned() const;
    std::optional<Title> current() const;
    static std::string name_of(std::string_view key);

    void choose(const Title* title) { change(title, LOUD); }

    Event<> changed;

private:
    static constexpr int64_t NONE = -1;
    enum Way : bool { LOUD, QUIET };
    struct Change {
        int64_t index;
        std::string key;
        Way way;
    };

    void change(const Title* title, Way way);
    void take_owned(const Packet& p);
    void take_answer(const Packet& p);
    void take_other(const Packet& p);
    void settle(const Change& change);
    void choose_again();
    void show();
    std::string own_name() const;

    GameHost& _game;
    std::vector<Title> _owned;
    std::optional<Change> _change;  // the last one, until the server has said whether it may be
    Life _life;
};

void ask_for_title(GameHost& game);

}  // namespace velkor
