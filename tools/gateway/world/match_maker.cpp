/*
 * Keeps a list of matches, lets heroes register for them and leads each through its states,
 * telling clients about every change. plan() puts a match into the timetable; its task calls
 * gather(), which opens registration, fills up with others and then has call() ask everybody
 * whether he is ready. Answers arrive through the handlers set up in the constructor and are
 * written into the same Entry that gather() and call() look at between their waits. end() tells
 * those registered that they are out and empties the entry for the next time.
 */
#include "gateway/world/match_maker.h"

#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/world/relay.h"

#include <algorithm>

namespace gateway {
namespace {

constexpr std::string_view SYSTEM = "NET_MSG_GCTRL_MATCHING_SYSTEM";

// What the system says, by the numbers that clients know.
enum Kind : int { FAULT, WORDS = 7, CALL = 8, STATE = 20, OWN_STATE = 22, REGISTERED_NOW = 23, ENTRY = 12 };

// The state comes as a plain int because the State enum is private to MatchMaker.
Value entry_of(const MatchMaker::Match& match, int state) {
    List m(19);
    m[0] = int(ENTRY);
    m[2] = match.id;
    m[4] = state;
    m[5] = match.field;
    m[6] = m[7] = m[9] = "";
    m[8] = match.key;
    m[13] = List();
    m[18] = match.places;
    return relayed("NET_MSG_GCTRL_MATCHING_MSGPACK_SYSTEM", std::move(m));
}

// One message both asks and takes the question back: byte 24 is 1 when it is off, and the seconds
// left to answer stand at 20.
Value call_of(int64_t id, float patience, bool is_off) {
    ByteRecord packet(25);
    return relayed(SYSTEM, packet.u32(8, CALL).u32(16, id).f32(20, patience).put(24, is_off ? "\1" : ""));
}

const WorldPart<MatchMaker> MADE;

}  // namespace

MatchMaker::MatchMaker(World& world) : _world(world) {
    world.on("match/info", [this](Hero& hero, const Value&) { tell_all(hero); });
    world.landed.connect(_life, [this](Hero& hero) { call_again(hero); });
    on_match("join", [this](Hero& hero, Entry& entry, const Value&) { join(hero, entry); });
    on_match("ruok", [](Hero& hero, Entry& entry, const Value& m) {
        // Only answers of those registered count, since call() compares the number of answers with
        // the number registered. A second answer replaces the first.
        if (int64_t character = hero.id(); entry.joined.contains(character)) {
            entry.ready[character] = truth(m, "ok");
        }
    });
    on_match("custom", [](Hero& hero, Entry& entry, const Value&) {
        if (entry.match.ask_for_last) {
            entry.match.ask_for_last(hero);
        }
    });
}

void MatchMaker::on_match(const std::string& what, std::function<void(Hero&, Entry&, const Value&)> deed) {
    // The entry is looked up when the message comes, so matches may be added after the handlers.
    // An unknown number is ignored.
    _world.on("match/" + what, [this, deed = std::move(deed)](Hero& hero, const Value& m) {
        if (auto entry = _all.find(integer(m, "script")); entry != _all.end()) {
            deed(hero, entry->second, m);
        }
    });
}

void MatchMaker::add(Match match) {
    int64_t id = match.id;
    // Adding the same id again replaces the description but keeps the state and those registered.
    _all[id].match = std::move(match);
}

std::vector<Hero*> MatchMaker::heroes(const Entry& entry) const {
    std::vector<Hero*> all;
    for (int64_t character : entry.joined) {
        Hero* hero = _world.hero(character);
        // The check for a player matters to join(), which reads the channel of the first one
        // found.
        if (hero && hero->player) {
            all.push_back(hero);
        }
    }
    return all;
}

// ---- how they stand

void MatchMaker::tell_all(Hero& hero) const {
    for (const auto& [id, entry] : _all) {
        bool joined = entry.joined.contains(hero.id());
        int own = !joined ? OUT : entry.state == RUNS ? PLAYS : REGISTERED;
        hero.say(entry_of(entry.match, entry.state));
        hero.say(relayed(SYSTEM, ByteRecord(20).u32(8, OWN_STATE).u32(12, own).u32(16, id)));
    }
}

void MatchMaker::set_state(Entry& entry, State state) {
    entry.state = state;
    // The whole entry when it opens: then clients tell their players.
    _world.say_all(state == OPEN
                       ? entry_of(entry.match, state)
                       : relayed(SYSTEM, ByteRecord(20).u32(8, STATE).u32(12, state).u32(16, entry.match.id)));
}

// Reaches only those in the world at this moment; others learn it from tell_all() when their
// client asks.
void MatchMaker::set_own(const Entry& entry, Own own) {
    for (Hero* hero : heroes(entry)) {
        hero->say(relayed(SYSTEM, ByteRecord(20).u32(8, OWN_STATE).u32(12, own).u32(16, entry.match.id)));
    }
}

void MatchMaker::tell_count(const Entry& entry) const {
    // Both kinds together: 2 registered and 5 others are shown as 7.
    _world.say_all(relayed("NET_MSG_GCTRL_MATCHING_UPDATE_JOIN_COUNT_AC",
                           ByteRecord(16).u32(8, entry.match.id).u32(12, int64_t(entry.joined.size()) + entry.others)));
}

// ---- taking part

// Who has registered already takes it back.
void MatchMaker::join(Hero& hero, Entry& entry) {
    constexpr int FAILED = 0;
    int64_t character = hero.id();
    std::string problem = entry.match.problem ? entry.match.problem(hero) : "";
    std::vector<Hero*> others = heroes(entry);
    // The first registered hero found in the world decides the channel for those who come after
    // him.
    bool elsewhere = !others.empty() && others[0]->player->channel != hero.player->channel;
    bool leaves = entry.joined.contains(character);
    // Outside OPEN nobody gets in or out, so the list stands still while call() counts answers.
    // While it is open, neither another channel nor a problem keeps anybody from leaving.
    if (entry.state != OPEN || (elsewhere && !leaves)) {
        return hero.say(relayed(SYSTEM, ByteRecord(24).u32(8, FAULT).u32(16, FAILED)));
    }
    if (!problem.empty() && !leaves) {
        // The text has 33 bytes from 16 on, which ends right before the mark at 49.
        return hero.say(relayed(SYSTEM, ByteRecord(50).u32(8, WORDS).text(16, 33, problem).put(49, "\1")));
    }
    if (leaves) {
        entry.joined.erase(character);
    } else {
        entry.joined.insert(character);
        hero.say(relayed(SYSTEM, ByteRecord(12).u32(8, REGISTERED_NOW)));
    }
    hero.say(
        relayed(SYSTEM, ByteRecord(20).u32(8, OWN_STATE).u32(12, leaves ? OUT : REGISTERED).u32(16, entry.match.id)));
    tell_count(entry);
}

// Gives the characters who take part, or none if nobody registered or not all were ready. After an
// empty result the entry keeps the state it had reached until end() is called.
Task<std::vector<int64_t>> MatchMaker::gather(int64_t id, double patience) {
    Entry& entry = _all.at(id);  // none is ever removed
    entry.joined.clear();
    entry.others = 0;
    set_state(entry, OPEN);
    tell_count(entry);
    for (double left = patience; left > 0; --left) {
        // This is also the clock: each round lasts up to a second, less if somebody wishes to
        // hurry, which ends registration.
        bool enough = co_await hurried(id);
        int64_t free = entry.match.places - entry.others - int64_t(entry.joined.size());
        if (free <= 0 || enough) {
            break;
        }
        if (!entry.joined.empty()) {
            // One or two a round, but no more than are free: with 10 places, 1 registered and 8
            // others, exactly one comes. Nobody comes before the first hero has registered.
            entry.others += random_integer(1, std::min<int64_t>(free, 2));
            tell_count(entry);
        }
    }
    bool ready = false;
    if (!entry.joined.empty()) {
        set_state(entry, WAITS);
        ready = co_await call(id);
    }
    if (!ready) {
        co_return std::vector<int64_t>();
    }
    set_state(entry, RUNS);
    set_own(entry, PLAYS);
    co_return std::vector<int64_t>(entry.joined.begin(), entry.joined.end());
}

Task<bool> MatchMaker::call(int64_t id) {
    constexpr double PATIENCE = 20, SLACK = 2;
    Entry& entry = _all.at(id);
    entry.ready.clear();
    // Set before anybody is asked, because call_again() reckons from it how long a latecomer still
    // has.
    entry.answer_by = now() + PATIENCE;
    for (Hero* hero : heroes(entry)) {
        hero->say(call_of(id, PATIENCE, false));
    }
    auto refused = [&entry] {
        return std::ranges::any_of(entry.ready, [](const auto& answer) { return !answer.second; });
    };
    // Up to 22 rounds of a second, two more than clients are told, for answers still on their way.
    // Whoever is registered but away counts too, so he has to land and answer in time.
    for (double left = PATIENCE + SLACK; left > 0 && !refused() && entry.ready.size() < entry.joined.size(); --left) {
        co_await seconds(1);
    }
    if (!refused() && entry.ready.size() == entry.joined.size()) {
        co_return true;
    }
    // Those who had agreed are told as well, for the match is off for all.
    for (Hero* hero : heroes(entry)) {
        hero->say(call_of(id, 0, true));
    }
    co_return false;
}

// Who was between two maps hears of it on the next one.
void MatchMaker::call_again(Hero& hero) const {
    int64_t character = hero.id();
    for (const auto& [id, entry] : _all) {
        bool is_called = entry.state == WAITS && entry.joined.contains(character) && !entry.ready.contains(character);
        // Only the rest of the time is offered: called at 100, he has until 120, and landing at
        // 112 leaves him 8 seconds.
        if (double left = entry.answer_by - now(); is_called && left > 0) {
            hero.say(call_of(id, float(left), false));
        }
    }
}

void MatchMaker::end(int64_t id) {
    Entry& entry = _all.at(id);
    // Before the list is cleared, since it goes to those who are on it.
    set_own(entry, OUT);
    entry.joined.clear();
    entry.others = 0;
    tell_count(entry);
    set_state(entry, NOT_YET);
}

void MatchMaker::plan(std::string name, double minute, int64_t id, std::function<Task<>()> match) {
    // The match has to be added first; at() throws for an unknown id.
    Entry& entry = _all.at(id);
    auto begin = [this, id, &entry, match = std::move(match)] {
        // The flag is taken as the task starts, so the timetable can't begin a second run beside
        // the first.
        if (!std::exchange(entry.busy, true)) {
            _life.start(run(id, match()));
        }
    };
    // The last function is for whoever asks for the match by hand: it begins one, or raises hurry
    // in the one that runs, which hurried() is waiting for.
    _world.timetable.add(std::move(name), minute, begin, [&entry, begin] { entry.busy ? entry.hurry() : begin(); });
}

Task<bool> MatchMaker::hurried(int64_t id) { co_return bool(co_await within(_all.at(id).hurry, 1)); }

Task<> MatchMaker::run(int64_t id, Task<> match) {
    co_await std::move(match);
    // Only now can the match begin again.
    _all.at(id).busy = false;
}

}  // namespace gateway
