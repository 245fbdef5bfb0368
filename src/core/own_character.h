// What the server says about the player's own character: its record, what it has learned, what holds on it.
//
//     if (own_character.level() >= 30) ...
//     int64_t points = integer(own_character.me, "statPoint");
//     own_character.changed.connect(life, [this](OwnCharacter::What what) { refresh(what); });
//     own_character.write({{"school", 2}});       // `changed` tells everybody
//
// The record is that of the message "me", changed in place by later ones: read it anew each time. Everybody may write
// to it, also ahead of the server, whose next word replaces what was written.
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"
#include "items/worn.h"
#include "world/conditions.h"

namespace velkor {

using namespace engine;

class Notices;
class Tables;
struct CurrentWorld;

class OwnCharacter {
public:
    OwnCharacter(Dispatcher& dispatcher, const CurrentWorld& now, const Tables& tables, Notices& notices);
    OwnCharacter(const OwnCharacter&) = delete;
    OwnCharacter& operator=(const OwnCharacter&) = delete;

    // Empty before the first "me". It stays when the player leaves the world.
    const Record& me = _me;
    // What many ask of it.
    std::string_view name() const { return text(me, "name"); }
    int64_t level() const { return integer(me, "level", 1); }
    int64_t school() const { return integer(me, "school"); }
    // Game masters have a high one.
    int64_t user_level() const { return integer(me, "userLvl"); }
    Id map() const { return Id::from(at(me, "map")); }
    Worn worn() const { return Worn::from(at(me, "puton")); }

    // Puts these values into the record, and then says once of each `What` that it has changed.
    void write(Record values);

    // Level by skill, both as in messages: {"1,3": 0}. The first level is 0.
    const Record& learned = _learned;
    // What holds on the own character, oldest first: {"slot", "key" of the skill, "lv", "t0" and "until"} with times of
    // `now()`. Those that are over stay until somebody calls `forget_old_buffs`.
    const List& buffs = _buffs;
    // The blows that it suffers: frozen, stunned and the like.
    Conditions conditions;
    // Weapons are put away.
    bool peace = true;

    // The character's number in the world; -1 before there is one.
    int64_t gaea() const;
    // The character's number in the account, as in the list of characters; -1 before there is one.
    int64_t cha() const;
    // Whether a message's "crow" and "id", or keys like them, mean the own character.
    bool is_me(const Value& m, std::string_view kind = "crow", std::string_view id = "id") const;

    void forget_old_buffs();
    // Loses so much life.
    void suffer(int64_t damage);
    // The own character has died.
    void drop_all_buffs();

    // What to show again.
    enum class What {
        STATUS,   // the bars and the level
        SHEET,    // the character's window
        POTIONS,  // the potion slots
        SKILLS,   // and those for skills
        BUFFS,
        PLATE,  // what stands over its head: the title, and the colour of its goodness
        PURSE,  // its money, and how much its bag holds
        PLACE,  // the map, or where it came to on it
    };
    Event<What> changed;

    // The player signs in anew, be it for the same one: what the server told of the last game holds no more, and
    // nothing of the next one was told yet. A gap in the line is no end: who comes back by himself goes on playing.
    //     own_character.anew.connect(life, [this] { _members.clear(); });
    Event<> anew;
    // Another character is on its way into the game than the last one. What was known of that one is gone here, and
    // whoever else holds what this player chose, wrote or read forgets it now: a quest, a whisper, points that weren't
    // confirmed. It comes before the first message about the new one.
    Event<> replaced;
    // Raises it.
    void replace();

    // With the new record: the way into the world begins. Nobody forgets anything now, since the server may have told
    // the new state already.
    Event<> arrived;
    // Something holds on a character, or no longer does. The own one's end is in `buffs` already and isn't told.
    Event<const Value&> held, released;

private:
    void arrive(const Value& m);
    void bind_item(const Value& m);
    void bind_skill(const Value& m);
    void put_on(const Value& m);
    void change_looks(const Value& m);
    void tell_world(const Value& m);

    void add_stats(const Value& m);
    void set_points(std::string_view which, const Value& m, std::string_view from);
    void level_up(const Value& m);
    void gain_exp(const Value& m);
    List exp_at(int64_t level) const;
    void take_vitals(const Value& m);
    void take_goodness(const Value& m);
    void take_what_is_left(const Value& m);
    void take_skill_effect(const Value& m);
    void live_again(const Value& m);

    void learn(const Value& m);
    void hold(const Value& m);
    void release(const Value& m);
    void add_buff(const Value& m);
    void update_speed();
    void drop_buffs(const std::function<bool(const Value&)>& which);

    Record _me, _learned;
    List _buffs;
    const CurrentWorld& _now;
    const Tables& _tables;
    Notices& _notices;
    Life _life;
};

}  // namespace velkor
