#include "lobby/account.h"

#include "engine/app/app.h"
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/crypto/secure_random.h"
#include "engine/os/device.h"
#include "lobby/lobby_ui.h"
#include "lobby/screens.h"
#include "service/net.h"
#include "service/service.h"

namespace velkor {

bool Account::is(const std::string& user, const std::string& password) const {
    return user == _user && password == _password;
}

Task<Account::Result> Account::sign_in(std::string user, std::string password) {
    _name = trimmed(user);
    _user = std::move(user);
    _password = std::move(password);
    _screens.say("กำลังเข้าสู่ระบบ…");
    Net::SignIn answer = co_await net().login(_name, _password);
    if (answer.ok && !net().token.empty()) {
        co_return IN;
    }
    _screens.say(answer.msg.empty() ? "เข้าสู่ระบบไม่สำเร็จ" : answer.msg);
    if (!answer.refused) {
        co_return NO_ANSWER;
    }
    _screens.lobby->ask_for_password();
    co_return REFUSED;
}

// A token may have expired by now, so the password is better; but it must be this account's.
Task<Account::Result> Account::sign_in_again() {
    if (!has_password()) {
        co_return IN;
    }
    co_return co_await sign_in(_user, _password);
}

// ---- in the browser

Task<bool> Account::sign_in_by_browser(std::string provider) {
    std::string label = provider == "google" ? "Google" : provider == "facebook" ? "Facebook" : provider;
    std::string nonce = to_hex(secure_random_bytes(16));
    Device::main().open_address(web_address("/auth/" + provider + "?to=app&n=" + nonce));
    std::string code = upper_case(nonce.substr(0, 4));
    _screens.lobby->ask(
        {.title = "เข้าสู่ระบบด้วย " + label, .hint = "ดำเนินการต่อในเบราว์เซอร์ แล้วกลับมาที่แอปนี้\nรหัสยืนยัน  " + code}, nullptr);
    if (!co_await wait_for_browser(nonce, label, _screens.lobby->dlg)) {
        co_return false;
    }
    _user.clear();
    _password.clear();
    _screens.say("เข้าสู่ระบบด้วย " + label + " แล้ว");
    co_return true;
}

// Asks every two seconds, after five minutes more seldom, and whenever the player looks in.
Task<bool> Account::wait_for_browser(std::string nonce, std::string label, Ref<Control> card) {
    constexpr double QUICKLY = 300, OFTEN = 2, SELDOM = 10;
    HttpRequest request;
    request.time_limit = 8;
    for (double began = now();;) {
        co_await within(engine::App::main().came_back, now() - began < QUICKLY ? OFTEN : SELDOM);
        HttpAnswer answer =
            co_await request.get(game_address("/play-api/app-sso?n=" + nonce), {{"User-Agent", user_agent()}});
        if (!card) {
            co_return false;
        }
        Value reply = parse_json(answer.body).value_or(nullptr);
        bool done = truth(reply, "ok") && !text(reply, "token").empty();
        bool expired = text(reply, "msg") == "expired";
        if (answer.status != 404 && !done && !expired) {
            continue;
        }
        card->free();
        if (done) {
            net().token = text(reply, "token");
            net().user = text(reply, "user");
        } else {
            _screens.say(expired ? "หมดเวลา ลองใหม่อีกครั้ง" : "ยังไม่เปิดใช้การเข้าสู่ระบบด้วย " + label + " บนแอป");
        }
        co_return done;
    }
}

}  // namespace velkor
