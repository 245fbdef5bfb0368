#include "gateway/gateway.h"

#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/crypto/secure_random.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <limits>

namespace gateway {
namespace {

constexpr std::string_view CERTIFICATE_FILE = "certificate.pem", KEY_FILE = "key.pem";

// ---- codes with which the client is turned away
constexpr int SIGN_IN_AGAIN = 4001, KICKED = 4003, STRANGE_ORIGIN = 4009;

// Made once, so that whoever was given it can go on trusting it.
Certificate kept_certificate(const Folder& folder) {
    std::optional<std::string> text = folder.read(CERTIFICATE_FILE), key = folder.read(KEY_FILE);
    if (text && key) {
        return {*text, *key};
    }
    Certificate made = make_certificate({"localhost", "127.0.0.1"});
    folder.write(CERTIFICATE_FILE, made.text);
    folder.write(KEY_FILE, made.key);
    return made;
}

}  // namespace

Gateway::Gateway(const Folder& kept_in) : folder(kept_in), accounts(kept_in), _certificate(kept_certificate(kept_in)) {
    _server.called.connect(_life, [this](const std::shared_ptr<HttpCall>& call) { take_call(call); });
    on("ping", [](Player& player, const Value& command) { player.say({{"t", "pong"}, {"at", at(command, "at")}}); });
    on("perf", [](Player&, const Value&) {});
    on("sysReplay", [](Player& player, const Value&) { player.replay(); });
    on("logout", [](Player& player, const Value&) { player.said_goodbye = true; });
    _parts.make_listed(*this);
    _life.start(keep_ticking());
}

World& Gateway::world() { return _parts.get<World>(*this); }

Gateway::~Gateway() {
    for (const auto& player : _players) {
        player->line.close(1001);
    }
}

bool Gateway::open(int port) { return _server.listen(_certificate, port); }

// By the clock: if each tick came a frame late, walkers would fall behind where their players see them.
Task<> Gateway::keep_ticking() {
    for (double next = now();;) {
        next = std::max(next + TICK, now());
        co_await seconds(next - now());
        tick(TICK);
        tidy_up();
    }
}

// ---- calls

void Gateway::take_call(const std::shared_ptr<HttpCall>& call) {
    if (call->path() == trouble.lost) {
        return;
    }
    if (call->path() == trouble.silent) {
        _unanswered.push_back(call);
    } else if (call->path() == trouble.cut) {
        call->cut();
    } else if (trouble.delay > 0) {
        after(_life, trouble.delay, [this, call] { answer(call); });
    } else {
        answer(call);
    }
}

void Gateway::answer(const std::shared_ptr<HttpCall>& call) {
    if (call->path() == "/gw") {
        return let_in(*call);
    }
    auto page = _pages.find(call->path());
    if (page != _pages.end()) {
        page->second(call);
    }
}

std::string Gateway::ticket(Account& account, Trouble troubles) {
    std::string made = to_hex(secure_random_bytes(16));
    _tickets[made] = {&account, std::move(troubles)};
    return made;
}

void Gateway::let_in(HttpCall& call) {
    auto ticket = _tickets.find(call.query("t"));
    if (call.header("Origin") != "app://velkor") {
        return turn_away(call, STRANGE_ORIGIN);
    }
    if (ticket == _tickets.end()) {
        return turn_away(call, SIGN_IN_AGAIN);
    }
    std::unique_ptr<WebSocket> socket = call.accept_socket();
    if (!socket) {
        return;
    }
    std::string channel = call.query("ch");
    const auto& [account, troubles] = ticket->second;
    Player& player = *_players.emplace_back(std::make_unique<Player>(*account, std::move(socket), troubles));
    player.channel = whole_number(channel, -1);
    player.picks = call.query("pick") == "1";
    player.line.opened.connect(player.life, [this, &player] { arrived(player); });
    player.line.heard.connect(player.life, [this, &player](const Value& m) { take_command(player, m); });
    player.line.ended.connect(player.life, [this, &player] { line_ended(player); });
}

// The reason can only be told once the connection stands.
void Gateway::turn_away(HttpCall& call, int code) {
    if (std::unique_ptr<WebSocket> socket = call.accept_socket()) {
        socket->opened.connect([socket = socket.get(), code] { socket->close(code); });
        _turned_away.push_back(std::move(socket));
    }
}

// ---- players

void Gateway::take_command(Player& player, const Value& command) {
    constexpr size_t MOST_COMPLAINTS = 500;
    if (const Answer* answer = _commands.find(command)) {
        return (*answer)(player, command);
    }
    std::string name = Answers<Answer>::name_of(command);
    if (_unknown.size() < MOST_COMPLAINTS && _unknown.insert(name).second) {
        log_warn("The gateway has no answer to \"" + name + "\" yet.");
    }
}

void Gateway::line_ended(Player& player) {
    if (player.said_goodbye) {
        _lost.erase(&player.account);
    } else if (player.stage == Player::Stage::PLAYING) {
        _lost[&player.account] = now();
    }
    left(player);
}

void Gateway::tidy_up() {
    std::erase_if(_players, [](const auto& player) { return !player->line.is_open(); });
    std::erase_if(_turned_away, [](const auto& socket) { return socket->state() == WebSocket::State::CLOSED; });
}

Player* Gateway::player(std::string_view account) const {
    auto found = std::ranges::find_if(_players, [account](const auto& player) {
        return player->line.is_open() && same_letters(player->account.name, account);
    });
    return found == _players.end() ? nullptr : found->get();
}

void Gateway::kick(Player& player, bool by_game_master) {
    player.say({{"t", "kicked"}, {"gm", by_game_master}});
    player.line.close(KICKED);
}

double Gateway::lost_for(const Account& account) const {
    auto found = _lost.find(&account);
    return found == _lost.end() ? std::numeric_limits<double>::infinity() : now() - found->second;
}

}  // namespace gateway
