// The ways in before there is a player: signing in with a password or in the browser, a new account, and what the app
// asks for around its sign-in page.
#pragma once

#include "engine/net/server.h"

#include <map>
#include <string>

namespace gateway {

using namespace engine;

class Gateway;
struct Account;

class Doors {
public:
    explicit Doors(Gateway& gateway);

private:
    void sign_in(HttpCall& call);
    void register_account(HttpCall& call);

    // ---- in the browser: the app names a number, and asks for it until someone signed in there
    void choose_account(HttpCall& call);
    void browser_answer(HttpCall& call);

    void social(HttpCall& call);
    void notices(HttpCall& call);

    Gateway& _gateway;
    std::map<std::string, Account*> _in_browser;  // by the app's number
};

}  // namespace gateway
