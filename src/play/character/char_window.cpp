/*
 * Shows the own character in a window with three tabs and keeps it up to date. The menu entries
 * come in through mc_open, which sets the tab first, because build and ask_for_info choose by it.
 * Changes of the sheet, of the server's figures and of the figure in the world arrive as events,
 * and the handlers pass the window to winl.soon.
 */
#include "play/character/char_window.h"

#include "core/current_world.h"
#include "core/own_character.h"
#include "core/sys_info.h"
#include "engine/base/text.h"
#include "play/character/own_info.h"
#include "windows/form.h"
#include "windows/menu_entry.h"
#include "world/looks.h"
#include "world/world.h"

namespace velkor {
namespace {

const MenuEntry STATS_ENTRY{"MENU_CHARACTER_BUTTON",
                            [](GameHost& game) { game.part<CharWindow>().mc_open(CharWindow::STATS); }};
const MenuEntry SKILLS_ENTRY{"MENU_SKILL_BUTTON",
                             [](GameHost& game) { game.part<CharWindow>().mc_open(CharWindow::SKILLS); }};
// Opened by the face on the HUD.
const MenuEntry EQUIPMENT_ENTRY{"CHARACTER_EQUIPMENT",
                                [](GameHost& game) { game.part<CharWindow>().mc_open(CharWindow::EQUIPMENT); }};

}  // namespace

CharWindow::CharWindow(GameHost& game) : _game(game), _equipment(game), _stats(game, *this), _skills(game, *this) {
    game.own_character.changed.connect(_life, [this](OwnCharacter::What what) {
        if (what != OwnCharacter::What::SHEET) {
            return;
        }
        // Comes before the check for the open window, so that both tabs are fitted to the new
        // sheet even while another window is shown.
        _stats.fit();
        _skills.fit();
        if (_game.winl.cur() == this) {
            ask_for_info();
            _game.winl.soon(*this);
        }
    });
    game.sys_info.changed.connect(_life, [this](const std::string& about) {
        if (about == "char") {
            _game.winl.soon(*this);
        }
    });
    game.part<OwnInfo>().changed.connect(_life, [this] { _game.winl.soon(*this); });
    // What the tabs still hold belongs to the former character, so it is dropped and the window
    // closes.
    game.own_character.replaced.connect(_life, [this] {
        _stats.forget();
        _skills.forget();
        if (_game.winl.cur() == this) {
            _game.winl.close();
        }
    });
    // A world may stand already when this object is made; the connection below takes care of those
    // created afterwards.
    if (game.now.world) {
        follow_looks(*game.now.world);
    }
    game.now.created.connect(_life, [this](World& world) { follow_looks(world); });
}

// New clothes show as soon as the figure in the world has them on.
void CharWindow::follow_looks(World& world) {
    world.looks.remodelled.connect(_life, [this](Actor& actor) {
        // Other actors change clothes too, and only the equipment tab shows the figure.
        if (actor.own && _tab == EQUIPMENT) {
            _game.winl.soon(*this);
        }
    });
}

void CharWindow::mc_open(std::string tab) {
    _tab = std::move(tab);
    _stats.forget();
    _skills.stop_binding();
    _game.winl.open(*this);
    ask_for_info();
}

void CharWindow::ask_for_info() {
    if (_tab == STATS) {
        _game.part<OwnInfo>().ask();
    }
}

GameWindow::Heading CharWindow::heading() const {
    const Record& me = _game.own_character.me;
    return {std::string(text(me, "name")), format("Lv. %d", integer(me, "level", 1))};
}

void CharWindow::build(Column& body) {
    // Unlike mc_open, a change of tab does not call _stats.forget. The question to the server
    // follows here too, as the stats tab may be reached this way.
    add_tabs(body, {{EQUIPMENT, "อุปกรณ์"}, {STATS, "สถานะ"}, {SKILLS, "สกิล"}}, _tab, [this](const std::string& tab) {
        _tab = tab;
        _skills.stop_binding();
        _game.winl.redraw();
        ask_for_info();
    });
    add_line(body);
    // The skills get the bare body. The other two stand in a scroll area, and the figure among the
    // equipment looks for that area to stay in view.
    if (_tab == SKILLS) {
        _skills.build(body);
    } else if (_tab == STATS) {
        _stats.build(add_scroll_body(body));
    } else {
        _equipment.build(add_scroll_body(body));
    }
}

}  // namespace velkor
