// Clubs, as they are kept: who is in one, and what it owns.
//
//     if (Club club = club_of(world, hero)) club.tell({{"t", "clubNotice"}, {"notice", "..."}});
#pragma once

#include "gateway/world/world.h"

namespace gateway {

class Club {
public:
    Club() = default;
    Club(World& world, int64_t id);

    explicit operator bool() const { return _world != nullptr; }
    int64_t id() const { return _id; }
    // {"name", "master", "masterName", "rank", "notice", "members": by their characters' ids, "money", "storage"}
    Record& kept() const;
    Record& members() const;
    // It may have been dissolved since.
    bool exists() const;
    std::string_view name() const { return text(kept(), "name"); }
    bool is_master(const Hero& hero) const;
    // Null while he isn't in the world.
    Hero* master() const;
    // To members who are in the world.
    void tell(const Value& event) const;

    bool is_online(int64_t member) const;

    // The messages by which members know the club, and each other.
    Value head() const;
    Record card(int64_t member) const;
    // Whether his grade allows it: one of the bits that clients know.
    bool may(const Hero& hero, int64_t right) const;
    // Into its history, which members can read.
    void note(std::string_view text) const;

private:
    World* _world = nullptr;
    int64_t _id = 0;
};

Club club_of(World& world, const Hero& hero);
// By the number of its master's character. None while he isn't in the world.
Club led_by(World& world, int64_t character);

// Heard only from those who are in a club.
using ClubDeed = std::function<void(World&, const Club&, Hero&, const Value&)>;
void on_club(World& world, const std::string& command, ClubDeed deed);
// The same for a function of a part:  on_club(world, "x43/battle", this, &Wars::challenge);
template <class T>
void on_club(World& world, const std::string& command, T* part, void (T::*deed)(const Club&, Hero&, const Value&)) {
    on_club(world, command,
            [part, deed](World&, const Club& club, Hero& hero, const Value& m) { (part->*deed)(club, hero, m); });
}
// One of the club's own messages, which all have one type.
Value club_news(std::string_view kind, Record fields = {});
// How a wish ended, as a code that clients know.
void club_answer(Hero& hero, std::string_view kind, int code, Record more = {});

// Its master and his friends play somewhere else (see club_company.cpp), so it can be fought without being met.
constexpr int64_t RIVALS = 99, RIVAL_MASTER = 900'091;
void found_rivals(World& world);
// Whether he is a member who is online and can't be met, by his character's number or his name. He wants to be left
// alone.
bool plays_elsewhere(const World& world, const Value& who);

// What members are told at the start beyond its name: its grades and history, its wars and allies.
void show_ways(const Club& club, Hero& hero);
void show_wars(World& world, const Club& club, Hero& hero);
void show_allies(World& world, const Club& club, Hero& hero);
bool is_at_war(const Club& club);
bool are_allies(const Club& a, const Club& b);
void leave_alliance(World& world, const Club& club);
// Others see the club's mark and his nickname over his head.
void show_plate(const Club& club, Hero& hero);
// Somebody is a member no more. Whoever leads it can't be removed but by dissolving it.
void remove_member(World& world, const Club& club, int64_t member);
void dissolve(World& world, const Club& club);

}  // namespace gateway
