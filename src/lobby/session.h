// From the sign-in page to the chosen character, and back to the sign-in page when the game is left or the connection
// breaks. The lobby says what the player wants, the server answers, and this class decides which page comes next.
//
// The way: `do_login` -> `after_token` -> [a queue] -> "chans" -> [the player picks one] -> "login" -> "chars" ->
// `lob_start` -> `do_join` -> "me", with which the way into the world begins.
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"
#include "engine/ui/control.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor {

using namespace engine;

class LobbyUi;
class Notices;
class OwnCharacter;
class QueueCard;
class Screens;
class WorldEntry;
struct CurrentWorld;

class Session {
public:
    struct Neighbours {
        Dispatcher& dispatcher;
        CurrentWorld& now;
        Notices& notices;
        OwnCharacter& own_character;
        Screens& screens;
        WorldEntry& world_entry;
    };
    explicit Session(const Neighbours& neighbours);
    Session(const Session&) = delete;
    Session& operator=(const Session&) = delete;

    // ---- what the player wants, as the lobby says it
    void login_req(const std::string& user, const std::string& password);
    void social_login(const std::string& provider);
    void lob_pick(int64_t channel);
    void lob_srv_quit();
    void lob_srv_back();
    void lob_start(int64_t index);
    void lob_delete(int64_t index);
    void create_req(const Record& choices);

    // Out of the game, to the sign-in page.
    void do_leave();
    // One page back, or away with the question that is open. False where there is no way back.
    bool go_back();
    // The connection broke.
    void on_closed(int code, const std::string& reason);
    // The own character is there.
    void arrived();

    // As it was typed at the last sign-in.
    const std::string& acc_name() const { return _acc_name; }
    // Those who wait see it.
    QueueCard* queue_card() const { return _queue_card.get(); }

    Event<> leaving;  // the world is still there
    // Nobody tries to come back, or not any more: then the world has gone before.
    Event<> lost;

private:
    // Back to the same character.
    struct Rejoin {
        std::string account;
        int64_t id = -1;
        std::string pass2;
    };

    // ---- signing in
    void do_login(const std::string& user, const std::string& password);
    Task<> sign_in(std::string user, std::string password);
    Task<> poll_social(std::string label, std::string nonce, Ref<Control> card);
    void enter_with_token(const Value& reply, const std::string& label);
    void after_token();
    void connect();
    void sign_out();
    void on_error(const Value& m);
    // Says why something isn't possible; when the connection closes after that, this was the reason.
    void explain(std::string text);

    // ---- the queue
    void on_queue(const Value& m);
    void on_queue_done(const Value& m);
    void close_queue_card();
    void queue_leave();

    // ---- channels
    void on_chans(const Value& m);
    void ch_text();
    void move_to(int64_t channel);
    void connect_soon(double pause);
    bool try_move_again();
    void end_move();
    void on_login(const Value& m);

    // ---- characters
    void ask_for_chars_later();
    void on_chars(const Value& m);
    void fill_chars(int64_t chosen = -1);
    bool select(int64_t index);
    void do_join();
    void join(int64_t id, const std::string& pass2);
    void on_join_fail(const Value& m);
    void create_ev(const Value& m);
    void del_ev(const Value& m);

    // ---- the end
    void on_kicked(const Value& m);
    void on_replaced(const Value& m);
    // Not an accident, and no reason to come back by itself.
    bool is_meant(int code) const;
    bool may_rejoin() const;
    void rejoin(int code);
    // A try that got no answer is repeated for a while. False when it wasn't one, or the time is over.
    bool try_to_return_again();
    Task<> return_soon(double pause);
    void ask_to_leave();
    // Whoever was coming back by himself has to do it by hand.
    void stay_out();
    void to_login_page(std::string status);

    // Whoever waited for an answer has one with each of these messages.
    void hear(const std::string& type, void (Session::*handler)(const Value&));
    // `to` says what is waited for, until it is answered.
    void expect_answer(bool Session::* to = nullptr);
    void stop_waiting();
    LobbyUi& lobby() const;

    Dispatcher& _dispatcher;
    const CurrentWorld& _now;
    Notices& _notices;
    OwnCharacter& _own_character;
    Screens& _screens;
    WorldEntry& _world_entry;

    // ---- held for coming back after a lost connection; never written to any file or line
    std::string _user_in, _pass_in, _pass2_in;  // as they were accepted
    bool _by_password = false;                  // the last good sign-in

    std::string _acc_name;
    bool _signing_in = false;
    bool _connecting = false;  // and the server hasn't let the player in yet, who may stand in the queue
    bool _was_silent = false;  // on this connection, when an answer was due

    List _ch_list;
    int64_t _ch_cur = -1;
    bool _ch_picking = false;     // the server waits for a channel
    std::optional<int> _ch_move;  // while the player moves to another channel: how often it failed

    List _chars;
    bool _has_list = false;  // on this connection, and be it an empty one
    bool _created = false;   // somebody who isn't in it yet
    int64_t _sel_char = -1;
    std::string _pass2_mode = "none";  // "new": there is none yet; "old": there is one
    int64_t _char_remain = 0;

    bool _asking = false;  // to play, create or delete somebody, and not answered yet
    std::string _joined;   // which character of which account it was last

    std::optional<Rejoin> _auto_rejoin;
    bool _no_rejoin = false;   // this connection ends because somebody wants it to
    bool _plays = false;       // on it the player has stood in a world
    bool _comes_back = false;  // by itself, and isn't there yet
    // It is tried again and again, until he stands there.
    struct Return {
        Rejoin to;
        double until;
        bool joins = false;  // the character was found, and is on its way
    };
    std::optional<Return> _return;
    std::string _explained;

    Ref<QueueCard> _queue_card;
    Ref<Control> _question;  // whether to leave while something is downloaded
    Life _social;            // the browser sign-in
    Life _answering;         // until the server has answered
    Life _next_step;         // what comes by itself after a pause
    Life _life;
};

}  // namespace velkor
