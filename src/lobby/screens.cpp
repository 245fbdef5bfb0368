#include "lobby/screens.h"

#include "core/settings.h"
#include "engine/sound/sounds.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/picture_box.h"
#include "lobby/ld_screen.h"
#include "lobby/lobby_ui.h"
#include "updates/app_cfg.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

// None for what isn't one of the lobby's.
std::string_view lobby_page(Screen screen) {
    switch (screen) {
        case Screen::LOGIN:
            return "login";
        case Screen::CHARS:
            return "lobby";
        case Screen::SRV:
            return "srv";
        case Screen::CREATE:
            return "create";
        default:
            return "";
    }
}

}  // namespace

Screens::Screens(Settings& settings, Sounds& sounds) : _settings(settings), _sounds(sounds) {}

// ---- building

void Screens::build(Control& ui) {
    root = &ui.add<Control>();
    root->set_anchors(Anchors::fill());
    root->set_pointer_mode(PointerMode::IGNORE);

    _background = &root->add<ColorBox>(Color{0.043f, 0.07f, 0.125f});
    _background->set_anchors(Anchors::fill());
    ldscr = &root->add<LdScreen>();
    ldscr->set_anchors(Anchors::fill());
    lobby = &root->add<LobbyUi>();
    lobby->set_anchors(Anchors::fill());
    lobby->hide();
    lobby->creating.connect([this](bool on) { show(on ? Screen::CREATE : Screen::CHARS); });
    _login_music = app_cfg().truth("login", "music", true);
    lobby->set_music(_login_music);
    build_status_line();
    hud = &root->add<Control>();
    hud->set_anchors(Anchors::fill());
    hud->set_pointer_mode(PointerMode::IGNORE);
    hud->hide();
}

void Screens::build_status_line() {
    _status_lbl = &root->add<Label>("", 22.f);
    _status_lbl->set_anchors({0, 1, 1, 1, 24, -90, -24, -24});
    _status_lbl->set_align(TextAlign::CENTRE, Fit::END);
    _status_lbl->set_color({1, 0.8f, 0.6f});
    _status_lbl->set_wrap(true);
}

// ---- pages

void Screens::show(Screen screen) {
    _shown = screen;
    std::string_view page = lobby_page(screen);
    bool in_lobby = !page.empty(), in_game = screen == Screen::GAME;
    play_music();
    ldscr->set_visible(screen == Screen::LOADING);
    lobby->set_visible(in_lobby);
    if (in_lobby) {
        lobby->show_page(page);
    }
    _background->set_visible(!in_lobby && !in_game);
    _status_lbl->set_visible(!in_lobby && !in_game);
    hud->set_visible(in_game);
}

void Screens::say(std::string text) {
    _status_lbl->set_text(text);
    if (lobby->visible()) {
        lobby->say(std::move(text));
    }
}

const std::string& Screens::status() const { return _status_lbl->text(); }

// ---- music

void Screens::bgm_play(std::string_view track) {
    float volume = std::clamp(float(integer(_settings.stg, "bgm")) / 100, 0.f, 1.f) * 0.7f;
    if (volume <= 0) {
        _sounds.stop_music();
        return;
    }
    _sounds.play_music("data/bgm/" + std::string(track) + ".ogg", volume);
}

void Screens::play_music() {
    bool in_lobby = !lobby_page(_shown).empty();
    if (in_lobby && !_login_music) {
        _sounds.stop_music();
        return;
    }
    bgm_play(_shown == Screen::GAME || _shown == Screen::LOADING ? "mor12" : "login");
}

void Screens::set_login_music(bool on) {
    set_app_cfg("login", "music", on);
    _login_music = on;
    _sounds.stop_music();
    play_music();
}

}  // namespace velkor
