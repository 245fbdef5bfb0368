// The war of the schools for the power plant, on the first channel: a minute to register, four to fight, one to look at
// the results. It comes by the timetable; /practice/event?name=war begins it at once, and after that goes on to its
// next part without waiting.
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/characters.h"
#include "gateway/world/base_war_field.h"
#include "gateway/world/base_war_scores.h"
#include "gateway/world/relay.h"
#include "gateway/world/travel.h"
#include "gateway/world/utc_text.h"
#include "gateway/world/warrior.h"

#include <algorithm>

namespace gateway {
namespace {

constexpr int64_t LEAST_LEVEL = 1, PLACES = 20;
constexpr int64_t READY = 1, PLAY = 4, REWARD = 1;  // minutes
constexpr double A_MINUTE = 60;

enum Phase : uint32_t { CLOSED, OPEN, RUNS, DECIDED, REWARDS };

// The latest first.
void remember(Value& all, Value one) {
    constexpr size_t MOST = 6;
    List& entries = all.is_array() ? all.as_array() : all.emplace_array();
    entries.insert(entries.begin(), std::move(one));
    entries.resize(std::min(entries.size(), MOST));
}

class BaseWar {
public:
    explicit BaseWar(World& world) : _world(world), _field(world), _scores(world) {
        world.on("sys/1418", [this](Hero& hero, const Value& m) { body_number(m) != 0 ? join(hero) : cancel(hero); });
        world.on("sys/1435", this, &BaseWar::leave);
        world.on("sysInfo/ctf", this, &BaseWar::tell_plan);
        world.landed.connect(_life, [this](Hero& hero) { land(hero); });
        world.timetable.add("war", 1, [this] { begin_if_closed(); }, [this] { go_on(); });
        _field.hit.connect(_life, [this](Hero& by, int64_t damage) {
            constexpr int64_t A_POINT = 50;
            BaseWarScores::Score& own = _scores.of(by);
            own.points += (own.damage % A_POINT + damage) / A_POINT;
            own.damage += damage;
        });
        _field.taken.connect(_life, [this](Hero& by) {
            constexpr int A_STONE = 30;
            _scores.of(by).points += A_STONE;
        });
    }

private:
    void begin_if_closed() {
        if (_phase == CLOSED) {
            _life.start(hold());
        }
    }
    void go_on() { _phase == CLOSED ? begin_if_closed() : _hurried(); }

    Task<> hold();
    void begin();
    void decide();
    void reward();
    void stop();

    void join(Hero& hero);
    void cancel(Hero& hero);
    void leave(Hero& hero);
    void enter(Hero& hero);
    void land(Hero& hero);
    void fight(Hero& hero);

    Value status() const;
    void tell_plan(Hero& hero) const;
    Record& kept() const { return _world.common("baseWar"); }
    size_t holder() const { return size_t(integer(kept(), "holder", NO_SCHOOL)); }

    World& _world;
    Phase _phase = CLOSED;
    double _start = 0, _last_start = 0, _last_end = 0;  // as unix time
    BaseWarField _field;
    BaseWarScores _scores;
    std::vector<std::unique_ptr<Warrior>> _warriors;
    std::set<int64_t> _joined;  // characters
    std::map<const Hero*, Ref<Hero>> _watched;
    std::optional<Value> _ranking;  // of the last war
    Event<> _hurried;
    Life _life;
};

// ---- from the announcement to the end

Task<> BaseWar::hold() {
    _phase = OPEN;
    _start = unix_time() + READY * A_MINUTE;
    _world.say_all(relayed("NET_MSG_CTF_READY_AC", ByteRecord(16).u32(12, READY)));
    co_await within(_hurried, READY * A_MINUTE);
    begin();
    // Who holds all has won.
    for (double left = PLAY * A_MINUTE; left > 0 && !_field.is_won(); --left) {
        _field.let_time_pass();
        if (co_await within(_hurried, 1)) {
            break;
        }
    }
    decide();
    constexpr double TO_CHEER = 6;
    co_await within(_hurried, TO_CHEER);
    reward();
    co_await within(_hurried, REWARD * A_MINUTE);
    stop();
    // The last of them is still leaving the field, and the next war may begin meanwhile.
    std::vector<std::unique_ptr<Warrior>> leaving = std::move(_warriors);
    co_await seconds(1);
}

void BaseWar::begin() {
    _field.rise();
    _phase = RUNS;
    _start = unix_time();
    _scores.clear();
    kept()["holder"] = int64_t(NO_SCHOOL);
    _warriors = make_warriors(_world, *_field.area());
    for (const auto& warrior : _warriors) {
        fight(warrior->fighter());
    }
    _world.say_all(relayed("NET_MSG_CTF_START_2ALL_AC", ByteRecord(12).u32(8, int64_t(_start))));
    for (Hero* hero : _world.heroes()) {
        if (hero->player) {
            land(*hero);
        }
    }
}

void BaseWar::decide() {
    _phase = DECIDED;
    _field.close();
    size_t school = _field.winner(2).value_or(NO_SCHOOL);
    _last_start = _start;
    _last_end = unix_time();
    Record& all = kept();
    all["holder"] = int64_t(school);
    std::string when = utc_text(_last_end);
    remember(all["results"], {{"LogDate", when}, {"s", int64_t(school)}});
    for (Hero* hero : _field.players()) {
        const BaseWarScores::Score& own = _scores.of(*hero);
        int64_t bonus = own.school == school ? 50 : 20;
        Record& mine = record_in(hero->kept(), "baseWar");
        mine["points"] = integer(mine, "points") + own.points + bonus;
        remember(mine["wars"], {{"LogDate", when}, {"TotalPoint", own.points}, {"RewardPoint", bonus}});
    }
    _world.say_all(relayed("NET_MSG_CTF_DONE_AF_AC", ByteRecord(10).u16(8, uint32_t(school))));
}

void BaseWar::reward() {
    constexpr std::array<std::pair<int, int>, 4> BUFFS{{{3, 0}, {10, 0}, {32, 0}, {45, 0}}};
    _phase = REWARDS;
    _field.say(_scores.statistics(BaseWarScores::PLAYERS));
    _field.say(_scores.statistics(BaseWarScores::CLUBS));
    ByteRecord buffs(16 + 8 * BUFFS.size());
    buffs.u32(12, BUFFS.size());
    for (size_t i = 0; i < BUFFS.size(); ++i) {
        buffs.u16(16 + 8 * i, uint32_t(BUFFS[i].first)).u16(18 + 8 * i, uint32_t(BUFFS[i].second)).u16(20 + 8 * i, 1);
    }
    _field.say(relayed("NET_MSG_CTF_REWARD_INFO", buffs));
    _ranking = _scores.ranking();
    _world.say_all(*_ranking);
    _field.say(relayed("NET_MSG_CTF_REWARD_FC", ByteRecord(8)));
}

void BaseWar::stop() {
    _phase = CLOSED;
    _joined.clear();
    double next = _world.timetable.next("war") + READY * A_MINUTE;
    _world.say_all(relayed("NET_MSG_CTF_STOP_AC", ByteRecord(16).u16(8, uint32_t(holder())).u32(12, int64_t(next))));
    for (Hero* hero : _field.players()) {
        hero->side = 0;
        go_home(_world, *hero);
    }
    for (const auto& warrior : _warriors) {
        warrior->fighter().vanish();
    }
    _field.sink();
}

// ---- taking part

Value join_result(bool to_join, int place, int why = 0) {
    return relayed("NET_MSG_CTF_JOIN_RESULT_AC", ByteRecord(20).u32(8, int(to_join)).u32(12, place).u32(16, why));
}

void BaseWar::join(Hero& hero) {
    constexpr int OTHER_CHANNEL = 2, LOW_LEVEL = 3, TOO_LATE = 5, REFUSED = -1;
    constexpr double WAITS = 3;
    int problem = hero.player->channel != BaseWarField::CHANNEL ? OTHER_CHANNEL
                  : hero.level() < LEAST_LEVEL                  ? LOW_LEVEL
                  : _phase != OPEN && _phase != RUNS            ? TOO_LATE
                                                                : 0;
    if (problem != 0) {
        return hero.say(join_result(true, REFUSED, problem));
    }
    _joined.insert(hero.id());
    hero.say(join_result(true, _phase == RUNS ? 1 : 0));
    if (_phase == RUNS) {
        after(_life, WAITS, [this, hero = Ref(&hero)] {
            if (hero && _phase == RUNS && _joined.contains(hero->id())) {
                enter(*hero);
            }
        });
    }
}

void BaseWar::cancel(Hero& hero) {
    _joined.erase(hero.id());
    hero.say(join_result(false, 0));
}

void BaseWar::leave(Hero& hero) {
    if (hero.area == _field.area()) {
        cancel(hero);
        hero.side = 0;
        go_home(_world, hero);
    }
}

void BaseWar::enter(Hero& hero) {
    hero.say(relayed("NET_MSG_CTF_UPDATE_QUEUE_AC", ByteRecord(12)));
    _field.fetch(hero);
}

// Whoever is on the field while it runs fights there, also one who came on foot to hunt.
void BaseWar::land(Hero& hero) {
    hero.say(status());
    if (_ranking && hero.player->is_new) {
        hero.say(*_ranking);
    }
    if (_phase == RUNS && hero.area == _field.area()) {
        fight(hero);
        hero.say(_field.state());
    } else if (_phase == RUNS && _joined.contains(hero.id())) {
        enter(hero);
    }
}

void BaseWar::fight(Hero& hero) {
    constexpr int A_KILL = 10;
    hero.side = int64_t(school_of(hero.character)) + 1;
    _scores.of(hero);
    if (std::exchange(_watched[&hero], &hero)) {
        return;  // he landed twice
    }
    hero.won.connect(_life, [this, &hero](Hero&) {
        ++_scores.of(hero).kills;
        _scores.of(hero).points += A_KILL;
    });
    hero.beaten.connect(_life, [this, &hero](Hero&) { ++_scores.of(hero).deaths; });
}

// ---- how it stands

Value BaseWar::status() const {
    double start = _phase == CLOSED ? _world.timetable.next("war") + READY * A_MINUTE : _start;
    return relayed("NET_MSG_CTF_SYNC_STATUS_AC", ByteRecord(84)
                                                     .u32(8, _phase)
                                                     .u32(12, int64_t(start))
                                                     .u16(16, LEAST_LEVEL)
                                                     .u16(18, uint32_t(holder()))
                                                     .u32(24, int64_t(_last_start))
                                                     .u32(28, int64_t(_last_end))
                                                     .u32(32, PLAY)
                                                     .u32(36, REWARD)
                                                     .u32(64, PLACES)
                                                     .u32(76, 1));
}

void BaseWar::tell_plan(Hero& hero) const {
    constexpr double MINUTES_OF_HOUR = 60;
    const Record& mine = record(hero.kept(), "baseWar");
    double next = _world.timetable.next("war") + READY * A_MINUTE;
    hero.say({{"t", "sysInfo"},
              {"k", "ctf"},
              {"tz", 420},
              {"cfg",
               {{"cycle", Timetable::ROUND / MINUTES_OF_HOUR},
                {"ready", READY},
                {"play", PLAY},
                {"reward", REWARD},
                {"lv", LEAST_LEVEL},
                {"max", PLACES}}},
              {"stat", List{{{"State", int(RUNS)}, {"LogDate", utc_text(next - Timetable::ROUND * A_MINUTE)}}}},
              {"res", at(kept(), "results")},
              {"cp", integer(mine, "points")},
              {"me", at(mine, "wars")}});
}

const WorldPart<BaseWar> MADE;

}  // namespace
}  // namespace gateway
