// Which full-screen page shows, with its status line and its music.
//
//     screens.show(Screen::LOGIN);
//     screens.say("กำลังเข้าสู่ระบบ…");
#pragma once

#include "engine/base/event.h"
#include "engine/ui/control.h"

#include <string>
#include <string_view>

namespace engine {
class Label;
class Sounds;
}  // namespace engine

namespace velkor {

using namespace engine;

class LdScreen;
class LobbyUi;
class Settings;

enum class Screen {
    // The lobby's pages...
    LOGIN,
    CHARS,
    SRV,
    CREATE,
    // ... and those without it.
    UPDATE,
    LOADING,
    GAME,
};

class Screens {
public:
    Screens(Settings& settings, Sounds& sounds);
    Screens(const Screens&) = delete;
    Screens& operator=(const Screens&) = delete;

    // Everything, from the back to the front. Whoever draws above it adds to `root` or `hud`.
    void build(Control& ui);

    void show(Screen screen);
    Screen shown() const { return _shown; }

    // One line about what goes on; on a page of the lobby it stands in the lobby's own line.
    void say(std::string text);
    const std::string& status() const;

    // Loops a track at the volume of the settings; one that is playing goes on.
    void bgm_play(std::string_view track);
    // What belongs to the page: after a change of page, volume or files.
    void play_music();
    // The lobby's own switch.
    void set_login_music(bool on);

    // ---- once built
    Control* root = nullptr;  // the whole user interface; it moves up for the keyboard
    Control* hud = nullptr;   // what shows in the game
    LobbyUi* lobby = nullptr;
    LdScreen* ldscr = nullptr;

private:
    void build_status_line();

    Settings& _settings;
    Sounds& _sounds;
    Screen _shown = Screen::LOGIN;
    bool _login_music = true;
    Control* _background = nullptr;
    Label* _status_lbl = nullptr;
};

}  // namespace velkor
