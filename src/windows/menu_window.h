// The menu: a tile for everything that the player can reach from the HUD, by what it is about.
//
//     MenuWindow menu{own_character};
//     menu.chosen.connect(life, [this](const std::string& key) { act("menu", key); });
//     winl.open(menu);
#pragma once

#include "engine/base/event.h"
#include "windows/game_window.h"

namespace velkor {

class OwnCharacter;

class MenuWindow final : public GameWindow {
public:
    explicit MenuWindow(const OwnCharacter& own_character) : _own_character(own_character) {}

    std::string_view name() const override { return "menu"; }
    Heading heading() const override;
    void build(Column& body) override;

    Event<const std::string&> chosen;

private:
    struct Tile {
        const char* key;
        const char* icon;
        const char* title;
        const char* about;
    };
    struct Group {
        const char* title;
        std::vector<Tile> tiles;
    };
    static const std::vector<Group>& groups();

    void add_tile(Control& to, const Tile& tile);

    const OwnCharacter& _own_character;
};

}  // namespace velkor
