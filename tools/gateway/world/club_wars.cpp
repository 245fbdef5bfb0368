// Wars between clubs, which somebody has to accept, and alliances. Who defeats a member of the other club scores.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "gateway/characters.h"
#include "gateway/world/clubs.h"

namespace gateway {
namespace {

constexpr int DONE = 1;

void answer(Hero& hero, std::string_view kind, int code) { hero.say(club_news(kind, {{"fb", code}})); }

std::string_view name_of(const Club& club) { return text(club.kept(), "name"); }
Record& wars(const Club& club) { return record_in(club.kept(), "wars"); }
Hero* master_of(World& world, const Club& club) { return world.hero(integer(club.kept(), "master")); }

bool exists(World& world, int64_t id) { return world.common("clubs").contains(std::to_string(id)); }
bool are_allies(const Club& a, const Club& b) {
    int64_t chief = integer(a.kept(), "chief");
    return chief != 0 && chief == integer(b.kept(), "chief");
}

// The club that somebody leads, by his character.
Club led_by(World& world, int64_t character) {
    const Hero* master = world.hero(character);
    Club club = master ? club_of(world, *master) : Club();
    return club && club.is_master(*master) ? club : Club();
}

// ---- wars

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
        own.note(format("สงครามกับ %s จบลงแล้ว", name_of(enemy)));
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
        const Hero* master = master_of(world, own);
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
        own.tell(club_news("battleStart", {{"name", name_of(enemy)}, {"ally", 0}}));
    }
    co_await seconds(TO_GET_READY);
    if (!exists(world, war.a.id()) || !exists(world, war.b.id()) || are_allies(war.a, war.b)) {
        co_return;
    }
    auto start = int64_t(unix_time()), end = start + minutes * A_MINUTE;
    for (const auto& [own, enemy] : war.sides()) {
        score(own, enemy) = {{"start", start}, {"end", end}, {"kill", 0}, {"death", 0}};
        own.note(format("เริ่มสงครามกับ %s", name_of(enemy)));
        own.tell(club_news(
            "battleOn", {{"club", enemy.id()}, {"name", name_of(enemy)}, {"start", start}, {"end", end}, {"ally", 0}}));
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
            return answer(hero, "battleFb", problem);
        }
        if (other.id() == RIVALS) {
            answer(hero, "battleFb", DONE);
            _life.start(fight(_world, {club, other}, minutes));
            return;
        }
        _asked[whom] = {integer(hero.character, "id"), minutes};
        _world.hero(whom)->say(club_news("battleAsk", {{"club", name_of(club)},
                                                       {"min", minutes},
                                                       {"db", hero.character["id"]},
                                                       {"ally", integer(command, "ally")}}));
    }

    void accept(const Club& club, Hero& hero, const Value& command) {
        constexpr int REFUSED = 8;
        auto found = _asked.find(integer(hero.character, "id"));
        if (found == _asked.end() || found->second.first != integer(command, "db")) {
            return;
        }
        auto [by, minutes] = found->second;
        _asked.erase(found);
        Hero* asks = _world.hero(by);
        Club other = asks ? club_of(_world, *asks) : Club();
        if (other) {
            answer(*asks, "battleFb", truth(command, "ok") ? DONE : REFUSED);
        }
        if (other && truth(command, "ok")) {
            _life.start(fight(_world, {other, club}, minutes));
        }
    }

    void ask_for_peace(const Club& club, Hero& hero, const Value& command) {
        constexpr int OFFLINE = 3, NO_WAR = 6;
        War war{club, {_world, integer(command, "club")}};
        Hero* other = war_runs(war) ? master_of(_world, war.b) : nullptr;
        if (!other) {
            return answer(hero, "armFb", war_runs(war) ? OFFLINE : NO_WAR);
        }
        other->say(club_news("armAsk", {{"club", club.id()}, {"req", hero.character["id"]}, {"ally", 0}}));
    }

    void make_peace(const Club& club, Hero&, const Value& command) {
        constexpr int REFUSED = 4, PEACE = 3;
        War war{{_world, integer(command, "club")}, club};
        Hero* asks = _world.hero(integer(command, "req"));
        if (!asks || !war_runs(war)) {
            return;
        }
        answer(*asks, "armFb", truth(command, "ok") ? DONE : REFUSED);
        if (truth(command, "ok")) {
            end_war(_world, war, PEACE, PEACE);
        }
    }

    void give_up(const Club& club, Hero& hero, const Value& command) {
        constexpr int NO_WAR = 4, GAVE_UP = 4, THEY_GAVE_UP = 5;
        War war{club, {_world, integer(command, "club")}};
        bool runs = war_runs(war);
        answer(hero, "subFb", runs ? DONE : NO_WAR);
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

    bool war_runs(const War& war) const {
        return exists(_world, war.b.id()) && exists(_world, war.a.id()) && war.runs();
    }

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

// ---- alliances: clubs with the same chief

std::vector<Club> allies_of(World& world, const Club& club) {
    int64_t chief = integer(club.kept(), "chief");
    std::vector<Club> all;
    for (const auto& [id, other] : world.common("clubs")) {
        if (chief != 0 && integer(other, "chief") == chief) {
            all.emplace_back(world, whole_number(id));
        }
    }
    return all;
}

Value joined(World& world, const Club& club) {
    Club chief(world, integer(club.kept(), "chief"));
    return club_news("allyAdd", {{"chief", chief.id()},
                                 {"chiefName", name_of(chief)},
                                 {"chiefMaster", text(chief.kept(), "masterName")},
                                 {"club", club.id()},
                                 {"name", name_of(club)},
                                 {"master", text(club.kept(), "masterName")}});
}

void ask_to_ally(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr int NO_MASTER = 2, NO_CHIEF = 3, NOT_THEIR_MASTER = 4, HAS_ONE = 5, SAME_CLUB = 6, AT_WAR = 17,
                  THEY_ARE_AT_WAR = 18;
    Club other = led_by(world, integer(command, "db"));
    int64_t chief = integer(club.kept(), "chief");
    int problem = !club.is_master(hero)                 ? NO_MASTER
                  : chief != 0 && chief != club.id()    ? NO_CHIEF
                  : !other                              ? NOT_THEIR_MASTER
                  : other.id() == club.id()             ? SAME_CLUB
                  : integer(other.kept(), "chief") != 0 ? HAS_ONE
                  : is_at_war(club)                     ? AT_WAR
                  : is_at_war(other)                    ? THEY_ARE_AT_WAR
                                                        : 0;
    if (problem != 0) {
        return answer(hero, "allyFb", problem);
    }
    master_of(world, other)->say(club_news("allyAsk", {{"name", name_of(club)}, {"req", hero.character["id"]}}));
}

void ally(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr int REFUSED = 8;
    Club host = led_by(world, integer(command, "req"));
    if (!host || !club.is_master(hero) || integer(club.kept(), "chief") != 0) {
        return;
    }
    answer(*master_of(world, host), "allyFb", truth(command, "ok") ? DONE : REFUSED);
    if (!truth(command, "ok")) {
        return;
    }
    host.kept()["chief"] = club.kept()["chief"] = host.id();
    for (const Club& one : allies_of(world, host)) {
        one.tell(joined(world, club));
    }
}

// The chief removes another club, or a club removes itself.
void part(World& world, const Club& club) {
    std::vector<Club> all = allies_of(world, club);
    for (const Club& one : all) {
        one.tell(club_news("allyDel", {{"club", club.id()}, {"name", name_of(club)}}));
    }
    club.kept()["chief"] = 0;
}

void remove_ally(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr int NO_CHIEF = 4;
    Club other(world, integer(command, "club"));
    bool leads = club.is_master(hero) && integer(club.kept(), "chief") == club.id();
    bool may =
        leads && exists(world, other.id()) && other.id() != club.id() && integer(other.kept(), "chief") == club.id();
    answer(hero, "allyDelFb", may ? DONE : NO_CHIEF);
    if (may) {
        part(world, other);
    }
}

void leave_allies(World& world, const Club& club, Hero& hero, const Value&) {
    constexpr int NO_MASTER = 2, HAS_NONE = 3;
    int64_t chief = integer(club.kept(), "chief");
    bool may = club.is_master(hero) && chief != 0 && chief != club.id();
    answer(hero, "allySecFb", may ? DONE : chief == 0 ? HAS_NONE : NO_MASTER);
    if (may) {
        part(world, club);
    }
}

void end_alliance(World& world, const Club& chief) {
    for (const Club& one : allies_of(world, chief)) {
        one.tell(club_news("allyDis"));
        one.kept()["chief"] = 0;
    }
}

void end_own_alliance(World& world, const Club& club, Hero& hero, const Value&) {
    constexpr int NO_CHIEF = 3;
    bool may = club.is_master(hero) && integer(club.kept(), "chief") == club.id();
    answer(hero, "allyDisFb", may ? DONE : NO_CHIEF);
    if (may) {
        end_alliance(world, club);
    }
}

struct Alliances {
    explicit Alliances(World& world) {
        on_club(world, "x43/allyReq", ask_to_ally);
        on_club(world, "x43/allyAns", ally);
        on_club(world, "x43/allyDel", remove_ally);
        on_club(world, "x43/allySec", leave_allies);
        on_club(world, "x43/allyDis", end_own_alliance);
    }
};

const WorldPart<Wars> WARS;
const WorldPart<Alliances> ALLIANCES;

}  // namespace

bool is_at_war(const Club& club) { return !wars(club).empty(); }

void leave_alliance(World& world, const Club& club) {
    int64_t chief = integer(club.kept(), "chief");
    if (chief == club.id()) {
        end_alliance(world, club);
    } else if (chief != 0) {
        part(world, club);
    }
}

void show_wars(World& world, const Club& club, Hero& hero) {
    List all;
    for (const auto& [id, war] : Record(wars(club))) {
        // Those that were fought when this program ended last time, or whose enemy is gone.
        if (!exists(world, whole_number(id)) || real(war, "end") <= unix_time()) {
            remove(wars(club), id);
            continue;
        }
        Record one = war.as_object();
        one["club"] = whole_number(id);
        one["name"] = name_of({world, whole_number(id)});
        all.push_back(std::move(one));
    }
    if (!all.empty()) {
        hero.say(club_news("lobbyBattle", {{"list", std::move(all)}}));
    }
    set_enemies(world, club);
    for (const Club& other : allies_of(world, club)) {
        if (other.id() != integer(club.kept(), "chief")) {
            hero.say(joined(world, other));
        }
    }
}
}  // namespace gateway
