// Who signs in, and how he did, so that it can be done once more after a lost connection. Of passwords nothing is ever
// written to a file or a line.
//
//     if (co_await _account.sign_in(name, password) == Account::IN) ...   // `net()` holds its token
//
// What went wrong is said on the sign-in page.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/ref.h"
#include "engine/ui/control.h"

#include <cstdint>
#include <string>

namespace velkor {

using namespace engine;

class Screens;

class Account {
public:
    explicit Account(Screens& screens) : _screens(screens) {}
    Account(const Account&) = delete;
    Account& operator=(const Account&) = delete;

    enum Result : uint8_t { IN, REFUSED, NO_ANSWER };
    Task<Result> sign_in(std::string user, std::string password);
    // With "google" or "facebook". False when the player thought better of it, or isn't let in.
    Task<bool> sign_in_by_browser(std::string provider);
    // The same one.
    Task<Result> sign_in_again();

    // As it was typed at the last sign-in.
    const std::string& name() const { return _name; }
    bool is(const std::string& user, const std::string& password) const;
    // Without one only the browser gives a new token.
    bool has_password() const { return !_password.empty(); }

private:
    // Whether the player has finished there, as long as the card is open.
    Task<bool> wait_for_browser(std::string nonce, std::string label, Ref<Control> card);

    Screens& _screens;
    std::string _name;
    std::string _user, _password;  // empty after a sign-in by browser
};

}  // namespace velkor
