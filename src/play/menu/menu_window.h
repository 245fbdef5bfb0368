// The menu: a tile for everything that the player can reach from the HUD, by what it is about, with a search and what
// was used last. A tile shows as soon as somebody gave its key something to do, see menu_entry.h.
#pragma once

#include "core/game_host.h"
#include "windows/game_window.h"

#include <vector>

namespace velkor {

class MenuWindow final : public GameWindow {
public:
    explicit MenuWindow(GameHost& game) : _game(game) {}

    std::string_view name() const override { return "menu"; }
    Heading heading() const override;
    void build(Column& body) override;
    void opened() override { _query.clear(); }

    struct Tile {
        const char* key;
        const char* icon;
        const char* title;
        const char* about;
        const char* also = "";  // what else people call it when they search
    };
    struct Group {
        const char* key;
        const char* title;
        std::vector<Tile> tiles;
    };
    static const std::vector<Group>& groups();

    // Among what was used last it comes first from now on.
    void remember(std::string_view key);

private:
    bool shown(const Tile& tile) const;
    std::vector<const Tile*> found() const;
    std::vector<const Tile*> recent() const;
    void list_tiles(Column& list);
    void add_grid(Column& list, const std::vector<const Tile*>& tiles);
    void add_tile(Control& to, const Tile& tile);
    void choose(std::string_view key);
    int columns() const;

    GameHost& _game;
    std::string _query;
};

}  // namespace velkor
