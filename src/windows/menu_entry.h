// What the menu, a button of the HUD or a shortcut opens by its key. An entry shows as soon as somebody gave it
// something to do, and stands where the menu's table has it.
//
//     const WindowEntry<RankWindow> RANK{"RANK"};                      // in rank_window.cpp: that is all
//     const MenuEntry BOOST{"BOOST", [](GameHost& game) { game.part<Boost>().use(); }};
//
//     game.hud_actions.open("RANK");
#pragma once

#include "core/game_host.h"
#include "engine/base/listed.h"
#include "windows/win_layer.h"

#include <concepts>
#include <string_view>

namespace velkor {

class MenuEntry : public Listed<MenuEntry> {
public:
    using Act = void (*)(GameHost&);
    MenuEntry(std::string_view k, Act a) : key(k), act(a) {}

    const std::string_view key;
    const Act act;

    // Null for a key that nobody has taken yet.
    static const MenuEntry* find(std::string_view key) {
        for (const MenuEntry* entry : all()) {
            if (entry->key == key) {
                return entry;
            }
        }
        return nullptr;
    }
};

// Opens a window, which is made with the game.
template <std::derived_from<GameWindow> W>
class WindowEntry : public MenuEntry {
public:
    explicit WindowEntry(std::string_view key)
        : MenuEntry(key, [](GameHost& game) { game.winl.open(game.part<W>()); }) {}

private:
    GamePart<W> _made;
};

}  // namespace velkor
