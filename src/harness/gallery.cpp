#include "app/app.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/ui/control.h"
#include "harness/map_scene.h"
#include "harness/snap.h"
#include "hud/damage_meter.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "lobby/screens.h"
#include "play/menu/menu_window.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

// They leave the world, switch something or use a thing, and open no window.
constexpr std::array<std::string_view, 9> NO_WINDOWS{"QUIT",  "CHANNEL", "SAVER", "QLOCK",  "VEHICLE",
                                                     "BOOST", "TAXI",    "LOUD",  "PMARKET"};

class Gallery {
public:
    explicit Gallery(App& app) : _app(app), _base(now_on_screen()) {}

    Task<> clean_up() {
        _app.winl.close();
        _app.phone->sheet.close();
        _app.phone->editor.close();
        if (auto& meter = _app.part<DamageMeter>(); meter.shown()) {
            meter.toggle();
        }
        for (Node* child : now_on_screen()) {
            if (std::ranges::find(_base, child) == _base.end()) {
                child->free();
            }
        }
        co_await frames(3);
    }

    // What the HUD does for this action; nothing as long as the game can't do it.
    Task<bool> show(std::string name, std::string action, Value argument = nullptr, int after_frames = 12) {
        if (!_app.phone->can(action, argument)) {
            co_return false;
        }
        _app.hud_actions.act(action, argument);
        co_await picture(name, after_frames);
        co_await clean_up();
        co_return true;
    }
    Task<> picture(std::string name, int after_frames) {
        co_await snap(_app.program, name, after_frames, environment("VK_GALLERY"));
    }

private:
    std::vector<Node*> now_on_screen() const {
        std::span<Node* const> children = _app.screens.root->children();
        return {children.begin(), children.end()};
    }

    App& _app;
    std::vector<Node*> _base;  // what was there before the first window
};

}  // namespace

Task<> gallery(App& app) {
    constexpr int FIRST = 10;
    Gallery gallery(app);
    co_await gallery.clean_up();
    co_await gallery.picture("000_hud", 30);
    co_await gallery.show("001_menu", "menu_sheet");
    co_await gallery.show("002_chat", "chat");
    co_await gallery.show("003_char_equip", "char");
    int number = FIRST;
    for (const MenuWindow::Group& group : MenuWindow::groups()) {
        for (const MenuWindow::Tile& tile : group.tiles) {
            if (std::ranges::find(NO_WINDOWS, tile.key) == NO_WINDOWS.end()) {
                std::string name = format("%03d_%s_%s", number, group.key, lower_case(tile.key));
                number += co_await gallery.show(name, "menu", Value(std::string_view(tile.key)), 14);
            }
        }
    }
    log_info(format("GALLERY %d windows -> %s", number - FIRST, environment("VK_GALLERY")));
}

}  // namespace velkor
