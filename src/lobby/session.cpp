#include "lobby/session.h"

#include "core/ask.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/app/app.h"
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/crypto/secure_random.h"
#include "engine/os/device.h"
#include "lobby/lobby_ui.h"
#include "lobby/queue_card.h"
#include "lobby/screens.h"
#include "lobby/session_texts.h"
#include "lobby/world_entry.h"
#include "service/net.h"
#include "service/service.h"
#include "updates/app_cfg.h"
#include "updates/update_box.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr double PATIENCE = 20;  // seconds for an answer; connections have a shorter limit of their own
// So long a lost player tries to come back. Another network, a lift and a lock screen take their time.
constexpr double FOR_RETURNING = 60;

int64_t character_id(const Value& character) { return integer(character, "id", -1); }

// The one who wasn't there before; -1 without.
int64_t newcomer(const List& characters, const List& before) {
    for (const Value& character : characters) {
        if (std::ranges::find(before, character_id(character), character_id) == before.end()) {
            return character_id(character);
        }
    }
    return -1;
}

}  // namespace

Session::Session(const Neighbours& n)
    : _dispatcher(n.dispatcher),
      _now(n.now),
      _notices(n.notices),
      _own_character(n.own_character),
      _screens(n.screens),
      _world_entry(n.world_entry) {
    hear("error", &Session::on_error);
    hear("queue", &Session::on_queue);
    hear("queueDone", &Session::on_queue_done);
    hear("login", &Session::on_login);
    hear("charNew", &Session::create_ev);
    hear("chaDel", &Session::del_ev);
    hear("joinFail", &Session::on_join_fail);
    hear("kicked", &Session::on_kicked);
    hear("replaced", &Session::on_replaced);
    // Some servers send the list once more by themselves, which answers nobody who is on his way into the game.
    _dispatcher.on(_life, "chars", [this](const Value& m) {
        if (!_asking && _screens.shown() != Screen::LOADING) {
            stop_waiting();
            _was_silent = false;
            on_chars(m);
        }
    });
    // Not yet an answer, unless the player has to pick one.
    _dispatcher.on(_life, "chans", [this](const Value& m) { on_chans(m); });
    net().ended.connect(_life, [this] { close_queue_card(); });
    // On a slow line the way there alone takes long.
    net().connected.connect(_life, [this] {
        if (_connecting) {
            expect_answer(&Session::_connecting);
        }
    });
    auto stop_asking = [this] {
        if (_question) {
            _question->free();
        }
    };
    n.now.created.connect(_life, [stop_asking](World&) { stop_asking(); });
    n.now.entered.connect(_life, [this](double) {
        _plays = true;
        _return.reset();
    });
    n.now.left.connect(_life, stop_asking);
    // Who takes up his phone again has all of that time.
    engine::App::main().came_back.connect(_life, [this] {
        if (_return) {
            _return->until = now() + FOR_RETURNING;
        }
    });
}

void Session::hear(const std::string& type, void (Session::*handler)(const Value&)) {
    _dispatcher.on(_life, type, [this, handler](const Value& m) {
        stop_waiting();
        _was_silent = false;
        (this->*handler)(m);
    });
}

void Session::expect_answer(bool Session::* to) {
    stop_waiting();
    if (to) {
        this->*to = true;
    }
    after(_answering, PATIENCE, [this] {
        _connecting = _asking = false;
        if (try_to_return_again()) {
            return;
        }
        bool with_characters = _screens.shown() == Screen::CHARS || _screens.shown() == Screen::CREATE;
        // A connection on which nothing comes twice is no use, and a character whom the list lacks needs a new list.
        bool can_try_again = with_characters && !std::exchange(_was_silent, true) && !_created;
        if (can_try_again) {
            _screens.say(std::string(ASK_AGAIN));
            stay_out();
        } else {
            to_login_page(std::string(ASK_AGAIN));
        }
    });
}

void Session::stop_waiting() {
    _answering.cut();
    _connecting = _asking = false;
}

LobbyUi& Session::lobby() const { return *_screens.lobby; }

// ---- signing in

void Session::login_req(const std::string& user, const std::string& password) {
    // Signing in once more would find the account in use: by the first time.
    bool again = _connecting && user == _user_in && password == _pass_in;
    if (_signing_in || again) {
        return;
    }
    _return.reset();
    do_login(user, password);
}

void Session::do_login(const std::string& user, const std::string& password) {
    _acc_name = trimmed(user);
    if (_acc_name.empty() || password.empty()) {
        _screens.say("กรอกไอดีและรหัสผ่าน");
        return;
    }
    _social.cut();
    _next_step.cut();
    close_queue_card();
    _connecting = false;
    _screens.say("กำลังเข้าสู่ระบบ…");
    _life.start(sign_in(user, password));
}

Task<> Session::sign_in(std::string user, std::string password) {
    _signing_in = true;
    Net::SignIn answer = co_await net().login(_acc_name, password);
    _signing_in = false;
    if (!answer.ok || net().token.empty()) {
        if (!answer.refused && try_to_return_again()) {
            co_return;
        }
        _screens.say(answer.msg.empty() ? "เข้าสู่ระบบไม่สำเร็จ" : answer.msg);
        if (answer.refused) {
            lobby().ask_for_password();
        }
        stay_out();
        co_return;
    }
    _user_in = std::move(user);
    _pass_in = std::move(password);
    _by_password = true;
    after_token();
}

void Session::social_login(const std::string& provider) {
    std::string label = provider == "google" ? "Google" : provider == "facebook" ? "Facebook" : provider;
    std::string nonce = to_hex(secure_random_bytes(16));
    Device::main().open_address(web_address("/auth/" + provider + "?to=app&n=" + nonce));
    std::string code = upper_case(nonce.substr(0, 4));
    lobby().ask({.title = "เข้าสู่ระบบด้วย " + label, .hint = "ดำเนินการต่อในเบราว์เซอร์ แล้วกลับมาที่แอปนี้\nรหัสยืนยัน  " + code},
                nullptr);
    _social.cut();
    _social.start(poll_social(label, nonce, lobby().dlg));
}

// Asks whether the player has finished in the browser, as long as the card is there: every two seconds, after five
// minutes more seldom, and whenever he looks in.
Task<> Session::poll_social(std::string label, std::string nonce, Ref<Control> card) {
    constexpr double QUICKLY = 300, OFTEN = 2, SELDOM = 10;
    HttpRequest request;
    request.time_limit = 8;
    for (double began = now();;) {
        co_await within(engine::App::main().came_back, now() - began < QUICKLY ? OFTEN : SELDOM);
        HttpAnswer answer =
            co_await request.get(game_address("/play-api/app-sso?n=" + nonce), {{"User-Agent", user_agent()}});
        if (!card) {
            co_return;
        }
        Value reply = parse_json(answer.body).value_or(nullptr);
        bool done = truth(reply, "ok") && !text(reply, "token").empty();
        bool expired = text(reply, "msg") == "expired";
        if (answer.status != 404 && !done && !expired) {
            continue;
        }
        card->free();
        if (done) {
            enter_with_token(reply, label);
        } else {
            _screens.say(expired ? "หมดเวลา ลองใหม่อีกครั้ง" : "ยังไม่เปิดใช้การเข้าสู่ระบบด้วย " + label + " บนแอป");
        }
        co_return;
    }
}

void Session::enter_with_token(const Value& reply, const std::string& label) {
    net().token = text(reply, "token");
    net().user = text(reply, "user");
    _user_in = net().user;
    _by_password = false;
    _screens.say("เข้าสู่ระบบด้วย " + label + " แล้ว");
    after_token();
}

void Session::after_token() {
    end_move();
    if (_auto_rejoin && _auto_rejoin->account != net().user) {
        _auto_rejoin.reset();
    }
    _ch_picking = !_auto_rejoin;
    if (_ch_picking) {
        _ch_cur = -1;  // it may be another account
    }
    _chars.clear();
    _screens.say("กำลังเชื่อมต่อเซิร์ฟเวอร์เกม…");
    net().want_ch = app_cfg().integer("login", "vkch", -1);
    net().pick = _ch_picking;
    connect();
}

void Session::connect() {
    _has_list = _created = _was_silent = _no_rejoin = _plays = false;
    expect_answer(&Session::_connecting);
    net().connect_gw();
}

void Session::on_error(const Value& m) {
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

// ---- the queue

void Session::on_queue(const Value& m) {
    _connecting = true;
    if (!_queue_card) {
        _queue_card = &_screens.root->add<QueueCard>();
        _queue_card->left.connect(_life, [this] { queue_leave(); });
    }
    _queue_card->show_queue(m);
    _screens.say("รอคิวเข้าเกม: ลำดับ " + _queue_card->place_text());
}

void Session::on_queue_done(const Value&) {
    close_queue_card();
    _screens.say("ถึงคิวแล้ว…");
    expect_answer(&Session::_connecting);
}

void Session::close_queue_card() {
    if (_queue_card) {
        _queue_card->free();
    }
}

void Session::queue_leave() {
    net().send({{"c", "queueLeave"}});
    _connecting = false;
    end_move();  // which would come back into the queue
    close_queue_card();
    explain("ออกจากคิวแล้ว กดเข้าสู่ระบบอีกครั้งเมื่อพร้อม");
}

// ---- channels

void Session::on_chans(const Value& m) {
    _ch_list = keep(list(m, "list")).as_array();
    int64_t current = integer(m, "cur", -1);
    _ch_cur = current >= 0 ? current : _ch_cur;
    _ch_picking = truth(m, "pick");
    lobby().set_channels(_ch_list, _ch_cur, integer(m, "grp", -1), _ch_picking, app_cfg().integer("login", "vkch", -1));
    ch_text();
    if (_ch_picking) {
        stop_waiting();
        _screens.show(Screen::SRV);
        _screens.say("");
    }
}

// Where the player is, for the pages of the characters.
void Session::ch_text() {
    auto current = std::ranges::find_if(_ch_list, [this](const Value& c) { return integer(c, "n", -1) == _ch_cur; });
    if (current == _ch_list.end()) {
        lobby().set_server_text("VELKOR");
    } else if (_ch_list.size() == 1) {
        lobby().set_server_text(lobby().srv_name());
    } else {
        lobby().set_server_text(lobby().srv_name() + "  " + lobby().ch_name(*current));
    }
}

void Session::lob_pick(int64_t channel) {
    set_app_cfg("login", "vkch", channel);
    if (net().is_open() && _ch_picking) {
        _ch_picking = false;
        _ch_cur = channel;
        ch_text();
        net().send({{"c", "pick"}, {"ch", channel}});
        expect_answer();
    } else if (net().is_open() && channel == _ch_cur) {
        // Who presses twice still waits for the characters.
        if (_has_list) {
            _screens.show(Screen::CHARS);
        }
    } else {
        move_to(channel);
    }
}

void Session::move_to(int64_t channel) {
    constexpr double PAUSE = 0.8;  // for the server to notice that we left
    _ch_move = 0;
    _ch_cur = channel;
    ch_text();
    net().want_ch = channel;
    net().pick = false;
    net().close(false);
    connect_soon(PAUSE);
}

void Session::connect_soon(double pause) {
    stop_waiting();
    _next_step.cut();
    after(_next_step, pause, [this] { connect(); });
}

// The account may still be on its old channel, or the way to the new one is cut for a moment.
bool Session::try_move_again() {
    constexpr int MOST = 24;
    constexpr double EVERY = 2.5;
    if (!_ch_move || *_ch_move >= MOST) {
        return false;
    }
    ++*_ch_move;
    std::string please_wait = lobby().gtext("WAITSERVER_MESSAGE", 0, "กรุณารอสักครู่");
    _screens.say(please_wait + format(" (%d วินาที)", int(*_ch_move * EVERY)));
    net().close(false);
    connect_soon(EVERY);
    return true;
}

void Session::end_move() {
    _ch_move.reset();
    _next_step.cut();
}

void Session::lob_srv_quit() {
    // Without the list the page of the characters would say that there are none.
    if (_ch_picking || !_has_list || !net().is_open()) {
        sign_out();
    } else {
        _screens.show(Screen::CHARS);
    }
}

void Session::sign_out() {
    stop_waiting();
    end_move();
    net().close(true);
    _screens.show(Screen::LOGIN);
    stay_out();
}

void Session::lob_srv_back() {
    if (_ch_list.empty()) {
        sign_out();
        return;
    }
    lobby().set_channels(_ch_list, _ch_cur, -1, false, _ch_cur);
    _screens.show(Screen::SRV);
}

void Session::on_login(const Value& m) {
    close_queue_card();
    int64_t code = integer(m, "code");
    if (!truth(m, "ok")) {
        constexpr int64_t STILL_PLAYING = 3, ONLINE = 4;
        bool account_busy = code == STILL_PLAYING || code == ONLINE;
        // The server may notice only later than the player that the old line is gone.
        bool tries_again = (account_busy && try_move_again()) || (code == STILL_PLAYING && try_to_return_again());
        if (!tries_again) {
            end_move();
            _screens.show(Screen::LOGIN);
            explain(login_text(code));
            if (code == 1 || code == 5) {
                lobby().ask_for_password();
            }
            stay_out();
        }
        return;
    }
    end_move();
    _pass2_mode = text(m, "pass2", "none");
    _char_remain = integer(m, "remain");
    lobby().set_remain(_char_remain);
    lobby().extreme = truth(m, "extreme");
    ask_for_chars_later();
}

// Some servers send the list of characters by themselves, and for newcomers it is empty.
void Session::ask_for_chars_later() {
    after(_next_step, 2, [this] {
        if (!_has_list && net().is_open() && !_now.in_world) {
            net().send({{"c", "chars"}});
            expect_answer();
        }
    });
}

// ---- characters

void Session::on_chars(const Value& m) {
    List before = std::exchange(_chars, keep(list(m, "list")).as_array());
    _has_list = true;
    bool was_created = std::exchange(_created, false);
    fill_chars(was_created ? newcomer(_chars, before) : -1);
    std::optional<Rejoin> back = std::exchange(_auto_rejoin, std::nullopt);
    if (_now.in_world) {
        return;
    }
    // Somebody is being created there; the list can wait.
    if (_screens.shown() != Screen::CREATE || was_created) {
        _screens.show(Screen::CHARS);
    }
    _screens.say("");
    if (back && std::ranges::find(_chars, back->id, character_id) != _chars.end()) {
        _screens.say("กำลังกลับเข้าเกม…");
        join(back->id, back->pass2);
        if (_return) {
            _return->joins = true;
        }
    } else if (!_return || !_return->joins) {
        stay_out();
    }
}

// Chooses one of them, or else the one who played last.
void Session::fill_chars(int64_t chosen) {
    int64_t last = _auto_rejoin ? _auto_rejoin->id : app_cfg().integer("login", "last_char", -1);
    lobby().set_chars(_chars, chosen >= 0 ? chosen : last);
}

bool Session::select(int64_t index) {
    if (index < 0 || index >= int64_t(_chars.size())) {
        return false;
    }
    _sel_char = index;
    return true;
}

void Session::lob_start(int64_t index) {
    // Who presses twice is on his way already.
    if (_asking || !select(index)) {
        return;
    }
    set_app_cfg("login", "last_char", character_id(_chars[size_t(index)]));
    if (_pass2_mode == "none") {
        _pass2_in.clear();
        do_join();
        return;
    }
    LobbyUi::Question question{
        .title = "รหัสผ่านชั้นที่ 2", .hint = "ใส่รหัสผ่านชั้นที่ 2 ของบัญชีนี้", .fields = 1, .ok_text = "เข้าเกม"};
    if (_pass2_mode == "new") {
        question.title = "ตั้งรหัสผ่านชั้นที่ 2";
        question.hint = "บัญชีนี้ยังไม่มีรหัสผ่านชั้นที่ 2 ตั้งรหัสใหม่ (ตัวเลข 4-20 หลัก) ใช้ทุกครั้งที่เข้าเกม";
        question.fields = 2;
    }
    lobby().ask(question, [this](const std::string& digits) {
        _pass2_in = digits;
        do_join();
    });
}

void Session::do_join() {
    if (!select(_sel_char)) {
        _screens.say("เลือกตัวละครก่อน");
        return;
    }
    if (_pass2_mode != "none" && _pass2_in.empty()) {
        _screens.say("กรอกรหัสผ่านชั้นที่ 2");
        return;
    }
    _screens.say("กำลังเข้าเกม…");
    join(character_id(_chars[size_t(_sel_char)]), _pass2_in);
}

void Session::join(int64_t id, const std::string& pass2) {
    std::string who = net().user + "/" + std::to_string(id);
    if (std::exchange(_joined, who) != who) {
        _own_character.replace();
    }
    net().send({{"c", "join"}, {"id", id}, {"pass2", pass2}});
    expect_answer(&Session::_asking);
}

void Session::on_join_fail(const Value& m) {
    const Value& code = at(m, "code");
    explain(code.is_null() ? "เข้าเกมไม่สำเร็จ" : "เข้าเกมไม่สำเร็จ: " + value_text(code));
    stay_out();
}

void Session::arrived() {
    stop_waiting();
    _screens.say("");
    _comes_back = false;
}

void Session::create_req(const Record& choices) {
    // A second wish would be refused, since the first one took the name.
    if (_asking || _created) {
        return;
    }
    Record command = choices;
    set(command, "c", "create");
    net().send(command);
    expect_answer(&Session::_asking);
}

void Session::create_ev(const Value& m) {
    bool ok = truth(m, "ok");
    int64_t code = integer(m, "code", -1), remain = integer(m, "remain", -1);
    if (ok) {
        _char_remain = std::max<int64_t>(0, _char_remain - 1);
        // The page of the characters comes with the new one: on a slow line a newcomer would find it empty.
        _screens.say("สร้างตัวละครแล้ว");
        _created = true;
        net().send({{"c", "chars"}});
        expect_answer();
    } else if (_screens.shown() == Screen::CREATE) {
        lobby().say(create_text(code), "#ff9090"_color);
    }
    if (remain >= 0 && remain <= 255 && (ok || code == 4)) {
        _char_remain = remain;
    }
    lobby().set_remain(_char_remain);
}

void Session::lob_delete(int64_t index) {
    if (_asking || !select(index)) {
        return;
    }
    if (_pass2_mode == "new") {
        _screens.say("บัญชีนี้ยังไม่ได้ตั้งรหัสผ่านชั้นที่ 2 — เข้าเกมหนึ่งครั้งเพื่อตั้งรหัสก่อน แล้วจึงลบตัวละครได้");
        return;
    }
    const Value& character = _chars[size_t(index)];
    std::string level = at(character, "level").is_null() ? "?" : value_text(at(character, "level"));
    LobbyUi::Question question{.title = "ลบตัวละคร",
                               .hint = format("%s Lv.%s จะถูกลบถาวร กู้คืนไม่ได้\nไอเทมและเงินของตัวละครนี้จะหายไปด้วย",
                                              text(character, "name", "?"), level),
                               .fields = _pass2_mode == "none" ? 0 : 1,
                               .danger = true,
                               .ok_text = "ลบถาวร"};
    lobby().ask(question, [this, id = character_id(character)](const std::string& digits) {
        _screens.say("กำลังลบตัวละคร…");
        net().send({{"c", "chaDel"}, {"id", id}, {"pass2", digits}});
        expect_answer(&Session::_asking);
    });
}

void Session::del_ev(const Value& m) {
    bool ok = truth(m, "ok");
    std::string told(delete_text(text(m, "code", ok ? "ok" : "error")));
    if (!ok) {
        explain(std::move(told));
        return;
    }
    _screens.say(std::move(told));
    auto gone = std::ranges::find(_chars, integer(m, "id", -1), character_id);
    if (gone != _chars.end()) {
        _chars.erase(gone);
    }
    int64_t remain = integer(m, "remain", -1);
    _char_remain = remain >= 0 ? remain : _char_remain;
    lobby().set_remain(_char_remain);
    fill_chars();
}

// ---- the end

void Session::on_kicked(const Value& m) {
    _no_rejoin = true;
    _notices.toast(truth(m, "gm") ? "ถูก GM เตะออกจากเกม" : "ถูกตัดการเชื่อมต่อจากเซิร์ฟเวอร์");
}

void Session::on_replaced(const Value&) {
    _no_rejoin = true;
    _notices.toast("บัญชีนี้ถูกเปิดจากที่อื่น");
}

void Session::do_leave() {
    leaving();
    _world_entry.leave_world();
    sign_out();
    _screens.say("ออกจากเกมแล้ว");
}

bool Session::go_back() {
    if (lobby().dlg) {
        lobby().dlg->free();
        return true;
    }
    if (_queue_card) {
        queue_leave();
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
            ask_to_leave();
            return true;
        default:
            return false;
    }
}

// A map is there in a moment; a download may take longer than the player wants to wait.
void Session::ask_to_leave() {
    if (_question) {
        _question->free();
    } else if (_world_entry.is_downloading()) {
        _question = &_screens.root->add<UpdateBox>(UpdateQuestion{.title = "ออกจากเกม?",
                                                                  .text = "แผนที่กำลังดาวน์โหลดอยู่ ครั้งหน้าจะโหลดต่อจากที่ค้างไว้",
                                                                  .action = "ออกจากเกม",
                                                                  .act = [this] { do_leave(); },
                                                                  .kind = BoxKind::WARN,
                                                                  .otherwise = "รอต่อ"});
    }
}

void Session::to_login_page(std::string status) {
    end_move();
    net().close(false);
    _screens.show(Screen::LOGIN);
    _screens.say(std::move(status));
    stay_out();
}

void Session::stay_out() {
    _return.reset();
    if (std::exchange(_comes_back, false)) {
        lost();
    }
}

void Session::on_closed(int code, const std::string& reason) {
    stop_waiting();
    if (!_now.in_world && try_move_again()) {
        return;
    }
    bool accident = !is_meant(code);
    if (accident && may_rejoin()) {
        rejoin(code);
        return;
    }
    if (accident && try_to_return_again()) {
        return;
    }
    _comes_back = false;
    lost();
    _world_entry.leave_world();
    // What the server said before tells more than the code.
    std::string status = std::exchange(_explained, "");
    if (status.empty() || status != _screens.status()) {
        status = trimmed(format("หลุดการเชื่อมต่อ (%d) %s", code, close_text(code, reason)));
    }
    to_login_page(std::move(status));
}

bool Session::is_meant(int code) const {
    return _no_rejoin || (code >= 4003 && code <= 4008) || code == 4010 || code == 1000;
}

// From a world, and from the way to the next one.
bool Session::may_rejoin() const {
    bool between_worlds = _plays && _screens.shown() == Screen::LOADING;
    return (_now.in_world || between_worlds) && !net().token.empty();
}

void Session::rejoin(int code) {
    _comes_back = true;
    _auto_rejoin = Rejoin{net().user, _own_character.cha(), _pass2_in};
    _return = Return{*_auto_rejoin, now() + FOR_RETURNING};
    _world_entry.leave_world();
    _screens.show(Screen::LOGIN);
    _screens.say(format("หลุดการเชื่อมต่อ (%d) — กำลังเชื่อมต่อใหม่อัตโนมัติ…", code));
    _next_step.cut();
    _next_step.start(return_soon(2));
}

bool Session::try_to_return_again() {
    constexpr double PAUSE = 3;
    if (!_return || (now() > _return->until && !engine::App::main().in_background())) {
        return false;
    }
    _auto_rejoin = _return->to;
    _return->joins = false;
    net().close(false);
    if (_screens.shown() == Screen::LOADING) {
        _world_entry.leave_world();
    }
    _screens.show(Screen::LOGIN);
    _screens.say("ยังเชื่อมต่อไม่ได้ — กำลังลองใหม่อัตโนมัติ…");
    _next_step.cut();
    _next_step.start(return_soon(PAUSE));
    return true;
}

Task<> Session::return_soon(double pause) {
    co_await seconds(pause);
    // Nobody waits for it there, and the system may have taken the network away too.
    if (engine::App::main().in_background()) {
        co_await engine::App::main().came_back;
    }
    // A token may have expired by now, so the password is better; but it must be this account's.
    if (_by_password) {
        do_login(_user_in, _pass_in);
    } else {
        after_token();
    }
}

}  // namespace velkor
