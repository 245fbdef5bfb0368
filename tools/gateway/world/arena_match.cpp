// Four clubs on one field. Whoever beats somebody of another one takes points from it, twice as many in the second
// half. Everybody else hears how it goes.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "gateway/world/clubs.h"
#include "gateway/world/match_maker.h"
#include "gateway/world/match_result.h"

#include <algorithm>
#include <array>
#include <numbers>

namespace gateway {
namespace {

constexpr int64_t ID = 2, POINTS_AT_FIRST = 80;
// In seconds, as points() splits it into minutes and seconds.
constexpr double LONGEST = 150;

// Those that nobody can join.
struct OtherClub {
    int64_t id;
    std::string_view name, master, member;
};
// The ids share one range with those of real clubs: a club with one of these ids would be taken
// for the one listed here and get no entry of its own.
constexpr std::array<OtherClub, 3> OTHERS{{{9001, "แมวเหมียวเก้าชีวิต", "แมวส้ม", "แมวลาย"},
                                           {9002, "เรือใบกระดาษ", "กัปตันโมจิ", "ลูกเรือ"},
                                           {9003, "ชมรมคนนอนดึก", "นกฮูก", "ตาปรือ"}}};

struct Contender {
    int64_t id;
    std::string name, master;
    int64_t points = POINTS_AT_FIRST, kills = 0, deaths = 0;
};

Value contents(List values) { return relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS_MSGPACK", std::move(values)); }

// One match, from the gathered characters to the closing of the field. The points are kept here
// whether there is a field or not, so a match that no player attends still runs and has a winner.
// It is constructed, played once, and then asked for its ranks.
class ArenaMatch {
public:
    // Without a field they fight somewhere out of sight.
    ArenaMatch(World& world, MatchMaker& maker, const std::vector<int64_t>& characters);

    // Takes the characters by value, so that the coroutine keeps its own copy across its waits.
    Task<> play(std::vector<int64_t> characters);
    // Sorts a copy and leaves _clubs as it is. The order among clubs with equal points isn't
    // defined.
    std::vector<Contender> ranks() const {
        std::vector<Contender> all = _clubs;
        std::ranges::sort(all, std::greater(), &Contender::points);
        return all;
    }

private:
    // Null for an id that doesn't take part. The pointer holds until another club is added, which
    // happens in the constructor alone.
    Contender* club(int64_t id) {
        auto found = std::ranges::find(_clubs, id, &Contender::id);
        return found == _clubs.end() ? nullptr : &*found;
    }
    void set_up(int64_t channel);
    void count(int64_t loser, int64_t winner);
    // True from 74 seconds on, as 75 itself isn't less than half of 150. The announcement in play
    // is timed to this same moment.
    bool is_doubled() const { return _left < LONGEST / 2; }

    Task<> fetch(std::vector<int64_t> characters);
    Value points() const;
    void tell_all(Hero& hero) const;
    void say_news() const;
    void say_outside(const Value& event) const;
    void say_results() const;

    World& _world;
    MatchMaker& _maker;
    std::unique_ptr<MatchField> _field;
    std::vector<Contender> _clubs;
    double _left = LONGEST;
    // Declared last and so destroyed first, before the field whose signals were connected with it
    // and call into this object.
    Life _life;
};

ArenaMatch::ArenaMatch(World& world, MatchMaker& maker, const std::vector<int64_t>& characters)
    : _world(world), _maker(maker) {
    for (const OtherClub& other : OTHERS) {
        _clubs.push_back({.id = other.id, .name = std::string(other.name), .master = std::string(other.master)});
    }
    for (int64_t character : characters) {
        Hero* hero = world.hero(character);
        Club own = hero ? club_of(world, *hero) : Club();
        // Several heroes of one club make one contender. A hero who isn't found or has no club
        // adds none.
        if (own && !club(own.id())) {
            _clubs.push_back({.id = own.id(),
                              .name = std::string(own.name()),
                              .master = std::string(text(own.kept(), "masterName"))});
        }
        // The first hero with a player decides the channel; once there is a field, the others
        // don't change it. If nobody has a player, there is no field at all.
        if (hero && hero->player && !_field) {
            set_up(hero->player->channel);
        }
    }
}

void ArenaMatch::set_up(int64_t channel) {
    constexpr float APART = 150;
    _field = std::make_unique<MatchField>(_world, channel, ARENA_FIELD);
    _field->came.connect(_life, [this](Hero& hero) { tell_all(hero); });
    // The side of a fighter is the id of its club, set for the players in fetch and for the others
    // below.
    _field->beaten.connect(_life, [this](Hero& loser, Hero& winner) { count(loser.side, winner.side); });
    for (size_t i = 0; i < OTHERS.size(); ++i) {
        // Splits the circle into four and leaves out angle 0. The three clubs stand at 90, 180 and
        // 270 degrees, which is about (150, 0), (0, 150) and (-150, 0) in x and z. The free place
        // at (0, -150) is where fetch puts the players.
        float angle = 2 * std::numbers::pi_v<float> * float(i + 1) / float(OTHERS.size() + 1);
        _field->begins[OTHERS[i].id] = Vec3{APART * std::sin(angle), 0, -APART * std::cos(angle)};
        _field->add_fellow(OTHERS[i].master, OTHERS[i].id);
        _field->add_fellow(OTHERS[i].member, OTHERS[i].id);
    }
}

void ArenaMatch::count(int64_t loser, int64_t winner) {
    constexpr int64_t A_KILL = 5, A_DEATH = 3;
    Contender *lost = club(loser), *won = club(winner);
    // A side that isn't in the match changes nothing, not even for the other one.
    if (lost && won) {
        ++lost->deaths;
        ++won->kills;
        // The loss is the same in both halves and stops at zero: 2 points become 0, not -1. Just
        // the gain doubles. From 80 points each, a kill makes 77 and 85 in the first half, 77 and
        // 90 in the second.
        lost->points = std::max<int64_t>(0, lost->points - A_DEATH);
        won->points += is_doubled() ? 2 * A_KILL : A_KILL;
    }
}

// ---- what is told

Value ArenaMatch::points() const {
    // The head holds the time left and the number of clubs, then 48 bytes follow for each club.
    // Four clubs make 28 + 192 = 220 bytes. With 149 seconds left the head says 2 minutes and 29
    // seconds.
    constexpr size_t BEGIN = 28, WIDTH = 48, NAME = 33;
    constexpr int A_MINUTE = 60;
    ByteRecord packet(BEGIN + WIDTH * _clubs.size());
    packet.u32(16, int(_left) / A_MINUTE).u32(20, int(_left) % A_MINUTE).u32(24, int64_t(_clubs.size()));
    for (size_t at = BEGIN; const Contender& club : _clubs) {
        packet.u32(at + 4, club.id).u32(at + 8, club.points).text(at + 12, NAME, club.name);
        at += WIDTH;
    }
    return relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS", packet);
}

void ArenaMatch::tell_all(Hero& hero) const {
    hero.say(contents({4, "ศึกรวมคลับ", 0, 0, 1}));
    hero.say(points());
}

// For players who aren't on the field. Without a field that is everybody who has a player.
void ArenaMatch::say_outside(const Value& event) const {
    for (Hero* hero : _world.heroes()) {
        if (hero->player && !(_field && hero->area == &_field->area())) {
            hero->say(event);
        }
    }
}

void ArenaMatch::say_news() const {
    constexpr size_t BEGIN = 12, WIDTH = 40;
    std::vector<Contender> all = ranks();
    ByteRecord packet(BEGIN + WIDTH * all.size());
    packet.u16(8, uint32_t(all.size()));
    for (size_t i = 0; i < all.size(); ++i) {
        // Places count from 1. The name gets what the place leaves of the 40 bytes, which is 34.
        packet.u16(BEGIN + WIDTH * i + 4, uint32_t(i + 1)).text(BEGIN + WIDTH * i + 6, WIDTH - 6, all[i].name);
    }
    say_outside(relayed("NET_MSG_GCTRL_CLUB_ARENA_REMAIN_BRD", {_left}));
    say_outside(relayed("NET_MSG_GCTRL_CLUB_ARENA_RANKING_UPDATE", packet));
}

// Needs a field; play returns before this when there is none.
void ArenaMatch::say_results() const {
    constexpr int OTHER = 0, CLUB = 5, REWARD = 4096, BY_CLUB = 3, POINTS = 1;
    constexpr double TO_LOOK = 30;
    std::vector<Contender> all = ranks();
    List ids, names;
    for (size_t i = 0; i < all.size(); ++i) {
        const Contender& c = all[i];
        ids.push_back(c.id);
        names.emplace_back(c.name);
        _field->say(contents({2, List{i + 1, 0, c.id, c.name, c.master, c.points, c.kills, c.deaths, c.deaths}}));
    }
    _field->say(contents({9, ids, names, 0, 0}));
    say_table(*_field, {MatchKind::ARENA,
                        "คลับ",
                        POINTS,
                        BY_CLUB,
                        {{CLUB, "คลับ"}, {OTHER, "แต้ม"}, {OTHER, "ฆ่า"}, {OTHER, "ตาย"}, {REWARD, "รางวัล"}}});
    // The last number of a row is a twentieth of the points in whole numbers, so 80 and 99 both
    // give 4.
    for (const Contender& c : all) {
        say_row(*_field, 0, c.id, {cell("", c.id), cell("", c.points), cell("", c.kills), cell("", c.deaths), cell("")},
                c.points / 20);
    }
    say_end(*_field, TO_LOOK);
}

// ---- from the begin to the end

Task<> ArenaMatch::fetch(std::vector<int64_t> characters) {
    std::map<int64_t, int64_t> sides;
    for (int64_t character : characters) {
        Hero* hero = _world.hero(character);
        Club own = hero ? club_of(_world, *hero) : Club();
        if (own) {
            _field->begins[own.id()] = Vec3{0, 0, -150};
            sides[character] = own.id();
        }
    }
    co_await _field->fetch(std::move(sides));
}

// Brings the players in, counts the time down, tells the world who won, and then, if there is a
// field, shows the results there for a while before closing it. Without a field the same countdown
// runs and just those outside hear of it.
Task<> ArenaMatch::play(std::vector<int64_t> characters) {
    constexpr int BEGIN = 7, END = 8, OVER = 1, EVERY = 5, DOUBLE = 10, NEWS_EVERY = 15;
    constexpr double TO_LOOK = 30;
    // Does nothing without a field, so the countdown needn't ask each time.
    auto say = [this](const Value& event) {
        if (_field) {
            _field->say(event);
        }
    };
    if (_field) {
        co_await fetch(characters);
    }
    say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS", ByteRecord(12).u32(8, BEGIN)));
    // The time left is a member and not a local, because is_doubled, points and say_news read it
    // during the countdown.
    for (; _left > 0; --_left) {
        // Where nobody looks, nothing moves: there the dice decide.
        if ((!_field || !_field->area().is_awake()) && random_integer(0, 5) == 0) {
            auto any = [this] { return _clubs[size_t(random_integer(0, int64_t(_clubs.size()) - 1))].id; };
            // Both draws may hit the same club; then this round passes without a kill.
            if (int64_t loser = any(), winner = any(); loser != winner) {
                count(loser, winner);
            }
        }
        // The time goes down in whole steps from 150, so comparing for equality is exact, and this
        // is said once, in the first round that counts double.
        if (_left == LONGEST / 2 - 1) {
            say(contents({DOUBLE, true}));
        }
        if (int(_left) % EVERY == 0) {
            say(points());
        }
        if (int(_left) % NEWS_EVERY == 0) {
            say_news();
        }
        // The one wait in the loop, and so what paces it. A true result ends the countdown early,
        // with time still left.
        if (co_await _maker.hurried(ID)) {
            break;
        }
    }
    // Never empty, since the constructor always adds the three other clubs; all[0] below relies on
    // that.
    std::vector<Contender> all = ranks();
    say_outside(relayed("NET_MSG_GCTRL_CLUB_ARENA_END_BRD", ByteRecord(41).text(8, 33, all[0].name)));
    if (!_field) {
        co_return;
    }
    // Fights end before the results are told. No wait lies between here and say_results, which
    // ranks the clubs anew, so its table agrees with the winner named to each player.
    _field->end_fights();
    say(contents({DOUBLE, false}));
    say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS", ByteRecord(12).u32(8, END)));
    for (Hero* hero : _field->players()) {
        // For a side that isn't among the clubs this is the end of the list; the place sent is
        // then one past the last, 5 of 4, with 0 points.
        auto own = std::ranges::find(all, hero->side, &Contender::id);
        hero->say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS", ByteRecord(80)
                                                                 .u32(8, OVER)
                                                                 .text(20, 33, all[0].name)
                                                                 .u32(56, all[0].points)
                                                                 .u32(60, own - all.begin() + 1)
                                                                 .u32(64, own == all.end() ? 0 : own->points)));
    }
    say_results();
    // Leaves time to look at the results: at most 30 rounds, fewer if nobody plays there any
    // longer or the match is hurried.
    for (double left = TO_LOOK; left > 0 && _field->is_played() && !co_await _maker.hurried(ID); --left) {
    }
    co_await _field->close();
}

// Holds one match from the announcement to the end. The ranks are saved after play has finished
// and before the maker is told, so whoever asks after that gets this match and not the one before.
Task<> hold(World* world, MatchMaker* maker, std::vector<Contender>* last) {
    constexpr double PATIENCE = 60;
    world->say_all(relayed("NET_MSG_GCTRL_CLUB_ARENA_START_BRD", ByteRecord(45).u32(8, 1)));
    std::vector<int64_t> characters = co_await maker->gather(ID, PATIENCE);
    ArenaMatch match(*world, *maker, characters);
    co_await match.play(characters);
    *last = match.ranks();
    maker->end(ID);
}

// The lists belong together by position: the club at position i has rank i + 1. Before the first
// match they are empty.
void tell_last(Hero& hero, const std::vector<Contender>& last) {
    List ids, ranks, names;
    for (size_t i = 0; i < last.size(); ++i) {
        ids.push_back(last[i].id);
        names.emplace_back(last[i].name);
        ranks.push_back(i + 1);
    }
    hero.say(contents({9, ids, names, 0, 0}));
    hero.say(contents({11, 0, 0, ids, ranks}));
}

// The functions given to the maker keep a pointer to this object and to _last, so it has to stay
// in place as long as the maker may call them.
class ArenaMatches {
public:
    explicit ArenaMatches(World& world) {
        auto& maker = world.part<MatchMaker>();
        maker.add({.id = ID,
                   .key = "MATCH_CLUB_ARENA",
                   .field = ARENA_FIELD,
                   .places = 8,
                   .problem = [&world](const Hero& hero) { return club_of(world, hero) ? "" : "ERROR_CLUB"; },
                   .ask_for_last = [this](Hero& hero) { tell_last(hero, _last); }});
        maker.plan("arena", 7, ID, [this, &world, &maker] { return hold(&world, &maker, &_last); });
        world.on("sysInfo/arena", [](Hero& hero, const Value&) { hero.say({{"t", "sysInfo"}, {"k", "arena"}}); });
    }

private:
    std::vector<Contender> _last;  // how the last one ended
};

const WorldPart<ArenaMatches> MADE;

}  // namespace
}  // namespace gateway
