// Wars between clubs, which somebody has to accept. Who defeats a member of the other club scores.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "gateway/characters.h"
#include "gateway/world/clubs.h"

namespace gateway {
namespace {

constexpr int DONE = 1;

Record& wars(const Club& club) { return record_in(club.kept(), "wars"); }

struct War {
    Club a, b;

    std::array<std::pair<Club, Club>, 2> sides() const { return {std::pair(a, b), std::pair(b, a)}; }
    bool runs() const { return wars(a).contains(std::to_string(b.id())); }
};

Record& score(const Club& club, const Club& enemy) { return record_in(wars(club), std::to_string(enemy.id())); }

void set_enemies(World& world, const Club& club) {
    std::set<int64_t> enemies;
    for (const auto& [id, war] : wars(club)) {
        enemies.insert(whole_number(id));
    }
    for (const auto& [id, member] : club.members()) {
        if (Hero* hero = world.hero(whole_number(id))) {
            hero->enemies = enemies;
        }
    }
}

// By how it ended for the first of both: as clients know it.
void end_war(World& world, const War& war, int for_a, int for_b) {
    constexpr std::string_view COUNTED[] = {"d", "w", "l", "d", "l", "w"};
    for (const auto& [own, enemy] : war.sides()) {
        int result = own.id() == war.a.id() ? for_a : for_b;
        Record& kept = own.kept();
        std::string_view counted = COUNTED[result];
        kept[counted] = integer(kept, counted) + 1;
        own.tell(club_news("battleOver", {{"club", enemy.id()},
                                          {"fb", result},
                                          {"kill", integer(score(own, enemy), "kill")},
                                          {"death", integer(score(own, enemy), "death")}}));
        own.note(format("สงครามกับ %s จบลงแล้ว", enemy.name()));
        remove(wars(own), std::to_string(enemy.id()));
        set_enemies(world, own);
    }
}

void score_point(const War& war) {
    for (const auto& [own, enemy] : war.sides()) {
        bool ours = own.id() == war.a.id();
        Record& result = score(own, enemy);
        std::string_view what = ours ? "kill" : "death";
        result[what] = integer(result, what) + 1;
        own.tell(club_news("battlePt", {{"club", enemy.id()}, {"kill", ours}}));
    }
}

// The rivals fight where nobody sees them, and only get a point when they need comfort.
void fight_from_afar(const War& war) {
    constexpr double EACH_SECOND = 0.15, THEIR_LUCK = 0.4;
    constexpr int64_t FAR_BEHIND = 2;
    for (const auto& [own, rivals] : war.sides()) {
        if (rivals.id() == RIVALS && random_real() < EACH_SECOND) {
            const Record& result = score(own, rivals);
            bool lucky = integer(result, "kill") - integer(result, "death") >= FAR_BEHIND && random_real() < THEIR_LUCK;
            score_point(lucky ? War{rivals, own} : War{own, rivals});
        }
    }
}

// Clubs whose master plays by himself know when they have lost.
void maybe_give_up(World& world, const War& war) {
    constexpr int64_t TOO_MANY = 5;
    constexpr int GAVE_UP = 4, THEY_GAVE_UP = 5;
    for (const auto& [own, enemy] : war.sides()) {
        const Hero* master = own.master();
        bool by_itself = own.id() == RIVALS || (master && !master->player);
        const Record& result = score(own, enemy);
        if (by_itself && integer(result, "death") - integer(result, "kill") >= TOO_MANY) {
            return end_war(world, {own, enemy}, GAVE_UP, THEY_GAVE_UP);
        }
    }
}

Task<> fight(World& world, War war, int64_t minutes) {
    constexpr double TO_GET_READY = 5;
    constexpr int DRAW = 0, WON = 1, LOST = 2, A_MINUTE = 60;
    for (const auto& [own, enemy] : war.sides()) {
        own.tell(club_news("battleStart", {{"name", enemy.name()}, {"ally", 0}}));
    }
    co_await seconds(TO_GET_READY);
    if (!war.a.exists() || !war.b.exists() || are_allies(war.a, war.b)) {
        co_return;
    }
    auto start = int64_t(unix_time()), end = start + minutes * A_MINUTE;
    for (const auto& [own, enemy] : war.sides()) {
        score(own, enemy) = {{"start", start}, {"end", end}, {"kill", 0}, {"death", 0}};
        own.note(format("เริ่มสงครามกับ %s", enemy.name()));
        own.tell(club_news(
            "battleOn", {{"club", enemy.id()}, {"name", enemy.name()}, {"start", start}, {"end", end}, {"ally", 0}}));
        set_enemies(world, own);
    }
    while (war.runs() && unix_time() < double(end)) {
        co_await seconds(1);
        if (war.runs()) {
            fight_from_afar(war);
            maybe_give_up(world, war);
        }
    }
    if (war.runs()) {
        const Record& result = score(war.a, war.b);
        int64_t ahead = integer(result, "kill") - integer(result, "death");
        end_war(world, war, ahead > 0 ? WON : ahead < 0 ? LOST : DRAW, ahead > 0 ? LOST : ahead < 0 ? WON : DRAW);
    }
}

class Wars {
public:
    explicit Wars(World& world) : _world(world) {
        on_club(world, "x43/battle", this, &Wars::challenge);
        on_club(world, "x43/battleAns", this, &Wars::accept);
        on_club(world, "x43/arm", this, &Wars::ask_for_peace);
        on_club(world, "x43/armAns", this, &Wars::make_peace);
        on_club(world, "x43/sub", this, &Wars::give_up);
        world.arrived.connect([this](Hero& hero) { watch(hero); });
    }

private:
    void challenge(const Club& club, Hero& hero, const Value& command) {
        constexpr int NO_MASTER = 3, RUNS_ALREADY = 4, ALLIES = 12, TOO_SHORT = 18, TOO_LONG = 19, MAY_NOT = 22;
        constexpr int64_t A_DAY = 1440;
        constexpr int64_t BATTLE = 2048;
        int64_t whom = integer(command, "db"), minutes = integer(command, "min");
        Club other = whom == RIVAL_MASTER ? Club(_world, RIVALS) : led_by(_world, whom);
        int problem = !club.may(hero, BATTLE)             ? MAY_NOT
                      : !other || other.id() == club.id() ? NO_MASTER
                      : War{club, other}.runs()           ? RUNS_ALREADY
                      : are_allies(club, other)           ? ALLIES
                      : minutes < 1                       ? TOO_SHORT
                      : minutes > A_DAY                   ? TOO_LONG
                                                          : 0;
        if (problem != 0) {
            return club_answer(hero, "battleFb", problem);
        }
        if (other.id() == RIVALS) {
            club_answer(hero, "battleFb", DONE);
            _life.start(fight(_world, {club, other}, minutes));
            return;
        }
        _asked[whom] = {hero.id(), minutes};
        _world.hero(whom)->say(club_news(
            "battleAsk",
            {{"club", club.name()}, {"min", minutes}, {"db", hero.id()}, {"ally", integer(command, "ally")}}));
    }

    void accept(const Club& club, Hero& hero, const Value& command) {
        constexpr int REFUSED = 8;
        auto found = _asked.find(hero.id());
        if (found == _asked.end() || found->second.first != integer(command, "db")) {
            return;
        }
        auto [by, minutes] = found->second;
        _asked.erase(found);
        Hero* asks = _world.hero(by);
        Club other = asks ? club_of(_world, *asks) : Club();
        if (other) {
            club_answer(*asks, "battleFb", truth(command, "ok") ? DONE : REFUSED);
        }
        if (other && truth(command, "ok")) {
            _life.start(fight(_world, {other, club}, minutes));
        }
    }

    void ask_for_peace(const Club& club, Hero& hero, const Value& command) {
        constexpr int OFFLINE = 3, NO_WAR = 6;
        War war{club, {_world, integer(command, "club")}};
        Hero* other = war_runs(war) ? war.b.master() : nullptr;
        if (!other) {
            return club_answer(hero, "armFb", war_runs(war) ? OFFLINE : NO_WAR);
        }
        other->say(club_news("armAsk", {{"club", club.id()}, {"req", hero.id()}, {"ally", 0}}));
    }

    void make_peace(const Club& club, Hero&, const Value& command) {
        constexpr int REFUSED = 4, PEACE = 3;
        War war{{_world, integer(command, "club")}, club};
        Hero* asks = _world.hero(integer(command, "req"));
        if (!asks || !war_runs(war)) {
            return;
        }
        club_answer(*asks, "armFb", truth(command, "ok") ? DONE : REFUSED);
        if (truth(command, "ok")) {
            end_war(_world, war, PEACE, PEACE);
        }
    }

    void give_up(const Club& club, Hero& hero, const Value& command) {
        constexpr int NO_WAR = 4, GAVE_UP = 4, THEY_GAVE_UP = 5;
        War war{club, {_world, integer(command, "club")}};
        bool runs = war_runs(war);
        club_answer(hero, "subFb", runs ? DONE : NO_WAR);
        if (runs) {
            end_war(_world, war, GAVE_UP, THEY_GAVE_UP);
        }
    }

    // Of two players only one must be heard.
    void watch(Hero& hero) {
        hero.beaten.connect(_life, [this, &hero](Hero& by) { count(by, hero); });
        hero.won.connect(_life, [this, &hero](Hero& over) {
            if (!over.player) {
                count(hero, over);
            }
        });
    }

    bool war_runs(const War& war) const { return war.b.exists() && war.a.exists() && war.runs(); }

    void count(const Hero& winner, const Hero& loser) const {
        War war{club_of(_world, winner), club_of(_world, loser)};
        if (war.a && war.b && war.runs()) {
            score_point(war);
        }
    }

    World& _world;
    std::map<int64_t, std::pair<int64_t, int64_t>> _asked;  // whom: who asks, and for how many minutes
    Life _life;
};

const WorldPart<Wars> MADE;

}  // namespace

bool is_at_war(const Club& club) { return !wars(club).empty(); }

void show_wars(World& world, const Club& club, Hero& hero) {
    List all;
    for (const auto& [id, war] : Record(wars(club))) {
        // Those that were fought when this program ended last time, or whose enemy is gone.
        if (!Club(world, whole_number(id)).exists() || real(war, "end") <= unix_time()) {
            remove(wars(club), id);
            continue;
        }
        Record one = war.as_object();
        one["club"] = whole_number(id);
        one["name"] = Club(world, whole_number(id)).name();
        all.push_back(std::move(one));
    }
    if (!all.empty()) {
        hero.say(club_news("lobbyBattle", {{"list", std::move(all)}}));
    }
    set_enemies(world, club);
}
}  // namespace gateway
