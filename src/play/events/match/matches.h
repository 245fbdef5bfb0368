// The competitions for which players register, and whom the server puts together once there are enough: what there is
// and when, whether the own character takes part, and the call when a match was found.
//
//     Matches& matches = game.part<Matches>();
//     matches.ask();                                                        // for news, when somebody looks
//     for (const Match* match : matches.like({"FLAG", "CTF", "ธง"})) matches.join(match->id);
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/flow.h"
#include "play/events/relayed.h"

#include <cstdint>
#include <initializer_list>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

struct Match {
    enum State : int64_t { OPEN, CLOSED, WAITS, RUNS, NOT_YET };

    int64_t id = 0, state = OPEN;
    std::string main, sub, name;
    struct Start {
        int64_t weekday, hour, minute;  // 0 is every day, 1 is Sunday
    };
    std::vector<Start> starts;
    int64_t places = 0;  // 0 when the server says nothing about it

    // One of the words is in what the server calls it.
    bool is_like(std::initializer_list<std::string_view> words) const;
    std::string shown_name() const;
    std::string times() const;  // empty when it has none
};

class Matches {
public:
    explicit Matches(GameHost& game);

    // At most every five seconds.
    void ask();
    bool has_asked() const { return _asked.has_value(); }

    // In the order in which they became known.
    std::vector<const Match*> like(std::initializer_list<std::string_view> words) const;
    const Match* find(int64_t id) const;

    enum Own : int64_t { OUT, REGISTERED, PLAYS };
    int64_t own_state(int64_t id) const;
    // He has said so, and waits for the others.
    bool is_ready(int64_t id) const { return _ready == id && own_state(id) == REGISTERED; }
    std::optional<uint32_t> entrants(int64_t id) const;

    // Registers, and the next time takes it back: the server knows just one command for both. So while it hasn't
    // answered, nothing may be pressed.
    void join(int64_t id);
    bool waits_for_answer(int64_t id) const { return _joining.contains(id); }

private:
    void take_match(const Packet& p);
    void take_state(const Packet& p);
    void take_own_state(const Packet& p);
    void count_entrants(const Packet& p);
    void say_fault(const Packet& p);
    void say_words(const Packet& p);
    void call(const Packet& p);
    void ask_if_ready(int64_t id, double patience);
    void complain(const std::string& text) const;
    Task<> wait_for_answer(int64_t id);

    GameHost& _game;
    std::vector<Match> _all;
    std::map<int64_t, int64_t> _own;
    std::map<int64_t, uint32_t> _entrants;
    std::set<int64_t> _joining;
    std::optional<int64_t> _ready;  // for which match, until it is decided
    std::optional<double> _asked;   // when
    Life _life;
};

}  // namespace velkor
