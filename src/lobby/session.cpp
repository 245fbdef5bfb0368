#include "lobby/session.h"

#include "core/ask.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/app/app.h"
#include "engine/base/text.h"
#include "lobby/lobby_ui.h"
#include "lobby/pages/login_page.h"
#include "lobby/screens.h"
#include "lobby/session_texts.h"
#include "lobby/world_entry.h"
#include "service/net.h"
#include "updates/app_cfg.h"

namespace velkor {

Session::Session(const Neighbours& n)
    : _now(n.now),
      _notices(n.notices),
      _own_character(n.own_character),
      _screens(n.screens),
      _world_entry(n.world_entry),
      _account(n.screens),
      _queue({n.dispatcher, n.screens, _answer}),
      _channel(n.screens),
      _characters({n.dispatcher, n.screens, n.own_character, _answer}) {
    // What leads into the game takes nobody out of it, however late it comes.
    auto on_the_way_in = [&](const char* type, void (Session::*take)(const Value&)) {
        n.dispatcher.on(_life, type, [this, take](const Value& m) { _line.is_in_game ? void() : (this->*take)(m); });
    };
    on_the_way_in("chans", &Session::on_channels);
    on_the_way_in("login", &Session::on_login);
    on_the_way_in("chars", &Session::on_characters);
    on_the_way_in("joinFail", &Session::on_join_fail);
    n.dispatcher.on(_life, "error", this, &Session::on_error);
    n.dispatcher.on(_life, "kicked", this, &Session::on_kicked);
    n.dispatcher.on(_life, "replaced", this, &Session::on_replaced);
    _answer.missing.connect(_life, [this](Awaited missing, bool again) { on_silence(missing, again); });
    _characters.refused.connect(_life, [this](std::string why) { explain(std::move(why)); });
    _queue.left.connect(_life, [this] { leave_queue(); });
    // On a slow line the way there alone takes long.
    net().connected.connect(_life, [this] {
        if (_answer.is(Awaited::WAY_IN)) {
            _answer.expect(Awaited::WAY_IN);
        }
    });
    _now.entered.connect(_life, [this](double) { _way_back.arrive(); });
}

void Session::go_on(Task<> step) {
    _step.cut();
    _step.start(std::move(step));
}

void Session::stop() {
    _step.cut();
    _answer.stop();
    _channel.end_move();
    _queue.close_card();
}

// ---- into the game: the account

void Session::login_req(const std::string& user, const std::string& password) {
    if (trimmed(user).empty() || password.empty()) {
        _screens.say("กรอกไอดีและรหัสผ่าน");
        return;
    }
    // Signing in once more would find the account in use: by the first time.
    if (_answer.is(Awaited::WAY_IN) && _account.is(user, password)) {
        return;
    }
    // Who is on his way back means "now", and not "never again".
    if (!_account.is(user, password)) {
        _way_back.take_over();
    }
    _browser.cut();
    stop();
    net().close(false);
    go_on(sign_in(_account.sign_in(user, password)));
}

Task<> Session::sign_in(Task<Account::Result> trying) {
    _answer.expect(Awaited::WAY_IN, AwaitedAnswer::ENDLESS);
    Account::Result result = co_await std::move(trying);
    _answer.stop();
    if (result == Account::IN) {
        enter_game();
    } else if (result == Account::REFUSED || !try_to_return_again()) {
        stay_out();
    }
}

void Session::social_login(const std::string& provider) {
    if (_way_back.goes_by_itself()) {
        // It would be there first.
        _way_back.take_over();
        stop();
        net().close(false);
        _screens.say("");
    }
    _browser.cut();
    _browser.start(sign_in_by_browser(provider));
}

Task<> Session::sign_in_by_browser(std::string provider) {
    if (co_await _account.sign_in_by_browser(std::move(provider))) {
        enter_game();
    } else if (!_way_back.goes_by_itself()) {
        stay_out();
    }
}

void Session::enter_game() {
    bool comes_back = _way_back.leads_to(net().user);
    if (!comes_back) {
        _own_character.anew();
    }
    _channel.begin(!comes_back);
    _screens.say("กำลังเชื่อมต่อเซิร์ฟเวอร์เกม…");
    connect();
}

void Session::connect() {
    _step.cut();
    _line = {};
    _characters.forget();
    _answer.reset();
    _answer.expect(Awaited::WAY_IN);
    net().connect_gw();
}

Task<> Session::connect_soon(double pause) {
    co_await seconds(pause);
    connect();
}

// ---- the channels

void Session::on_channels(const Value& m) {
    _channel.take_list(m);
    if (_channel.is_asked()) {
        _answer.stop();
        _screens.show(Screen::SRV);
        _screens.say("");
    }
}

void Session::lob_pick(int64_t channel) {
    set_app_cfg("login", "vkch", channel);
    if (net().is_open() && _channel.is_asked()) {
        _channel.pick(channel);
        _answer.expect(Awaited::WAY_IN);
    } else if (_channel.is(channel) && (net().is_open() || _channel.is_moving())) {
        // Who presses twice still waits for the characters.
        if (_characters.are_known()) {
            _screens.show(Screen::CHARS);
        }
    } else {
        move_to(channel);
    }
}

void Session::lob_srv_quit() {
    // Without the list the page of the characters would say that there are none.
    if (_channel.is_asked() || !_characters.are_known() || !net().is_open()) {
        sign_out();
    } else {
        _screens.show(Screen::CHARS);
    }
}

void Session::lob_srv_back() { _channel.has_list() ? _channel.show_list() : sign_out(); }

void Session::move_to(int64_t channel) {
    stop();
    _characters.forget();
    _channel.move_to(channel);
    net().close(false);
    go_on(connect_soon(ChosenChannel::PAUSE));
}

bool Session::try_move_again() {
    if (!_channel.may_try_again()) {
        return false;
    }
    _answer.stop();
    net().close(false);
    go_on(connect_soon(ChosenChannel::NEXT_TRY));
    return true;
}

// ---- the characters

void Session::on_login(const Value& m) {
    _queue.close_card();
    if (!truth(m, "ok")) {
        on_refused(integer(m, "code"));
        return;
    }
    _channel.end_move();
    _step.cut();
    _characters.take_account(m);
    if (!_characters.are_known()) {
        _answer.expect(Awaited::WAY_IN);
        go_on(ask_for_characters());
    }
}

void Session::on_refused(int64_t code) {
    constexpr int64_t STILL_PLAYING = 3, ONLINE = 4;
    bool is_busy = code == STILL_PLAYING || code == ONLINE;
    // The server may notice only later than the player that the old line is gone.
    if (is_busy && (try_move_again() || try_to_return_again())) {
        return;
    }
    stop();
    _screens.show(Screen::LOGIN);
    explain(login_text(code));
    if (code == 1 || code == 5) {
        _screens.lobby->ask_for_password();
    }
    stay_out();
}

// Some servers send the list by themselves, and for newcomers it is empty.
Task<> Session::ask_for_characters() {
    co_await seconds(2);
    if (!_characters.are_known() && net().is_open()) {
        net().send({{"c", "chars"}});
        _answer.expect(Awaited::WAY_IN);
    }
}

void Session::on_characters(const Value& m) {
    bool has_newcomer = _answer.is(Awaited::NEWCOMER);
    _characters.take_list(m);
    // Some servers send it once more by themselves, which answers nobody who waits for something else.
    if (_answer.is_to_a_wish()) {
        return;
    }
    _answer.reset();
    // Somebody is being created there; the list can wait.
    if (_screens.shown() != Screen::CREATE || has_newcomer) {
        _screens.show(Screen::CHARS);
    }
    _screens.say("");
    std::optional<PlayedCharacter> back = _way_back.take_up();
    if (back && _characters.has(back->id)) {
        _screens.say("กำลังกลับเข้าเกม…");
        _characters.join(*back);
    } else {
        stay_out();
    }
}

void Session::on_join_fail(const Value& m) {
    _answer.came(Awaited::JOIN);
    const Value& code = at(m, "code");
    explain(code.is_null() ? "เข้าเกมไม่สำเร็จ" : "เข้าเกมไม่สำเร็จ: " + value_text(code));
    stay_out();
}

void Session::arrived() {
    _line.is_in_game = true;
    stop();
    _screens.say("");
}

// ---- back to the same character

// From a world, and from the way there.
bool Session::may_return() const {
    bool is_on_the_way = _line.is_in_game && _screens.shown() == Screen::LOADING;
    return (_now.in_world || is_on_the_way) && !net().token.empty();
}

bool Session::begin_return(int code) {
    if (!_way_back.begin(_characters.played())) {
        explain("กลับเข้าเกมแล้วหลุดทุกครั้ง ลองเปลี่ยนแชนแนลหรือตัวละคร");
        return false;
    }
    _world_entry.leave_world();
    _screens.lobby->first<LoginPage>()->set_coming_back(true);
    _screens.show(Screen::LOGIN);
    _screens.say(format("หลุดการเชื่อมต่อ (%d) — กำลังเชื่อมต่อใหม่อัตโนมัติ…", code));
    go_on(return_soon(_way_back.pause()));
    return true;
}

// In the background, too: his bot may have to hunt on.
bool Session::try_to_return_again() {
    constexpr double PAUSE = 3, IN_BACKGROUND = 30;
    if (!_way_back.try_again()) {
        return false;
    }
    _answer.stop();
    net().close(false);
    _screens.show(Screen::LOGIN);
    _screens.say("ยังเชื่อมต่อไม่ได้ — กำลังลองใหม่อัตโนมัติ…");
    go_on(return_soon(engine::App::main().in_background() ? IN_BACKGROUND : PAUSE));
    return true;
}

// Whoever takes up his phone again waits no longer.
Task<> Session::return_soon(double pause) {
    co_await within(engine::App::main().came_back, pause);
    co_await sign_in(_account.sign_in_again());
}

void Session::stay_out() {
    _screens.lobby->first<LoginPage>()->set_coming_back(false);
    if (_way_back.give_up()) {
        lost();
    }
}

// ---- the end

void Session::on_error(const Value& m) {
    _answer.reset();
    explain(std::string(text(m, "msg", "เกิดข้อผิดพลาด")));
    stay_out();
}

void Session::explain(std::string text) {
    _explained = text;
    if (_now.in_world) {
        _notices.toast(text);
    }
    _screens.say(std::move(text));
}

void Session::on_silence(Awaited missing, bool again) {
    if (_line.is_in_game || try_to_return_again()) {
        return;
    }
    bool with_characters = _screens.shown() == Screen::CHARS || _screens.shown() == Screen::CREATE;
    // A connection on which nothing comes twice is no use, and a character whom the list lacks needs a new list.
    if (with_characters && !again && missing != Awaited::NEWCOMER) {
        _screens.say(std::string(ASK_AGAIN));
        stay_out();
    } else {
        to_login_page(std::string(ASK_AGAIN));
    }
}

void Session::on_kicked(const Value& m) {
    _line.ends_on_purpose = true;
    explain(truth(m, "gm") ? "ถูก GM เตะออกจากเกม" : "ถูกตัดการเชื่อมต่อจากเซิร์ฟเวอร์");
}

void Session::on_replaced(const Value&) {
    _line.ends_on_purpose = true;
    explain("บัญชีนี้ถูกเปิดจากที่อื่น");
}

bool Session::is_meant(int code) const {
    bool is_forgotten = code == 4001 && !_account.has_password();
    return _line.ends_on_purpose || is_forgotten || (code >= 4003 && code <= 4008) || code == 4010 || code == 1000;
}

void Session::on_closed(int code, const std::string& reason) {
    _answer.stop();
    if (!_now.in_world && try_move_again()) {
        return;
    }
    if (!is_meant(code) && (may_return() ? begin_return(code) : try_to_return_again())) {
        return;
    }
    _way_back.give_up();
    lost();
    _world_entry.leave_world();
    // What the server said before tells more than the code.
    std::string status = std::exchange(_explained, "");
    if (status.empty() || status != _screens.status()) {
        status = trimmed(format("หลุดการเชื่อมต่อ (%d) %s", code, close_text(code, reason)));
    }
    to_login_page(std::move(status));
}

// Neither a move nor a return goes back into it.
void Session::leave_queue() {
    stop();
    explain("ออกจากคิวแล้ว กดเข้าสู่ระบบอีกครั้งเมื่อพร้อม");
    stay_out();
}

void Session::to_login_page(std::string status) {
    stop();
    net().close(false);
    _screens.show(Screen::LOGIN);
    _screens.say(std::move(status));
    stay_out();
}

void Session::sign_out() {
    stop();
    net().close(true);
    _screens.show(Screen::LOGIN);
    stay_out();
}

void Session::do_leave() {
    leaving();
    _world_entry.leave_world();
    sign_out();
    _screens.say("ออกจากเกมแล้ว");
}

bool Session::go_back() {
    if (_screens.lobby->dlg) {
        _screens.lobby->dlg->free();
        return true;
    }
    if (_queue.card()) {
        _queue.leave();
        return true;
    }
    switch (_screens.shown()) {
        case Screen::SRV:
            lob_srv_quit();
            return true;
        case Screen::CREATE:
            _screens.show(Screen::CHARS);
            return true;
        case Screen::CHARS:
            do_leave();
            return true;
        case Screen::LOADING:
            _world_entry.ask_to_leave([this] { do_leave(); });
            return true;
        default:
            return false;
    }
}

}  // namespace velkor
