// Alliances: clubs with the same chief.
#include "engine/base/text.h"
#include "gateway/world/clubs.h"

namespace gateway {
namespace {

constexpr int DONE = 1;

// An alliance has no record of its own: it is the set of clubs that keep the same "chief", the id
// of the leading club. The result includes the club itself and the chief, whose "chief" is its own
// id. It is empty for a club without an alliance.
std::vector<Club> allies_of(World& world, const Club& club) {
    int64_t chief = integer(club.kept(), "chief");
    std::vector<Club> all;
    for (const auto& [id, other] : world.common("clubs")) {
        // Zero means no alliance. Without this test, clubs that have none would all be allies of
        // each other.
        if (chief != 0 && integer(other, "chief") == chief) {
            all.emplace_back(world, whole_number(id));
        }
    }
    return all;
}

// Reads the chief from the club's own record, so "chief" must be set before this is called.
Value joined(World& world, const Club& club) {
    Club chief(world, integer(club.kept(), "chief"));
    return club_news("allyAdd", {{"chief", chief.id()},
                                 {"chiefName", chief.name()},
                                 {"chiefMaster", text(chief.kept(), "masterName")},
                                 {"club", club.id()},
                                 {"name", club.name()},
                                 {"master", text(club.kept(), "masterName")}});
}

void ask_to_ally(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr int NO_MASTER = 2, NO_CHIEF = 3, NOT_THEIR_MASTER = 4, HAS_ONE = 5, SAME_CLUB = 6, AT_WAR = 17,
                  THEY_ARE_AT_WAR = 18;
    Club other = led_by(world, integer(command, "db"));
    // A club without an alliance may ask, and so may the chief of one; a mere member gets
    // NO_CHIEF. The first problem in the chain is the one answered, and the test for a missing
    // club has to stand before those that look into it.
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
        return club_answer(hero, "allyFb", problem);
    }
    // The id of the asking hero goes along as "req"; ally finds the asking club again by it.
    other.master()->say(club_news("allyAsk", {{"name", club.name()}, {"req", hero.id()}}));
}

// The answer to allyAsk, given by the master of the club that was asked. That club must still be
// without an alliance, as it may have joined another since the question.
void ally(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr int REFUSED = 8;
    Club host = led_by(world, integer(command, "req"));
    if (!host || !club.is_master(hero) || integer(club.kept(), "chief") != 0) {
        return;
    }
    // The asker hears of a refusal too; nothing is changed until the answer is known to be yes.
    club_answer(*host.master(), "allyFb", truth(command, "ok") ? DONE : REFUSED);
    if (!truth(command, "ok")) {
        return;
    }
    // A host that had no alliance becomes its own chief here, and one that led already keeps its
    // id. This must precede the loop: the newcomer is then among the allies and is told as well,
    // and joined finds its chief.
    host.kept()["chief"] = club.kept()["chief"] = host.id();
    for (const Club& one : allies_of(world, host)) {
        one.tell(joined(world, club));
    }
}

// The chief removes another club, or a club removes itself.
void part(World& world, const Club& club) {
    // Collected while the club still has its chief, so that the one that leaves hears of it too.
    // Clearing "chief" first would leave the list empty.
    std::vector<Club> all = allies_of(world, club);
    for (const Club& one : all) {
        one.tell(club_news("allyDel", {{"club", club.id()}, {"name", club.name()}}));
    }
    club.kept()["chief"] = 0;
}

void remove_ally(World& world, const Club& club, Hero& hero, const Value& command) {
    constexpr int NO_CHIEF = 4;
    Club other(world, integer(command, "club"));
    bool leads = club.is_master(hero) && integer(club.kept(), "chief") == club.id();
    // The chief can't remove itself this way, which would leave the others with a chief outside
    // the alliance. Ending the alliance is end_own_alliance.
    bool may = leads && other.exists() && other.id() != club.id() && integer(other.kept(), "chief") == club.id();
    club_answer(hero, "allyDelFb", may ? DONE : NO_CHIEF);
    if (may) {
        part(world, other);
    }
}

void leave_allies(World& world, const Club& club, Hero& hero, const Value&) {
    constexpr int NO_MASTER = 2, HAS_NONE = 3;
    int64_t chief = integer(club.kept(), "chief");
    // A chief can't leave either, and is answered NO_MASTER like somebody who isn't master.
    // HAS_NONE is for a club without an alliance, whoever asks.
    bool may = club.is_master(hero) && chief != 0 && chief != club.id();
    club_answer(hero, "allySecFb", may ? DONE : chief == 0 ? HAS_NONE : NO_MASTER);
    if (may) {
        part(world, club);
    }
}

// Loops over a list made beforehand, so clearing "chief" on the way, the leader's own included,
// doesn't cut the round short.
void end_alliance(World& world, const Club& chief) {
    for (const Club& one : allies_of(world, chief)) {
        one.tell(club_news("allyDis"));
        one.kept()["chief"] = 0;
    }
}

void end_own_alliance(World& world, const Club& club, Hero& hero, const Value&) {
    constexpr int NO_CHIEF = 3;
    bool may = club.is_master(hero) && integer(club.kept(), "chief") == club.id();
    club_answer(hero, "allyDisFb", may ? DONE : NO_CHIEF);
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

const WorldPart<Alliances> MADE;

}  // namespace

// Two clubs that both have no chief are not allies, though their values are equal.
bool are_allies(const Club& a, const Club& b) {
    int64_t chief = integer(a.kept(), "chief");
    return chief != 0 && chief == integer(b.kept(), "chief");
}

// Unlike the handlers above it asks for no hero and sends no answer. With the chief the whole
// alliance ends, a member just parts, and nothing happens to a club without one.
void leave_alliance(World& world, const Club& club) {
    int64_t chief = integer(club.kept(), "chief");
    if (chief == club.id()) {
        end_alliance(world, club);
    } else if (chief != 0) {
        part(world, club);
    }
}

void show_allies(World& world, const Club& club, Hero& hero) {
    for (const Club& other : allies_of(world, club)) {
        // The chief needs no message of its own, as each message names it along with the member.
        if (other.id() != integer(club.kept(), "chief")) {
            hero.say(joined(world, other));
        }
    }
}

}  // namespace gateway
