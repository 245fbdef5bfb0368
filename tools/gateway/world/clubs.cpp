#include "gateway/world/clubs.h"

#include "engine/base/text.h"
#include "gateway/characters.h"

#include <algorithm>

namespace gateway {

Club::Club(World& world, int64_t id) : _world(&world), _id(id) {}

Record& Club::kept() const { return record_in(_world->common("clubs"), std::to_string(_id)); }

Record& Club::members() const { return record_in(kept(), "members"); }

bool Club::is_master(const Hero& hero) const { return integer(kept(), "master") == integer(hero.character, "id"); }

void Club::tell(const Value& event) const {
    for (const auto& [id, member] : members()) {
        if (Hero* hero = _world->hero(whole_number(id))) {
            hero->say(event);
        }
    }
}

Club club_of(World& world, const Hero& hero) {
    std::string member = std::to_string(integer(hero.character, "id"));
    for (const auto& [id, club] : world.common("clubs")) {
        if (record(club, "members").contains(member)) {
            return {world, whole_number(id)};
        }
    }
    return {};
}

namespace {

constexpr int FAILED = 0, DONE = 1;

class Clubs {
public:
    explicit Clubs(World& world) : _world(world) {}

    // ---- what a member knows
    void arrive(Hero& hero) {
        found_first();
        Club club = club_of(_world, hero);
        set_club(hero, club.id());
        if (!club) {
            return hero.say({{"t", "club"}, {"id", 0}});
        }
        show(club, hero);
        club.tell({{"t", "clubMembers"}, {"list", List{card(club, integer(hero.character, "id"))}}});
    }

    // ---- founding and leaving one
    void found(Hero& hero, const Value& command) {
        constexpr int HAS_ONE = 2, NAME_TAKEN = 10, BAD_NAME = 11;
        std::string name = trimmed(text(command, "name"));
        size_t length = code_points(name).size();
        bool is_taken = std::ranges::any_of(
            _world.common("clubs"), [&](const auto& entry) { return same_letters(text(entry.value(), "name"), name); });
        int answer = club_of(_world, hero)       ? HAS_ONE
                     : length < 2 || length > 10 ? BAD_NAME
                     : is_taken                  ? NAME_TAKEN
                                                 : DONE;
        hero.say({{"t", "clubNewFb"}, {"fb", answer}});
        if (answer == DONE) {
            int64_t id = 1;
            while (_world.common("clubs").contains(std::to_string(id))) {
                ++id;
            }
            Club club(_world, id);
            club.kept() = {{"name", name},
                           {"master", hero.character["id"]},
                           {"masterName", hero.character["name"]},
                           {"rank", 0},
                           {"notice", ""}};
            join(club, hero);
        }
    }

    void leave(Hero& hero) {
        Club club = club_of(_world, hero);
        bool may_leave = club && !club.is_master(hero);
        hero.say({{"t", "clubLeaveFb"}, {"fb", may_leave ? DONE : FAILED}});
        if (may_leave) {
            part(club, integer(hero.character, "id"));
        }
    }

    void kick(Hero& hero, const Value& command) {
        Club club = club_of(_world, hero);
        int64_t whom = integer(command, "cha");
        bool may = club && club.is_master(hero) && whom != integer(hero.character, "id") &&
                   club.members().contains(std::to_string(whom));
        hero.say({{"t", "clubDelFb"}, {"fb", may ? DONE : FAILED}});
        if (may) {
            part(club, whom);
        }
    }

    void rise(Hero& hero) {
        constexpr int AT_THE_TOP = 2, TOP = 4;
        Club club = club_of(_world, hero);
        bool may = club && club.is_master(hero);
        int64_t rank = may ? integer(club.kept(), "rank") : 0;
        hero.say({{"t", "clubRankFb"}, {"fb", !may ? FAILED : rank >= TOP ? AT_THE_TOP : DONE}});
        if (may && rank < TOP) {
            club.kept()["rank"] = rank + 1;
            club.tell(head(club));
        }
    }

    // ---- invitations
    void invite(Hero& hero, const Value& command) {
        constexpr int HAS_ONE = 3, FULL = 4, MAY_NOT = 5;
        constexpr size_t MOST = 50;
        Club club = club_of(_world, hero);
        auto* other = hero.area->find<Hero>(Thing::PLAYER, integer(command, "id"));
        int problem = !other                           ? FAILED
                      : !club || !club.is_master(hero) ? MAY_NOT
                      : club_of(_world, *other)        ? HAS_ONE
                      : club.members().size() >= MOST  ? FULL
                                                       : DONE;
        if (problem != DONE) {
            return hero.say({{"t", "clubReqFb"}, {"fb", problem}, {"name", text(command, "name")}});
        }
        _invited[integer(other->character, "id")] = {club.id(), &hero};
        other->say({{"t", "clubAsk"}, {"master", at(hero.character, "name")}, {"club", at(club.kept(), "name")}});
    }

    void answer(Hero& hero, const Value& command) {
        constexpr int REFUSED = 2;
        auto found = _invited.find(integer(hero.character, "id"));
        if (found == _invited.end()) {
            return;
        }
        auto [id, host] = found->second;
        _invited.erase(found);
        bool joins =
            truth(command, "ok") && !club_of(_world, hero) && _world.common("clubs").contains(std::to_string(id));
        if (host) {
            host->say({{"t", "clubReqFb"}, {"fb", joins ? DONE : REFUSED}, {"name", at(hero.character, "name")}});
        }
        if (joins) {
            join({_world, id}, hero);
        }
    }

private:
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

    Value head(const Club& club) const {
        const Record& kept = club.kept();
        return {{"t", "club"},
                {"id", club.id()},
                {"name", at(kept, "name")},
                {"master", at(kept, "master")},
                {"masterName", at(kept, "masterName")},
                {"rank", integer(kept, "rank")},
                {"notice", text(kept, "notice")},
                {"nick", ""},
                {"markVer", integer(kept, "markVer")}};
    }

    Record card(const Club& club, int64_t id) const {
        const Value& known = at(club.members(), std::to_string(id));
        Record one{{"db", id},
                   {"name", at(known, "name")},
                   {"lv", integer(known, "lv", 1)},
                   {"online", false},
                   {"map", nullptr},
                   {"ch", -1},
                   {"nick", at(known, "nick")},
                   {"grade", integer(known, "grade")}};
        if (const Hero* hero = _world.hero(id)) {
            one["lv"] = hero->level();
            one["online"] = true;
            one["map"] = hero->area->id;
            one["ch"] = hero->player ? hero->player->channel - 1 : 0;
        }
        return one;
    }

    void show(const Club& club, Hero& hero) const {
        List all;
        for (const auto& [id, member] : club.members()) {
            all.push_back(card(club, whole_number(id)));
        }
        hero.say(head(club));
        hero.say({{"t", "clubMembers"}, {"list", std::move(all)}});
    }

    static void set_club(Hero& hero, int64_t id) {
        bool is_new = integer(hero.kept(), "club") != id;
        hero.kept()["club"] = id;
        if (is_new) {
            hero.refresh();
        }
    }

    void join(const Club& club, Hero& hero) {
        std::string id = std::to_string(integer(hero.character, "id"));
        club.members()[id] = {{"name", hero.character["name"]}, {"lv", hero.level()}, {"grade", 0}, {"nick", ""}};
        set_club(hero, club.id());
        club.tell({{"t", "clubMembers"}, {"list", List{card(club, whole_number(id))}}});
        show(club, hero);
    }

    // Clients forget nobody but by a new list, which begins with leaving.
    void part(const Club& club, int64_t whom) {
        remove(club.members(), std::to_string(whom));
        if (Hero* hero = _world.hero(whom)) {
            set_club(*hero, 0);
            hero->say({{"t", "clubDel"}});
        }
        for (const auto& [id, member] : club.members()) {
            if (Hero* hero = _world.hero(whole_number(id))) {
                hero->say({{"t", "clubDel"}});
                show(club, *hero);
            }
        }
    }

    struct Invitation {
        int64_t club;
        Ref<Hero> host;
    };

    World& _world;
    std::map<int64_t, Invitation> _invited;  // by the id of the character
};

}  // namespace

void add_clubs(World& world) {
    auto clubs = std::make_shared<Clubs>(world);
    auto on = [&](const std::string& command, void (Clubs::*deed)(Hero&, const Value&)) {
        world.on(command, [clubs, deed](Hero& hero, const Value& m) { (clubs.get()->*deed)(hero, m); });
    };
    on("clubNew", &Clubs::found);
    on("clubKick", &Clubs::kick);
    on("clubInvite", &Clubs::invite);
    on("clubAnswer", &Clubs::answer);
    world.on("clubLeave", [clubs](Hero& hero, const Value&) { clubs->leave(hero); });
    world.on("clubRankUp", [clubs](Hero& hero, const Value&) { clubs->rise(hero); });
    world.landed.connect([clubs](Hero& hero) { clubs->arrive(hero); });
}

}  // namespace gateway
