/*
 * Keeps clubs as records in the world's "clubs", found by id, with members inside them by their
 * characters' ids. A Club is just a world and such an id, and looks its record up anew whenever it
 * is asked. An entry among the members is what makes somebody a member: club_of searches for it,
 * and set_club brings the hero's own record in line. The Clubs part checks what heroes ask for
 * before it changes anything. Whoever comes in goes through join and show, and whoever goes out
 * through remove_member or dissolve.
 */
#include "gateway/world/clubs.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "gateway/characters.h"

#include <algorithm>

namespace gateway {

// Makes no record and doesn't look for one. The id may be of a club that is gone or still to be
// founded.
Club::Club(World& world, int64_t id) : _world(&world), _id(id) {}

// Makes an empty record if there is none, which is how a new club begins. An empty Club has no
// world to look in, so callers test it first, as in "club && club.is_master(hero)".
Record& Club::kept() const { return record_in(_world->common("clubs"), std::to_string(_id)); }

Record& Club::members() const { return record_in(kept(), "members"); }

// Looks without kept(), which would create the very club it asks about.
bool Club::exists() const { return _world->common("clubs").contains(std::to_string(_id)); }

Hero* Club::master() const { return _world->hero(integer(kept(), "master")); }

bool Club::is_master(const Hero& hero) const { return integer(kept(), "master") == hero.id(); }

// Whoever isn't in the world misses the event, as nothing is stored for him. The member who caused
// it hears it too.
void Club::tell(const Value& event) const {
    for (const auto& [id, member] : members()) {
        if (Hero* hero = _world->hero(whole_number(id))) {
            hero->say(event);
        }
    }
}

// The same for all members, so "nick" is empty here. Nicknames travel on the cards.
Value Club::head() const {
    const Record& club = kept();
    return {{"t", "club"},
            {"id", _id},
            {"name", at(club, "name")},
            {"master", at(club, "master")},
            {"masterName", at(club, "masterName")},
            {"rank", integer(club, "rank")},
            {"notice", text(club, "notice")},
            {"nick", ""},
            {"markVer", integer(club, "markVer")}};
}

bool Club::is_online(int64_t member) const {
    // Somebody without a Hero can still count as online if his entry says so.
    return _world->hero(member) || truth(at(members(), std::to_string(member)), "online");
}

Record Club::card(int64_t member) const {
    // Starts from what was kept about him, so members who are away have a card too: level 1 and
    // channel -1 if nothing better is known.
    const Value& known = at(members(), std::to_string(member));
    Record one{{"db", member},
               {"name", at(known, "name")},
               {"lv", integer(known, "lv", 1)},
               {"online", is_online(member)},
               {"map", at(known, "map")},
               {"ch", integer(known, "ch", -1)},
               {"nick", at(known, "nick")},
               {"grade", integer(known, "grade")}};
    // What the Hero says now replaces the kept level, map and channel.
    if (const Hero* hero = _world->hero(member)) {
        one["lv"] = hero->level();
        one["map"] = hero->area->id;
        // Channels count from 1 on the player and from 0 in the message, so channel 3 is sent as
        // 2. Without a player it is 0.
        one["ch"] = hero->player ? hero->player->channel - 1 : 0;
    }
    return one;
}

bool Club::may(const Hero& hero, int64_t right) const {
    const Value& known = at(members(), std::to_string(hero.id()));
    // A negative grade is raised to 0 first, since -1 as a size_t would be a huge index.
    const Value& grade = at(list(kept(), "grades"), size_t(std::max<int64_t>(integer(known, "grade"), 0)));
    // One shared bit is enough. A flag of 135 allows 4, because 135 & 4 is 4, but not 8, because
    // 135 & 8 is 0.
    return is_master(hero) || (integer(grade, "flag") & right) != 0;
}

void Club::note(std::string_view text) const {
    constexpr size_t MOST = 15;
    List& log = list_in(kept(), "log");
    // Counts on from the newest entry, not from the size, so numbers aren't used again when old
    // entries go. The 16th entry gets 16 and pushes out number 1.
    int64_t last = log.empty() ? 0 : integer(log.back(), "n");
    log.push_back({{"n", last + 1}, {"at", int64_t(unix_time())}, {"text", text}});
    if (log.size() > MOST) {
        log.erase(log.begin());
    }
}

void on_club(World& world, const std::string& command, ClubDeed deed) {
    world.on(command, [&world, deed = std::move(deed)](Hero& hero, const Value& m) {
        // Looked up whenever the command comes, so somebody who has left since is noticed. Without
        // a club the command is dropped and not answered.
        if (Club club = club_of(world, hero)) {
            deed(world, club, hero, m);
        }
    });
}

Value club_news(std::string_view kind, Record fields) { return family_news("x43", kind, std::move(fields)); }

void club_answer(Hero& hero, std::string_view kind, int code, Record more) {
    more["fb"] = code;
    hero.say(club_news(kind, std::move(more)));
}

Club club_of(World& world, const Hero& hero) {
    std::string member = std::to_string(hero.id());
    // Walks through the clubs until one has him and stops there. This relies on nobody being in
    // two, which is why founding, inviting and answering all check for a club first.
    for (const auto& [id, club] : world.common("clubs")) {
        if (record(club, "members").contains(member)) {
            return {world, whole_number(id)};
        }
    }
    // An empty Club: it tests as false and its id is 0, the number that stands for no club.
    return {};
}

Club led_by(World& world, int64_t character) {
    const Hero* master = world.hero(character);
    Club club = master ? club_of(world, *master) : Club();
    // An empty club ends the test early, so a null master isn't touched.
    return club && club.is_master(*master) ? club : Club();
}

namespace {

constexpr int FAILED = 0, DONE = 1;

// Everything for one hero, when he arrives or joins. It expects him to be among the members
// already, since his plate and card are read from there.
void show(World& world, const Club& club, Hero& hero) {
    show_plate(club, hero);
    List all;
    for (const auto& [id, member] : club.members()) {
        all.push_back(club.card(whole_number(id)));
    }
    hero.say(club.head());
    hero.say({{"t", "clubMembers"}, {"list", std::move(all)}});
    show_ways(club, hero);
    show_wars(world, club, hero);
    show_allies(world, club, hero);
}

void set_club(Hero& hero, int64_t id) {
    // Compared before the number is overwritten. If it stays the same, his plate and enemies are
    // left alone.
    bool is_new = integer(hero.kept(), "club") != id;
    hero.kept()["club"] = id;
    if (is_new) {
        // Two clubs can have the same mark version and nickname, such as 0 and none. Forgetting
        // the old plate makes show_plate send the new one even then, so this has to come before
        // it.
        remove(hero.kept(), "plate");
        hero.enemies.clear();
        hero.refresh();
    }
}

class Clubs {
public:
    explicit Clubs(World& world) : _world(world) {
        world.on("clubNew", this, &Clubs::found);
        world.on("clubLeave", this, &Clubs::leave);
        world.on("clubKick", this, &Clubs::kick);
        world.on("clubRankUp", this, &Clubs::rise);
        world.on("clubInvite", this, &Clubs::invite);
        world.on("clubAnswer", this, &Clubs::answer);
        world.landed.connect([this](Hero& hero) { arrive(hero); });
        world.left.connect([this](Hero& hero) { part(hero); });
    }

private:
    // ---- what a member knows
    void arrive(Hero& hero) {
        // Has to be first: it founds its club while there are none at all, so one made earlier
        // would prevent it.
        found_first();
        found_rivals(_world);
        Club club = club_of(_world, hero);
        // Puts right what happened while he was away. Removing a member or dissolving a club
        // changes just the heroes who are in the world.
        set_club(hero, club.id());
        if (!club) {
            return hero.say({{"t", "club"}, {"id", 0}});
        }
        show(_world, club, hero);
        // For the others, who see him come online. He has had the whole list from show.
        club.tell({{"t", "clubMembers"}, {"list", List{club.card(hero.id())}}});
    }

    void part(const Hero& hero) {
        // He stays a member and is merely shown as offline, unlike in leave.
        if (Club club = club_of(_world, hero)) {
            club.tell(club_news("chaOff", {{"db", hero.character.at("id")}}));
        }
    }

    // ---- founding and leaving one
    void found(Hero& hero, const Value& command) {
        constexpr int HAS_ONE = 2, NAME_TAKEN = 10, BAD_NAME = 11;
        std::string name = trimmed(text(command, "name"));
        // Counted in code points after trimming, not in bytes. "ลมทอง" is 5 long, though it takes
        // 15 bytes in UTF-8.
        size_t length = code_points(name).size();
        bool is_taken = std::ranges::any_of(
            _world.common("clubs"), [&](const auto& entry) { return same_letters(text(entry.value(), "name"), name); });
        // The first that applies is answered: having a club counts before a bad name, and a bad
        // name before a taken one.
        int answer = club_of(_world, hero)       ? HAS_ONE
                     : length < 2 || length > 10 ? BAD_NAME
                     : is_taken                  ? NAME_TAKEN
                                                 : DONE;
        hero.say({{"t", "clubNewFb"}, {"fb", answer}});
        if (answer == DONE) {
            int64_t id = 1;
            // Takes the lowest free number: with clubs 1, 2 and 99 it is 3. The number of a
            // dissolved club can come back.
            while (Club(_world, id).exists()) {
                ++id;
            }
            Club club(_world, id);
            // Replaces the whole record, so it must come before join, which adds the founder to
            // the members.
            club.kept() = {
                {"name", name}, {"master", hero.id()}, {"masterName", hero.name()}, {"rank", 0}, {"notice", ""}};
            join(club, hero);
        }
    }

    void leave(Hero& hero) {
        Club club = club_of(_world, hero);
        // A master has to hand over the lead or dissolve the club instead.
        bool may_leave = club && !club.is_master(hero);
        hero.say({{"t", "clubLeaveFb"}, {"fb", may_leave ? DONE : FAILED}});
        if (may_leave) {
            remove_member(_world, club, hero.id());
        }
    }

    void kick(Hero& hero, const Value& command) {
        Club club = club_of(_world, hero);
        int64_t whom = integer(command, "cha");
        // The target is looked for among the members, not in the world, so somebody who is offline
        // can be removed too. The master can't remove himself.
        bool may = club && club.is_master(hero) && whom != hero.id() && club.members().contains(std::to_string(whom));
        hero.say({{"t", "clubDelFb"}, {"fb", may ? DONE : FAILED}});
        if (may) {
            remove_member(_world, club, whom);
        }
    }

    void rise(Hero& hero) {
        constexpr int AT_THE_TOP = 2, TOP = 4;
        Club club = club_of(_world, hero);
        bool may = club && club.is_master(hero);
        // Read only when he leads a club, since an empty Club has no record. Ranks go from 0 to 4,
        // and asking at 4 gives AT_THE_TOP.
        int64_t rank = may ? integer(club.kept(), "rank") : 0;
        hero.say({{"t", "clubRankFb"}, {"fb", !may ? FAILED : rank >= TOP ? AT_THE_TOP : DONE}});
        if (may && rank < TOP) {
            club.kept()["rank"] = rank + 1;
            club.tell(club.head());
        }
    }

    // ---- invitations
    void invite(Hero& hero, const Value& command) {
        constexpr int REFUSED = 2, HAS_ONE = 3, FULL = 4, MAY_NOT = 5;
        constexpr size_t MOST = 50;
        Club club = club_of(_world, hero);
        // Finds him in the asker's own area, so both must be in the same one.
        auto* other = hero.area->find<Hero>(Thing::PLAYER, integer(command, "id"));
        // Whether he was found comes first, since the later checks use him. At 50 members the club
        // is full.
        int problem = !other                           ? FAILED
                      : !club || !club.is_master(hero) ? MAY_NOT
                      : club_of(_world, *other)        ? HAS_ONE
                      : club.members().size() >= MOST  ? FULL
                      : other->turns_away(hero)        ? REFUSED
                                                       : DONE;
        if (problem != DONE) {
            // The name comes from the command, as there may be no other hero to ask for it.
            return hero.say({{"t", "clubReqFb"}, {"fb", problem}, {"name", text(command, "name")}});
        }
        // One invitation is kept for a character, so a later one replaces it. The host hears
        // nothing until it is answered.
        _invited[other->id()] = {club.id(), &hero};
        other->say({{"t", "clubAsk"}, {"master", hero.name()}, {"club", club.name()}});
    }

    void answer(Hero& hero, const Value& command) {
        constexpr int REFUSED = 2;
        auto found = _invited.find(hero.id());
        if (found == _invited.end()) {
            return;
        }
        // Copied out, because erasing the entry destroys what it holds.
        auto [id, host] = found->second;
        _invited.erase(found);
        // Looked at again, as time has passed: he may have a club by now, or the one that asked
        // him may be dissolved.
        bool joins = truth(command, "ok") && !club_of(_world, hero) && Club(_world, id).exists();
        // The host may be gone by now. The other can still join without him.
        if (host) {
            host->say({{"t", "clubReqFb"}, {"fb", joins ? DONE : REFUSED}, {"name", hero.name()}});
        }
        if (joins) {
            join({_world, id}, hero);
        }
    }

    // That of those who play by themselves.
    void found_first() {
        constexpr int64_t SAPLING = 900'001, DEW = 900'002;
        if (!_world.common("clubs").empty()) {
            return;
        }
        auto member = [](std::string_view name) {
            return Value{{"name", name}, {"lv", 7}, {"grade", 0}, {"nick", ""}};
        };
        Club club(_world, 1);
        club.kept() = {
            {"name", "ลมทอง"},
            {"master", SAPLING},
            {"masterName", "ต้นกล้า"},
            {"rank", 1},
            {"notice", "เย็นนี้ไปเล่นว่าวกันที่ทุ่ง"},
            {"money", 50'000},
            {"income", 300},
            {"members", {{std::to_string(SAPLING), member("ต้นกล้า")}, {std::to_string(DEW), member("น้ำค้าง")}}}};
    }

    void join(const Club& club, Hero& hero) {
        std::string id = std::to_string(hero.id());
        // Stored first, because the card and show below read this entry. He begins at grade 0, the
        // lowest.
        club.members()[id] = {{"name", hero.name()}, {"lv", hero.level()}, {"grade", 0}, {"nick", ""}};
        set_club(hero, club.id());
        club.note(std::string(hero.name()) + " เข้าร่วมคลับ");
        // The newcomer is a member by now, so this reaches him as well. The full list follows from
        // show.
        club.tell({{"t", "clubMembers"}, {"list", List{club.card(whole_number(id))}}});
        show(_world, club, hero);
    }

    // Keeps the club's number and not its record, which may be gone when the answer comes.
    struct Invitation {
        int64_t club;
        Ref<Hero> host;
    };

    World& _world;
    std::map<int64_t, Invitation> _invited;  // by the id of the character
};

const WorldPart<Clubs> MADE;

}  // namespace

void show_plate(const Club& club, Hero& hero) {
    const Value& member = at(club.members(), std::to_string(hero.id()));
    Record plate{{"markVer", integer(club.kept(), "markVer")}, {"nick", text(member, "nick")}};
    // If the mark's version and his nickname are as last time, nothing is sent, so it costs little
    // to call this after a change.
    if (!same(at(hero.kept(), "plate"), plate)) {
        // Kept before the other fields are added. Otherwise the comparison above would find a
        // difference at the next call.
        hero.kept()["plate"] = plate;
        plate["t"] = "pcClub";
        plate["gaea"] = hero.number;
        plate["club"] = club.id();
        hero.tell(plate);
    }
}

// No message takes one member off the others' lists. They see him offline until they sign in anew.
void remove_member(World& world, const Club& club, int64_t member) {
    // Done before the message at the end, which therefore goes to those who remain. He gets
    // "clubDel" instead, if he is in the world.
    remove(club.members(), std::to_string(member));
    if (Hero* hero = world.hero(member)) {
        set_club(*hero, 0);
        hero->say({{"t", "clubDel"}});
    }
    club.tell(club_news("chaOff", {{"db", member}}));
}

void dissolve(World& world, const Club& club) {
    // Must happen while the club still has its record, which the last line removes.
    leave_alliance(world, club);
    // Walks through a copy, so the loop doesn't depend on the members' record staying as it is
    // while heroes are changed.
    for (const auto& [id, known] : Record(club.members())) {
        if (Hero* hero = world.hero(whole_number(id))) {
            set_club(*hero, 0);
            hero->say({{"t", "clubDel"}});
        }
    }
    // From here on exists() is false. Calling kept() on this Club would make an empty record under
    // the old number.
    remove(world.common("clubs"), std::to_string(club.id()));
}
}  // namespace gateway
