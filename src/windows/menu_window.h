// The menu: a tile for everything that the player can reach from the HUD, by what it is about.
//
//     MenuWindow menu{own_character, settings};
//     menu.chosen.connect(life, [this](const std::string& key) { act("menu", key); });
//     winl.open(menu);
#pragma once

#include "engine/base/event.h"
#include "windows/game_window.h"

namespace velkor {

class OwnCharacter;
class Settings;

class MenuWindow final : public GameWindow {
public:
    MenuWindow(const OwnCharacter& own_character, Settings& settings)
        : _own_character(own_character), _settings(settings) {}

    std::string_view name() const override { return "menu"; }
    Heading heading() const override;
    void build(Column& body) override;

    Event<const std::string&> chosen;

    struct Tile {
        const char* key;
        const char* icon;
        const char* title;
        const char* about;
    };
    struct Group {
        const char* key;
        const char* title;
        std::vector<Tile> tiles;
    };
    static const std::vector<Group>& groups();

private:
    void add_tile(Control& to, const Tile& tile);
    void add_sharpness(Column& list);

    const OwnCharacter& _own_character;
    Settings& _settings;
};

}  // namespace velkor
