#include "app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "play/menu/menu_window.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

// They leave the world, switch something or use a thing, and open no window.
constexpr std::array<std::string_view, 9> NO_WINDOWS{"QUIT",  "CHANNEL", "SAVER", "QLOCK",  "VEHICLE",
                                                     "BOOST", "TAXI",    "LOUD",  "PMARKET"};

Task<> picture(App& app, std::string name, int after_frames) {
    co_await snap(app.program, name, after_frames, environment("VK_GALLERY"));
}

// What the HUD does for this action; nothing as long as the game can't do it.
Task<bool> show(App& app, std::string name, std::string action, Value argument = nullptr) {
    if (!app.phone->can(action, argument)) {
        co_return false;
    }
    app.hud_actions.act(action, argument);
    co_await picture(app, std::move(name), 14);
    clear_screen(app);
    co_await frames(3);
    co_return true;
}

}  // namespace

Task<> gallery(App& app) {
    constexpr int FIRST = 10;
    clear_screen(app);
    co_await picture(app, "000_hud", 30);
    co_await show(app, "001_menu", "menu_sheet");
    co_await show(app, "002_chat", "chat");
    co_await show(app, "003_char_equip", "char");
    int number = FIRST;
    for (const MenuWindow::Group& group : MenuWindow::groups()) {
        for (const MenuWindow::Tile& tile : group.tiles) {
            if (std::ranges::find(NO_WINDOWS, tile.key) == NO_WINDOWS.end()) {
                std::string name = format("%03d_%s_%s", number, group.key, lower_case(tile.key));
                number += co_await show(app, name, "menu", Value(std::string_view(tile.key)));
            }
        }
    }
    log_info(format("GALLERY %d windows -> %s", number - FIRST, environment("VK_GALLERY")));
}

}  // namespace velkor
