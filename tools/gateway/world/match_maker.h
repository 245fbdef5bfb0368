// Competitions for which heroes register. Once somebody waits, others come too, until there are enough; then all are
// asked whether they are ready.
//
//     maker.add({.id = 1, .key = "MATCH_LANTERN_FLAG", .field = {190, 0}, .places = 10});
//     std::vector<int64_t> characters = co_await maker.gather(1, 90);      // none when somebody wasn't ready
//     ...
//     maker.end(1);
#pragma once

#include "engine/base/flow.h"
#include "gateway/world/world.h"

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace gateway {

class MatchMaker {
public:
    explicit MatchMaker(World& world);

    struct Match {
        int64_t id = 0;
        std::string key;  // of its name, by which clients know it again
        Value field;
        int64_t places = 0;
        // Why he can't take part, as a key of data/instxt.json; empty when he can.
        std::function<std::string(const Hero&)> problem = {};
        std::function<void(Hero&)> ask_for_last = {};  // how the last one ended
    };
    void add(Match match);
    // Asks those who registered within that time. On the field they fight on one channel.
    Task<std::vector<int64_t>> gather(int64_t id, double patience);
    void end(int64_t id);
    // Into the timetable, which leaves one that runs already alone. Whoever asks for that one sends it on to its next
    // part.
    void plan(std::string name, double minute, int64_t id, std::function<Task<>()> match);
    // Whether that was wished for within a second.
    Task<bool> hurried(int64_t id);

private:
    enum State : int { OPEN, CLOSED, WAITS, RUNS, NOT_YET };
    enum Own : int { OUT, REGISTERED, PLAYS };
    struct Entry {
        Match match = {};
        State state = NOT_YET;
        std::set<int64_t> joined = {};  // characters
        int64_t others = 0;             // who play by themselves
        std::map<int64_t, bool> ready = {};
        double answer_by = 0;  // once they are called
        bool busy = false;
        Event<> hurry = {};
    };

    void tell_all(Hero& hero) const;
    void join(Hero& hero, Entry& entry);
    void set_state(Entry& entry, State state);
    void set_own(const Entry& entry, Own own);
    void tell_count(const Entry& entry) const;
    Task<bool> call(int64_t id);
    void call_again(Hero& hero) const;
    Task<> run(int64_t id, Task<> match);
    // Those of them who are in the world.
    std::vector<Hero*> heroes(const Entry& entry) const;
    void on_match(const std::string& what, std::function<void(Hero&, Entry&, const Value&)> deed);

    World& _world;
    std::map<int64_t, Entry> _all;
    Life _life;
};

}  // namespace gateway
