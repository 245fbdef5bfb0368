// Every page before the game: signing in, servers, characters, a new character. It decides nothing: it says what the
// player wants, and shows what it is told.
//
//     lobby.pick_req.connect(life, [this](int64_t channel) { lob_pick(channel); });
//     lobby.set_channels(list(m, "list"), current, group, picking, wanted);
//     lobby.show_page("srv");
#pragma once

#include "engine/base/event.h"
#include "engine/base/value.h"
#include "engine/ui/control.h"
#include "lobby/pages/ask_card.h"

#include <array>
#include <functional>
#include <string>
#include <string_view>

namespace engine {
class Button;
}

namespace velkor {

using namespace engine;

class Backdrop;
class CharPreview;
class CharsPage;
class CreatePage;
class FitText;
class LoginPage;
class PcPage;
class SrvPage;

class LobbyUi : public Control {
public:
    LobbyUi();

    // ---- what the player wants
    Event<const std::string&, const std::string&, bool> login_req;  // account name, password; remember the name
    Event<const std::string&> social_req;                           // "google" or "facebook"
    Event<int64_t> pick_req;                                        // the number of a channel
    Event<> server_quit;                                            // away from the list of channels
    Event<> server_req;                                             // back to it
    Event<int64_t> start_req;                                       // a place in the list of characters
    Event<int64_t> delete_req;                                      // the same
    Event<const Record&> create_req;                                // what the new character shall be
    Event<bool> creating;                                           // to the page of a new one, or back from it
    Event<bool> music_req;

    // "login", "srv", "lobby" or "create"
    void show_page(std::string_view page);
    std::string cur;  // the one that was shown last
    void say(std::string text, Color color = "#ffff80"_color);
    // What is installed, for whoever is asked about it: in small letters along the edge of the sign-in page.
    void tell_versions(std::string text);
    void set_music(bool on);
    // The one that was typed was wrong: what is typed now takes its place.
    void ask_for_password();

    // ---- servers: `current`, `group` and `wanted` are -1 when unknown
    void set_channels(const List& channels, int64_t current, int64_t group, bool picking, int64_t wanted);
    std::string srv_name() const;
    std::string ch_name(const Value& channel) const;

    // ---- characters
    void set_chars(const List& characters, int64_t preferred_id);
    void set_remain(int64_t count);  // so many can still be created
    void set_server_text(std::string text);
    bool extreme = false;  // the account may create that class

    // ---- a card over the page, with up to two fields for digits. Without `ok_text` it can only be cancelled.
    using Question = LobbyQuestion;
    void ask(const Question& question, std::function<void(const std::string&)> answered);
    Ref<Control> dlg;  // the card, while there is one

    // A text of the game's own tables.
    std::string gtext(std::string_view key, size_t index = 0, std::string_view otherwise = {}) const;

    // ---- as the player would do it, for pictures and tests
    void new_char();
    void select_char(int index);
    void soc_build(const Value& answer);
    CreatePage& create_page() { return *_create; }
    std::string pv_debug() const;

protected:
    void visibility_changed() override;

private:
    void connect_pages();
    void add_music_button();
    void fit();
    std::array<PcPage*, 4> pages() const;
    // Null for a name that none of them has.
    PcPage* page(std::string_view name) const;
    void open_page(const PcPage* shown);
    void preview();
    void place_preview();
    void show_music();

    Backdrop* _backdrop;
    // All below it is in units of the design, of which the screen has 390 from top to bottom or more.
    Control* _stage;
    CharPreview* _preview;
    LoginPage* _login;
    SrvPage* _srv;
    CharsPage* _chars;
    CreatePage* _create;
    FitText* _damaged;
    Button* _music;
    bool _music_on = true;
    bool _broke_off = false;  // the connection, while somebody was being created
    std::string _account;     // who signed in last
    std::string _theme;
};

}  // namespace velkor
