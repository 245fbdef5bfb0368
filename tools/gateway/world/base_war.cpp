// The war of the schools for the power plant, on the first channel: a minute to register, four to fight, one to look at
// the results. It comes by the timetable; /practice/event?name=war begins it at once, and after that goes on to its
// next part without waiting.
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/characters.h"
#include "gateway/world/base_stone.h"
#include "gateway/world/clubs.h"
#include "gateway/world/relay.h"
#include "gateway/world/travel.h"
#include "gateway/world/utc_text.h"
#include "gateway/world/warrior.h"

#include <algorithm>

namespace gateway {
namespace {

constexpr int64_t CHANNEL = 1, LEAST_LEVEL = 1, PLACES = 20;
constexpr int64_t READY = 1, PLAY = 4, REWARD = 1;  // minutes
constexpr double A_MINUTE = 60;
const Value FIELD{222, 0};

enum Phase : uint32_t { CLOSED, OPEN, RUNS, DECIDED, REWARDS };

// The latest first.
void remember(Value& all, Value one) {
    constexpr size_t MOST = 6;
    List& entries = all.is_array() ? all.as_array() : all.emplace_array();
    entries.insert(entries.begin(), std::move(one));
    entries.resize(std::min(entries.size(), MOST));
}

struct Score {
    std::string name, club = {};
    int64_t club_id = 0, class_bit = 0;
    size_t school = NO_SCHOOL;
    int64_t kills = 0, deaths = 0, damage = 0, points = 0;
};

Value statistics(const std::vector<Score>& some, uint32_t number) {
    constexpr size_t BEGIN = 16, WIDTH = 104, NAME = 33;
    ByteRecord packet(BEGIN + WIDTH * some.size());
    packet.u16(8, number).u32(12, int64_t(some.size()));
    for (size_t at = BEGIN; const Score& s : some) {
        packet.u32(at, s.kills).u32(at + 4, s.deaths).u32(at + 8, s.deaths).u32(at + 12, s.damage);
        packet.u32(at + 20, s.points)
            .u32(at + 24, s.club_id)
            .u32(at + 28, s.class_bit)
            .u16(at + 32, uint32_t(s.school));
        packet.text(at + 34, NAME, s.name).text(at + 67, NAME, s.club);
        at += WIDTH;
    }
    return relayed("NET_MSG_CTF_STATISTICS_FC", packet);
}

Value ranking(std::vector<Score> some, const std::vector<Score>& clubs) {
    constexpr size_t BEGIN = 12, WIDTH = 48, NAME = 33, MOST = 10;
    some.resize(std::min(some.size(), MOST));
    some.insert(some.end(), clubs.begin(), clubs.begin() + ptrdiff_t(std::min(clubs.size(), MOST)));
    ByteRecord packet(BEGIN + WIDTH * some.size());
    packet.u32(8, int64_t(some.size()));
    for (size_t at = BEGIN; const Score& s : some) {
        packet.u16(at, uint32_t(s.school)).u32(at + 4, s.class_bit).u32(at + 44, s.club_id);
        packet.text(at + 8, NAME, s.club_id != 0 ? s.club : s.name);
        at += WIDTH;
    }
    return relayed("NET_MSG_CTF_RANKING_FAC", packet);
}

// What is no longer true in a moment isn't repeated to those who ask for what they missed.
void say_once(const Hero& hero, const Value& packet) { hero.player->line.say(packet); }

class BaseWar {
public:
    explicit BaseWar(World& world) : _world(world) {
        world.on("sys/1418", [this](Hero& hero, const Value& m) { body_number(m) != 0 ? join(hero) : cancel(hero); });
        world.on("sys/1435", this, &BaseWar::leave);
        world.on("sysInfo/ctf", this, &BaseWar::tell_plan);
        world.landed.connect(_life, [this](Hero& hero) { land(hero); });
        // Whoever loses the connection has to register again.
        world.left.connect(_life, [this](Hero& hero) { _joined.erase(integer(hero.character, "id")); });
        world.timetable.add("war", 1, [this] { begin_if_closed(); }, [this] { go_on(); });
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

    void set_up_field();
    void hit_stone(BaseStone& stone, Hero& by, int64_t damage);
    void tell_stone(const BaseStone& stone, bool to_all);
    void tell_allies() const;
    void let_time_pass();

    Value status() const;
    void tell_plan(Hero& hero) const;
    void say_field(const Value& event) const;
    std::vector<Hero*> players_on_field() const;
    // Who holds at least so many.
    std::optional<size_t> winner(size_t least) const;
    Score& score(const Hero& hero);
    std::vector<Score> best(bool clubs) const;
    Record& kept() const { return _world.common("baseWar"); }
    size_t holder() const { return size_t(integer(kept(), "holder", NO_SCHOOL)); }

    World& _world;
    Phase _phase = CLOSED;
    double _start = 0, _last_start = 0, _last_end = 0;  // as unix time
    Area* _field = nullptr;
    std::vector<BaseStone*> _stones;
    std::vector<std::unique_ptr<Warrior>> _warriors;
    std::set<int64_t> _joined;         // characters
    std::map<int64_t, Score> _scores;  // by character
    std::map<const Hero*, Ref<Hero>> _watched;
    std::set<const BaseStone*> _changed;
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
    for (double left = PLAY * A_MINUTE; left > 0 && !winner(_stones.size()); --left) {
        let_time_pass();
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
    set_up_field();
    _phase = RUNS;
    _start = unix_time();
    _scores.clear();
    kept()["holder"] = int64_t(NO_SCHOOL);
    for (BaseStone* stone : _stones) {
        stone->rise();
    }
    _warriors = make_warriors(_world, *_field);
    for (const auto& warrior : _warriors) {
        fight(warrior->fighter());
    }
    _world.say_all(relayed("NET_MSG_CTF_START_2ALL_AC", ByteRecord(12).u32(8, int64_t(_start))));
    for (Hero* hero : players_on_field()) {
        land(*hero);
    }
    for (int64_t character : std::set(_joined)) {
        Hero* hero = _world.hero(character);
        if (hero && hero->player && hero->area != _field) {
            enter(*hero);
        }
    }
}

void BaseWar::decide() {
    _phase = DECIDED;
    for (BaseStone* stone : _stones) {
        stone->close();
    }
    size_t school = winner(2).value_or(NO_SCHOOL);
    _last_start = _start;
    _last_end = unix_time();
    Record& all = kept();
    all["holder"] = int64_t(school);
    std::string when = utc_text(_last_end);
    remember(all["results"], {{"LogDate", when}, {"s", int64_t(school)}});
    for (Hero* hero : players_on_field()) {
        Score& own = score(*hero);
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
    say_field(statistics(best(false), 1));
    say_field(statistics(best(true), 2));
    ByteRecord buffs(16 + 8 * BUFFS.size());
    buffs.u32(12, BUFFS.size());
    for (size_t i = 0; i < BUFFS.size(); ++i) {
        buffs.u16(16 + 8 * i, uint32_t(BUFFS[i].first)).u16(18 + 8 * i, uint32_t(BUFFS[i].second)).u16(20 + 8 * i, 1);
    }
    say_field(relayed("NET_MSG_CTF_REWARD_INFO", buffs));
    _ranking = ranking(best(false), best(true));
    _world.say_all(*_ranking);
    say_field(relayed("NET_MSG_CTF_REWARD_FC", ByteRecord(8)));
}

void BaseWar::stop() {
    _phase = CLOSED;
    _joined.clear();
    double next = _world.timetable.next("war") + READY * A_MINUTE;
    _world.say_all(relayed("NET_MSG_CTF_STOP_AC", ByteRecord(16).u16(8, uint32_t(holder())).u32(12, int64_t(next))));
    for (Hero* hero : players_on_field()) {
        hero->side = 0;
        go_home(_world, *hero);
    }
    for (const auto& warrior : _warriors) {
        warrior->fighter().vanish();
    }
    for (BaseStone* stone : _stones) {
        stone->sink();
    }
}

// ---- taking part

Value join_result(bool to_join, int place, int why = 0) {
    return relayed("NET_MSG_CTF_JOIN_RESULT_AC", ByteRecord(20).u32(8, int(to_join)).u32(12, place).u32(16, why));
}

void BaseWar::join(Hero& hero) {
    constexpr int OTHER_CHANNEL = 2, LOW_LEVEL = 3, TOO_LATE = 5, REFUSED = -1;
    constexpr double WAITS = 3;
    int problem = hero.player->channel != CHANNEL    ? OTHER_CHANNEL
                  : hero.level() < LEAST_LEVEL       ? LOW_LEVEL
                  : _phase != OPEN && _phase != RUNS ? TOO_LATE
                                                     : 0;
    if (problem != 0) {
        return hero.say(join_result(true, REFUSED, problem));
    }
    _joined.insert(integer(hero.character, "id"));
    hero.say(join_result(true, _phase == RUNS ? 1 : 0));
    if (_phase == RUNS) {
        after(_life, WAITS, [this, hero = Ref(&hero)] {
            if (hero && _phase == RUNS && _joined.contains(integer(hero->character, "id"))) {
                enter(*hero);
            }
        });
    }
}

void BaseWar::cancel(Hero& hero) {
    _joined.erase(integer(hero.character, "id"));
    hero.say(join_result(false, 0));
}

void BaseWar::leave(Hero& hero) {
    if (hero.area == _field) {
        cancel(hero);
        hero.side = 0;
        go_home(_world, hero);
    }
}

void BaseWar::enter(Hero& hero) {
    constexpr double AROUND = 60;
    hero.say(relayed("NET_MSG_CTF_UPDATE_QUEUE_AC", ByteRecord(12)));
    auto aside = float(random_real(-AROUND, AROUND));
    _world.send_to(hero, FIELD, _field->ground().at(_field->start.x + aside, _field->start.z));
}

// Whoever comes to the field on foot fights too.
void BaseWar::land(Hero& hero) {
    hero.say(status());
    if (_ranking && hero.player->is_new) {
        hero.say(*_ranking);
    }
    if (hero.area != _field || _phase != RUNS) {
        return;
    }
    fight(hero);
    ByteRecord packet(50);
    for (const BaseStone* stone : _stones) {
        packet.place(8 + 12 * stone->index, stone->place);
        packet.u16(44 + 2 * stone->index, uint32_t(stone->owner));
    }
    hero.say(relayed("NET_MSG_CTF_START_2PLAYERS_FC", packet));
}

void BaseWar::fight(Hero& hero) {
    constexpr int A_KILL = 10;
    hero.side = int64_t(school_of(hero.character)) + 1;
    score(hero);
    if (std::exchange(_watched[&hero], &hero)) {
        return;  // he landed twice
    }
    hero.won.connect(_life, [this, &hero](Hero&) {
        ++score(hero).kills;
        score(hero).points += A_KILL;
    });
    hero.beaten.connect(_life, [this, &hero](Hero&) { ++score(hero).deaths; });
}

// ---- the field

void BaseWar::set_up_field() {
    if (_field) {
        return;
    }
    _field = _world.area(CHANNEL, FIELD);
    _stones = _field->all<BaseStone>();
    for (BaseStone* stone : _stones) {
        stone->hit.connect(_life, [this, stone](Hero& by, int64_t damage) { hit_stone(*stone, by, damage); });
        stone->taken.connect(_life, [this, stone](Hero& by) {
            constexpr int A_STONE = 30;
            score(by).points += A_STONE;
            tell_stone(*stone, true);
        });
    }
}

void BaseWar::hit_stone(BaseStone& stone, Hero& by, int64_t damage) {
    constexpr int64_t A_POINT = 50;
    score(by).points += (score(by).damage % A_POINT + damage) / A_POINT;
    score(by).damage += damage;
    _changed.insert(&stone);
}

void BaseWar::tell_stone(const BaseStone& stone, bool to_all) {
    ByteRecord packet(48);
    packet.u16(16, uint32_t(as_integer(at(stone.type(), size_t(0)))))
        .u16(18, uint32_t(as_integer(at(stone.type(), 1))));
    for (size_t i = 0; i < SCHOOLS; ++i) {
        packet.u32(20 + 4 * i, stone.left[i]);
    }
    packet.u16(32, uint32_t(stone.owner)).place(36, stone.place);
    Value news = relayed("NET_MSG_CTF_CROW_AUTHED", packet);
    _changed.erase(&stone);
    if (to_all) {
        return _world.say_all(news);
    }
    for (Hero* hero : players_on_field()) {
        say_once(*hero, news);
    }
}

// Once a second while they fight. Where nobody looks, nothing moves: there the dice decide.
void BaseWar::let_time_pass() {
    constexpr double HOLDS = 30;
    for (const BaseStone* stone : std::set(_changed)) {
        tell_stone(*stone, false);
    }
    tell_allies();
    if (!_field->is_awake() && random_real() * HOLDS < 1) {
        BaseStone& stone = *_stones[size_t(random_integer(0, int64_t(_stones.size()) - 1))];
        stone.owner = size_t(random_integer(0, SCHOOLS - 1));
        tell_stone(stone, true);
    }
}

void BaseWar::tell_allies() const {
    std::vector<Hero*> all = _field->all<Hero>();
    for (Hero* hero : players_on_field()) {
        std::vector<Vec3> allies;
        for (const Hero* other : all) {
            if (other != hero && school_of(other->character) == school_of(hero->character)) {
                allies.push_back(other->place);
            }
        }
        ByteRecord packet(28 + 12 * allies.size());
        packet.u32(12, int64_t(allies.size()));
        for (size_t i = 0; i < allies.size(); ++i) {
            packet.place(28 + 12 * i, allies[i]);
        }
        say_once(*hero, relayed("NET_MSG_CTF_UPDATE_PLAYERS_VECTOR_FC", packet));
    }
}

// ---- how it stands

std::optional<size_t> BaseWar::winner(size_t least) const {
    for (size_t school = 0; school < SCHOOLS; ++school) {
        if (size_t(std::ranges::count(_stones, school, &BaseStone::owner)) >= least) {
            return school;
        }
    }
    return std::nullopt;
}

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

void BaseWar::say_field(const Value& event) const {
    for (Hero* hero : players_on_field()) {
        hero->say(event);
    }
}

std::vector<Hero*> BaseWar::players_on_field() const {
    std::vector<Hero*> all = _field ? _field->all<Hero>() : std::vector<Hero*>();
    std::erase_if(all, [](const Hero* hero) { return !hero->player; });
    return all;
}

Score& BaseWar::score(const Hero& hero) {
    auto [entry, is_new] = _scores.try_emplace(integer(hero.character, "id"));
    if (is_new) {
        Club club = club_of(_world, hero);
        entry->second = {.name = std::string(text(hero.character, "name")),
                         .club = club ? std::string(text(club.kept(), "name")) : "",
                         .club_id = club ? club.id() : 0,
                         .class_bit = hero.class_bit(),
                         .school = school_of(hero.character)};
    }
    return entry->second;
}

std::vector<Score> BaseWar::best(bool clubs) const {
    constexpr size_t MOST = 20;
    std::map<int64_t, Score> all;
    for (const auto& [character, one] : _scores) {
        if (clubs && one.club_id == 0) {
            continue;
        }
        auto [entry, is_new] = all.try_emplace(clubs ? one.club_id : character, one);
        Score& sum = entry->second;
        if (!is_new) {
            sum.kills += one.kills;
            sum.deaths += one.deaths;
            sum.damage += one.damage;
            sum.points += one.points;
        }
        sum.club_id = clubs ? one.club_id : 0;
    }
    std::vector<Score> sorted;
    sorted.reserve(all.size());
    for (auto& [key, one] : all) {
        sorted.push_back(std::move(one));
    }
    std::ranges::sort(sorted, std::greater(), &Score::points);
    sorted.resize(std::min(sorted.size(), MOST));
    return sorted;
}

const WorldPart<BaseWar> MADE;

}  // namespace
}  // namespace gateway
