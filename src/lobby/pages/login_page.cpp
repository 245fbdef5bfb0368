/*
 * Gives the parts that PcPage read from the design their behaviour, and turns what is typed or
 * pressed into events. Both the OK button and submitting the password field end in login_ok(),
 * which checks the input, writes the settings and then fires login_req. The design may lack the
 * fields, so their pointers are checked before use.
 */
#include "lobby/pages/login_page.h"

#include "engine/base/text.h"
#include "engine/os/device.h"
#include "engine/tree/tree.h"
#include "lobby/pages/social_panel.h"
#include "service/service.h"
#include "updates/app_cfg.h"

#include <cmath>
#include <numbers>

namespace velkor {

LoginPage::LoginPage() : PcPage("login") {
    IniFile notes = app_cfg();
    std::string saved = notes.text("login", "user");
    // Without a "save" entry, a name that was kept counts as the wish to keep it.
    set_saving(notes.truth("login", "save", !saved.empty()));

    _user = edit("LOGIN_EDIT_ID");
    _password = edit("LOGIN_EDIT_PW");
    if (_user && _password) {
        _user->set_text(_saving ? saved : "");
        _user->set_max_length(20);
        _user->submitted.connect([this] { _password->grab_focus(); });
        _password->set_masked(true);
        _password->set_keyboard(Keyboard::PASSWORD);
        _password->set_max_length(40);
        _password->submitted.connect([this] { login_ok(); });
    }
    hit("LOGIN_PAGE_IDSAVE_BUTTON", [this] { set_saving(!_saving); }, 6);
    hit("LOGIN_PAGE_OK", [this] { login_ok(); });
    hit("LOGIN_PAGE_CANCEL", [this] { clear(); }, 6);
    _register = hit("LOGIN_PAGE_REG", [] { Device::main().open_address(web_address("/register")); }, 6);

    // The panel is made with or without a box for it, because social() and opened() use the
    // pointer unchecked.
    if (std::optional<Place> room = box("LOGIN_SOCIAL")) {
        _social = &add_extra<SocialPanel>(*room);
    } else {
        _social = &add<SocialPanel>();
    }
    _social->picked.connect([this](const std::string& provider) { social_req(provider); });
    _social->changed.connect([this] { make_room_for_social(); });
    make_room_for_social();
    set_updating(true);
}

void LoginPage::opened() {
    _social->load_social();
    bool phone = Device::main().is_phone();
    if (!phone && _user && _password) {
        // The field is chosen when the deferred call runs: the name if it is still empty,
        // otherwise the password.
        defer(life, [this] { (_user->text().empty() ? _user : _password)->grab_focus(); });
    }
}

void LoginPage::ask_for_password() {
    if (_password) {
        _password->grab_focus();
        _password->select_all();
    }
}

void LoginPage::set_coming_back(bool on) {
    // The button from hit() isn't an item of the design, so show_path() doesn't reach it. Both
    // must change together, or an unseen button could still be pressed.
    show_path("LOGIN_PAGE_REG", !on);
    if (_register) {
        _register->set_visible(!on);
    }
}

void LoginPage::set_saving(bool saving) {
    // Changes only the page; the settings are written by login_ok().
    _saving = saving;
    show_path("LOGIN_PAGE_IDSAVE_BUTTON_F", saving);
}

void LoginPage::clear() {
    if (_user && _password) {
        _user->set_text("");
        _password->set_text("");
        _user->grab_focus();
    }
}

void LoginPage::login_ok() {
    if (!_user || !_password) {
        return;
    }
    // Only the name is trimmed. Spaces in a password count.
    std::string user = trimmed(_user->text()), password = _password->text();
    if (user.empty() || password.empty()) {
        said("ใส่ไอดีและรหัสผ่าน", "#ff8080"_color);
        return;
    }
    IniFile notes = app_cfg();
    // An empty name overwrites the one that was kept before.
    notes.set("login", "user", _saving ? user : "");
    notes.set("login", "save", _saving);
    notes.save();
    login_req(user, password, _saving);
}

// The card keeps clear of that panel from the start: who comes late must not move what the finger is about to press.
void LoginPage::make_room_for_social() { show_path("COPYRIGHT", _social->empty()); }

// The mark breathes.
void LoginPage::update(double seconds) {
    constexpr double BREATH = 6.4;
    if (!visible_in_tree()) {
        return;
    }
    _time += seconds;
    // Runs from 0 to 1 and back in 6.4 seconds: at 3.2 seconds light is 1 and red reaches 1.18.
    // The time stands still while the page is hidden.
    auto light = float(0.5 - 0.5 * std::cos(_time * 2 * std::numbers::pi / BREATH));
    for (Control* mark : nodes("LOGIN_MARK", SPRITE)) {
        mark->set_tint({1 + 0.18f * light, 1 + 0.12f * light, 1 + 0.1f * light, 1});
    }
}

}  // namespace velkor
