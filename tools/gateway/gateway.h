// The practice gateway: a small server that speaks the service's language, so that the client can be played and tested
// without the service. It runs within `poll_net` and the timers of whoever holds it: its own program, or a test.
//
//     Gateway gateway(Folder("/tmp/practice"));
//     gateway.open();
//     trust_certificates(gateway.certificate().text);      // in the client, which finds it at gateway.address()
//
// It knows sign-ins, players and their commands. Everything else is a part of it: a class with files of its own, which
// names the commands that it answers and the pages that it shows. It is made with the gateway, and listed nowhere:
//
//     Queue::Queue(Gateway& gateway) {
//         gateway.on("queueLeave", [](Player& player, const Value&) { player.line.close(1000); });
//         gateway.tick.connect(_life, [this](double seconds) { let_in(seconds); });
//     }
//     const GatewayPart<Queue> MADE;
//
// What heroes do in the world is a part of that: see world/world.h.
#pragma once

#include "engine/base/event.h"
#include "engine/base/parts.h"
#include "engine/files/folder.h"
#include "engine/net/server.h"
#include "gateway/accounts.h"
#include "gateway/answers.h"
#include "gateway/player.h"
#include "gateway/trouble.h"

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace gateway {

class World;

class Gateway {
public:
    // The folder keeps the accounts and the certificate, and may hold a release to download.
    explicit Gateway(const Folder& kept_in);
    Gateway(const Gateway&) = delete;
    Gateway& operator=(const Gateway&) = delete;
    ~Gateway();

    // Port 0 takes any that is free.
    bool open(int port = 0);
    std::string address() const { return "localhost:" + std::to_string(_server.port()); }
    const Certificate& certificate() const { return _certificate; }

    // ---- for its parts
    using Page = std::function<void(const std::shared_ptr<HttpCall>&)>;
    void page(std::string path, Page answer) { _pages[std::move(path)] = std::move(answer); }
    using Answer = std::function<void(Player&, const Value&)>;
    // For one of a family: "x45/partyAuth", see answers.h.
    void on(std::string command, Answer answer) { _commands.add(std::move(command), std::move(answer)); }

    // All that have an answer.
    std::vector<std::string> commands() const { return _commands.names(); }

    static constexpr double TICK = 0.1;  // seconds
    Event<double> tick;
    Event<Player&> arrived;  // the line is open
    Event<Player&> joined;   // with a character
    Event<Player&> left;     // it ended; nothing can be said any more

    // ---- who is here
    // Proves later, at the gateway, who signed in.
    std::string ticket(Account& account, Trouble trouble);
    const std::vector<std::unique_ptr<Player>>& players() const { return _players; }
    Player* player(std::string_view account) const;
    void kick(Player& player, bool by_game_master = false);
    // Seconds since the account's connection broke in the middle of its last game; endless when that ended otherwise.
    double lost_for(const Account& account) const;

    World& world();
    const Folder folder;
    Accounts accounts;
    Trouble trouble;  // of everyone who signs in from now on

private:
    struct Ticket {
        Account* account;
        Trouble trouble;
    };

    void take_call(const std::shared_ptr<HttpCall>& call);
    void answer(const std::shared_ptr<HttpCall>& call);
    void let_in(HttpCall& call);
    void turn_away(HttpCall& call, int code);
    void take_command(Player& player, const Value& command);
    void line_ended(Player& player);
    void tidy_up();
    Task<> keep_ticking();

    Certificate _certificate;
    Server _server;
    std::map<std::string, Page, std::less<>> _pages;
    Answers<Answer> _commands;
    std::map<std::string, Ticket> _tickets;
    std::map<const Account*, double> _lost;  // when
    std::vector<std::unique_ptr<Player>> _players;
    std::vector<std::unique_ptr<WebSocket>> _turned_away;
    std::vector<std::shared_ptr<HttpCall>> _unanswered;  // on purpose
    std::set<std::string> _unknown;                      // commands that were complained about
    Parts<Gateway> _parts;
    Life _life;
};

// A constant of some .cpp file: this class, which has a constructor from `Gateway&`, is made with the gateway.
template <class T>
using GatewayPart = Part<Gateway, T>;

}  // namespace gateway
