// The way from the sign-in page into the world, and back to the sign-in page when the game is left or the line breaks.
// The lobby says what the player wants, the server answers, and this class decides what comes next:
//
//     sign-in page    `login_req`, `social_login`    the account is let in, and the line to the game made
//     [queue card]    "queue" ... "queueDone"
//     channels        "chans" -> `lob_pick`          not for those who come back
//     characters      "login", "chars" -> `lob_start`
//     loading         "me"                           `WorldEntry` leads on from here
//     world
//
// Where the line breaks by accident in the world or while it loads, the same way is gone by itself, again and again for
// a while, back to the same character. From the characters it is gone anew to get to another channel. Everywhere else,
// and whenever the server refuses or is silent, it ends on the sign-in page, which says why.
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"
#include "lobby/account.h"
#include "lobby/account_characters.h"
#include "lobby/awaited_answer.h"
#include "lobby/chosen_channel.h"
#include "lobby/login_queue.h"
#include "lobby/way_back.h"

#include <cstdint>
#include <string>

namespace velkor {

using namespace engine;

class Notices;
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

    // Out of the game, to the sign-in page.
    void do_leave();
    Event<> leaving;  // the world is still there
    // Nobody tries to come back, or not any more: then the world has gone before.
    Event<> lost;
    // As it was typed at the last sign-in.
    const std::string& acc_name() const { return _account.name(); }

    // ---- what the player wants, as the lobby says it
    void login_req(const std::string& user, const std::string& password);
    void social_login(const std::string& provider);
    void lob_pick(int64_t channel);
    void lob_srv_quit();
    void lob_srv_back();
    void lob_start(int64_t index) { _characters.start(index); }
    void lob_delete(int64_t index) { _characters.remove(index); }
    void create_req(const Record& choices) { _characters.create(choices); }
    // One page back, or away with the question that is open. False where there is no way back.
    bool go_back();

    // ---- what happens
    void on_closed(int code, const std::string& reason);
    // The own character is there.
    void arrived();

    // Those who wait see it.
    QueueCard* queue_card() const { return _queue.card(); }

private:
    // ---- into the game
    Task<> sign_in(Task<Account::Result> trying);
    Task<> sign_in_by_browser(std::string provider);
    void enter_game();
    void connect();
    Task<> connect_soon(double pause);
    void on_channels(const Value& m);
    void on_login(const Value& m);
    void on_refused(int64_t code);
    Task<> ask_for_characters();
    void on_characters(const Value& m);
    void on_join_fail(const Value& m);

    // ---- to another channel
    void move_to(int64_t channel);
    bool try_move_again();

    // ---- back to the same character
    bool may_return() const;
    // False when he has come back often enough.
    bool begin_return(int code);
    // False when nobody is coming back, or the time for it is over.
    bool try_to_return_again();
    Task<> return_soon(double pause);
    // Whoever was coming back has to do it by hand.
    void stay_out();

    // ---- the end
    void on_error(const Value& m);
    void on_silence(Awaited missing, bool again);
    void on_kicked(const Value& m);
    void on_replaced(const Value& m);
    // Not an accident, and no reason to come back by itself.
    bool is_meant(int code) const;
    void leave_queue();
    void sign_out();
    void to_login_page(std::string status);
    // Says why something isn't possible; when the connection closes after that, this was the reason.
    void explain(std::string text);

    // The way goes on by itself with this, and with nothing else.
    void go_on(Task<> step);
    void stop();

    CurrentWorld& _now;
    Notices& _notices;
    OwnCharacter& _own_character;
    Screens& _screens;
    WorldEntry& _world_entry;

    AwaitedAnswer _answer;
    Account _account;
    LoginQueue _queue;
    ChosenChannel _channel;
    AccountCharacters _characters;
    WayBack _way_back;

    // What is known of the present connection.
    struct Line {
        bool ends_on_purpose = false;  // the server said so
        bool is_in_game = false;       // a character has been let in
    };
    Line _line;
    std::string _explained;
    Life _browser;  // the sign-in there
    Life _step;     // in which the way goes on by itself
    Life _life;
};

}  // namespace velkor
