// Two teams who steal each other's flag. Whoever has touched the other one's and comes home with it scores; when he
// falls, it is back at its place.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "gateway/world/match_maker.h"
#include "gateway/world/match_result.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

constexpr int64_t ID = 1, ENOUGH = 3;
constexpr double LONGEST = 180;

// The sides are 1 and 2, so arrays by side have three places and the first stays unused. A hero
// with side 0 plays in no team.
enum Side : int64_t { RED = 1, BLUE };
int64_t other(int64_t side) { return side == RED ? BLUE : RED; }

// Stands at its team's place while nobody carries it.
class Flag final : public Thing {
public:
    Flag(int64_t of, Vec3 where) : Thing(VILLAGER, new_number(), where), side(of) {}

    const int64_t side;
    bool is_home = true;

    // The flag hides while it is carried, since move_flags() clears is_home as soon as somebody
    // has it.
    bool is_there() const override { return is_home; }
    std::vector<Value> look() const override {
        constexpr int64_t MAIN = 51, FIRST = 35;
        return {{{"t", "crow"},
                 {"gid", number},
                 {"cid", {MAIN, FIRST + side - RED}},
                 {"hp", 1},
                 {"pos", triple(place)},
                 {"dir", triple({0, 0, 1})}}};
    }
};

// One match from its teams to its results. play() is the clock: in each round move_flags() settles
// who carries which flag and who scores, and then tells the field. The arrays are indexed by the
// side that a flag belongs to, so the carrier at RED is a BLUE player.
class FlagMatch {
public:
    FlagMatch(World& world, MatchMaker& maker, int64_t channel, const std::vector<int64_t>& characters)
        : _maker(maker), _field(world, channel, FLAG_FIELD) {
        constexpr float APART = 170;
        _field.begins = {{RED, {0, 0, -APART}}, {BLUE, {0, 0, APART}}};
        // Aside, where nobody's view of himself is blocked.
        for (int64_t side : {RED, BLUE}) {
            constexpr Vec3 ASIDE{45, 0, 0};
            // The teams begin at z = -170 and z = 170. RED's flag is therefore wanted at {45, 0,
            // -170}, and nearest() moves it onto the ground.
            Vec3 place = _field.area().ground().nearest(_field.begins[side] + ASIDE);
            _flags[size_t(side)] = &_field.area().add<Flag>(side, place);
        }
        _field.wish = [this](const Hero& hero) { return way_for(hero); };
        _field.came.connect(_life, [this](Hero& hero) { tell_all(hero); });
        // This comes after the flags are placed, because the fellows added here get their ways
        // from way_for(), which reads the places of the flags.
        form_teams(characters);
    }

    Task<> play();

private:
    // Players in turn, and others until both teams are complete.
    void form_teams(const std::vector<int64_t>& characters) {
        constexpr size_t A_TEAM = 3;
        std::array<size_t, 3> count{};
        // Players alternate, starting with RED: five of them make three RED and two BLUE, and one
        // BLUE fellow is added. As the first player is RED, two RED fellows are enough, while BLUE
        // may need three.
        for (int64_t side = RED; int64_t character : characters) {
            _sides[character] = side;
            ++count[size_t(side)];
            side = other(side);
        }
        constexpr std::array<std::pair<std::string_view, Side>, 5> FELLOWS{
            {{"โคมแดงน้อย", RED}, {"ไส้ตะเกียง", RED}, {"คลื่นซัด", BLUE}, {"หอยทากสายฟ้า", BLUE}, {"ปูเดินตรง", BLUE}}};
        for (auto [name, side] : FELLOWS) {
            if (count[side] < A_TEAM) {
                _field.add_fellow(name, side);
                ++count[side];
            }
        }
    }

    // Nothing here moves a flag object when it is carried, so its place remains the home of its
    // side.
    Vec3 home(int64_t side) const { return _flags[size_t(side)]->place; }
    // Towards the flag, or home with it; one of each team stays and defends.
    std::optional<Vec3> way_for(const Hero& hero) {
        if (hero.side == 0) {
            return std::nullopt;  // it is over
        }
        // A player can only carry the flag of the other side, so that is the entry to compare
        // with.
        if (_carriers[other(hero.side)].get() == &hero) {
            return home(hero.side);
        }
        // The number decides who defends: 9 stays at home, 10 and 11 go for the other flag.
        return hero.number % 3 == 0 ? home(hero.side) : home(other(hero.side));
    }

    // What the board on the screens shows.
    enum Place : int { SHOWS, TIME, LEFT, RIGHT, LEFT_SCORE = 6, LEFT_FLAG = 8, GOAL = 10 };
    static Value on_board(int place, std::string_view words, double number = 0) {
        return relayed("NET_MSG_GCTRL_MATCHING_MSGPACK_SYSTEM", {59, 0, place, words, 0, number, false});
    }
    void tell_all(Hero& hero) const {
        hero.say(on_board(LEFT, "โคมแดง"));
        hero.say(on_board(RIGHT, "โคมน้ำเงิน"));
        hero.say(on_board(GOAL, format("นำธงอีกฝ่ายกลับฐานครบ %d ครั้งก่อน ชนะ", ENOUGH)));
        hero.say(on_board(TIME, "", _left));
        // The board is switched on last, when its names, goal and time have been sent.
        hero.say(on_board(SHOWS, "1"));
    }
    void say_scores() const {
        for (int64_t side : {RED, BLUE}) {
            // RED has place 0 and BLUE 1, so the scores go to 6 and 7 and the flags to 8 and 9. An
            // empty word means that the flag is being carried.
            int place = int(side - RED);
            _field.say(on_board(LEFT_SCORE + place, "", double(_points[size_t(side)])));
            _field.say(on_board(LEFT_FLAG + place, _carriers[size_t(side)] ? "" : "flag"));
        }
    }
    void say_contents(int kind) const {
        _field.say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS", ByteRecord(12).u32(8, kind)));
    }
    void tell_words(std::string_view key, const Hero& who) const {
        constexpr int BY_KEY = 21, GOLD = 0;
        _field.say(relayed("NET_MSG_GCTRL_INSTANCE_SYSTEM_MSGPACK",
                           {BY_KEY, GOLD, List{key, 0, random_integer(0, 1), List{who.name()}}}));
    }

    void move_flags();
    void tell_way(Hero& to) const;
    void say_results() const;

    MatchMaker& _maker;
    MatchField _field;
    std::map<int64_t, int64_t> _sides;   // of players, by character
    std::array<Ref<Hero>, 3> _carriers;  // of the flag of each side
    std::array<Ref<Flag>, 3> _flags;
    std::array<int64_t, 3> _points{};
    double _left = LONGEST;
    Life _life;
};

Task<> FlagMatch::play() {
    constexpr int TO_GET_READY = 3, BEGIN = 7, END = 8, COUNT = 54, WON = 52, LOST = 53, CLOCK = 55;
    constexpr double TO_CHEER = 3, TO_LOOK = 30;
    auto system = [](int kind, int number = 0) {
        return relayed("NET_MSG_GCTRL_MATCHING_SYSTEM", ByteRecord(16).u32(8, kind).u32(12, number));
    };
    co_await _field.fetch(_sides);
    // The count includes 0, so four seconds pass before the match begins.
    for (int i = TO_GET_READY; i >= 0; --i) {
        _field.say(system(COUNT, i));
        co_await seconds(1);
    }
    say_contents(BEGIN);
    _field.say(on_board(TIME, "", _left));
    // The match ends when the time is up, a side has three points, the field is no longer played
    // on or the maker is hurried. Each round waits in hurried(), so that call sets the pace of the
    // clock.
    for (; _left > 0 && std::ranges::max(_points) < ENOUGH && _field.is_played(); --_left) {
        move_flags();
        if (co_await _maker.hurried(ID)) {
            break;
        }
    }
    _field.end_fights();
    say_contents(END);
    _field.say(relayed("NET_MSG_GCTRL_MATCHING_SYSTEM", ByteRecord(20).u32(8, CLOCK)));  // it stops
    // A draw goes to RED, also at 0 to 0.
    int64_t winner = _points[RED] >= _points[BLUE] ? RED : BLUE;
    for (Hero* hero : _field.players()) {
        hero->say(system(hero->side == winner ? WON : LOST));
    }
    co_await seconds(TO_CHEER);
    say_results();
    // Nothing is left to do but wait: the table stays for up to 30 rounds, or less if the players
    // go or the maker is hurried.
    for (double left = TO_LOOK; left > 0 && _field.is_played() && !co_await _maker.hurried(ID); --left) {
    }
    for (int64_t side : {RED, BLUE}) {
        _flags[size_t(side)]->vanish();
    }
    co_await _field.close();
}

void FlagMatch::move_flags() {
    constexpr float REACH = 40;  // who is sent to a flag stops in front of it
    for (int64_t side : {RED, BLUE}) {
        // This is a reference into _carriers, so each assignment below changes the match itself.
        Ref<Hero>& carrier = _carriers[size_t(side)];
        if (carrier && (carrier->gone || !carrier->alive())) {
            carrier = nullptr;
        }
        // Scoring comes after fallen carriers are dropped, so a dead one can't score. The
        // carrier's own flag needn't be at home for it.
        if (carrier && ground_distance(carrier->place, home(carrier->side)) < REACH) {
            constexpr int64_t A_FLAG = 10;
            ++_points[size_t(carrier->side)];
            _field.score(*carrier).points += A_FLAG;
            carrier = nullptr;
        }
        for (Hero* hero : _field.area().near<Hero>(home(side), REACH)) {
            // The first living opponent in reach takes the flag, and the test for a carrier keeps
            // the others from replacing him. After a score it can be taken again in the same
            // round.
            if (!carrier && hero->alive() && hero->side == other(side)) {
                carrier = hero;
                tell_words("FLAG_TAKEN", *hero);
            }
        }
        _flags[size_t(side)]->is_home = !carrier;
    }
    say_scores();
    for (Hero* hero : _field.players()) {
        tell_way(*hero);
    }
}

// To the flag that he wants, wherever it is.
void FlagMatch::tell_way(Hero& to) const {
    constexpr int FLAG = 12, MOVES = 5;
    constexpr uint32_t NOBODY = UINT32_MAX;
    // He is shown the other side's flag: at its home with its side and NOBODY, or at its carrier
    // with side 0 and the carrier's number. The carrier is led to himself.
    int64_t side = other(to.side);
    const Ref<Hero>& carrier = _carriers[size_t(side)];
    Vec3 place = carrier ? carrier->place : home(side);
    to.say(relayed("NET_MSG_GCTRL_INSTANCE_CONTENTS", ByteRecord(37)
                                                          .u32(8, FLAG)
                                                          .u32(12, carrier ? 0 : side)
                                                          .u32(16, carrier ? carrier->number : NOBODY)
                                                          .f32(20, place.x)
                                                          .f32(24, place.y)
                                                          .f32(28, place.z)
                                                          .u32(32, MOVES)));
}

void FlagMatch::say_results() const {
    constexpr int OTHER = 0, TEXT = 2, CLASS = 3, REWARD = 4096, BY_NUMBER = 2, POINTS = 3;
    constexpr double TO_LOOK = 30;
    say_table(_field, {MatchKind::FLAG,
                       "ผู้เล่น",
                       POINTS,
                       BY_NUMBER,
                       {{TEXT, "ทีม"},
                        {TEXT, "ชื่อ"},
                        {CLASS, "อาชีพ"},
                        {OTHER, "แต้ม"},
                        {OTHER, "ฆ่า"},
                        {OTHER, "ตาย"},
                        {REWARD, "รางวัล"}}});
    for (const auto& [character, s] : _field.scores()) {
        // A flag gives 10 points and a kill one. One flag and three kills make 13, and the reward
        // is 2 + 13 / 5 = 4.
        int64_t points = s.points + s.kills;
        say_row(_field, 0, s.number,
                {cell(s.side == RED ? "แดง" : "น้ำเงิน"), cell(s.name), cell("", class_index(s.class_bit)),
                 cell("", points), cell("", s.kills), cell("", s.deaths), cell("")},
                2 + points / 5);
    }
    say_end(_field, TO_LOOK);
}

Task<> hold(World* world, MatchMaker* maker) {
    constexpr double PATIENCE = 90;
    std::vector<int64_t> characters = co_await maker->gather(ID, PATIENCE);
    Hero* first = characters.empty() ? nullptr : world->hero(characters[0]);
    // The first player may have left while the others were gathered. Then no match is held, as the
    // channel of the field comes from him.
    if (first && first->player) {
        FlagMatch match(*world, *maker, first->player->channel, characters);
        co_await match.play();
    }
    // This is reached without a match too, so the maker learns in either case that the round is
    // over.
    maker->end(ID);
}

struct FlagMatches {
    explicit FlagMatches(World& world) {
        auto& maker = world.part<MatchMaker>();
        maker.add({.id = ID, .key = "MATCH_LANTERN_FLAG", .field = FLAG_FIELD, .places = 6});
        maker.plan("flag", 12, ID, [&world, &maker] { return hold(&world, &maker); });
    }
};

const WorldPart<FlagMatches> MADE;

}  // namespace
}  // namespace gateway
