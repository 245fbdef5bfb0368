// The sign-in page: account name and password, and the ways in through other services.
//
// The name is kept in `app.cfg` when the player wants it; the password never is.
#pragma once

#include "lobby/pages/pc_page.h"

namespace velkor {

class SocialPanel;

class LoginPage final : public PcPage {
public:
    LoginPage();

    Event<const std::string&, const std::string&, bool> login_req;
    Event<const std::string&> social_req;
    Event<std::string, Color> said;  // something is wrong with what was typed

    void opened();
    void ask_for_password();
    // While the game comes back by itself nobody registers: a thumb that still fights would open the browser.
    void set_coming_back(bool on);
    SocialPanel& social() { return *_social; }

protected:
    void update(double seconds) override;

private:
    void clear();
    void login_ok();
    void set_saving(bool saving);
    void make_room_for_social();

    TextField* _user = nullptr;
    TextField* _password = nullptr;
    Button* _register = nullptr;
    SocialPanel* _social = nullptr;
    bool _saving = false;
    double _time = 0;
};

}  // namespace velkor
