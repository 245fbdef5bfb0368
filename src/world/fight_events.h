// What the server reports about fighting, made visible: strikes, skills, damage, deaths, and the return to life.
#pragma once

#include "world/skills.h"

#include <string>
#include <unordered_map>

namespace velkor {

class FightEvents {
public:
    // The rooms that it calls.
    struct Rooms {
        const Looks& looks;
        const Skills& skills;
        Movement& movement;
        Targeting& targeting;
        Actors& actors;
        const WorldMap& map;
    };
    FightEvents(WorldBase& base, const Rooms& rooms);

    // The own character falls.
    void me_dead();

    // When each monster last struck at the own character.
    std::unordered_map<int64_t, double> hit_me_by;

private:
    // ---- what others do
    void attack(const Value& m);
    void cattack(const Value& m);
    void skillbrd(const Value& m);
    // `cast` has no script when its effects aren't shown.
    Task<> play_skill(Ref<Actor> pc, Value motion, WorldFx::SkillCast cast) const;
    void cskill(const Value& m);
    // Whom a skill reaches and where, from a message that names them.
    WorldFx::SkillCast cast_of(Actor& caster, const Value& m, std::string_view place) const;
    void levelup(const Value& m);

    // ---- what it does to somebody
    void mydmg(const Value& m);
    void myavoid(const Value& m);
    void avoid(const Value& m);
    void dmg(const Value& m);
    void cdmg(const Value& m);
    void skillfact(const Value& m);
    void hp(const Value& m);
    void chp(const Value& m);
    void hit_me(int64_t damage);

    // ---- death
    void action(const Value& m);
    void actor_dead(Actor& actor);
    void resurrect(const Value& m);

    // Null for those who aren't here.
    Actor* target_of(const Value& m) const;
    bool is_own(const Value& m, std::string_view kind, std::string_view id) const;

    WorldBase& _base;
    const Looks& _looks;
    const Skills& _skills;
    Movement& _movement;
    Targeting& _targeting;
    const Actors& _actors;
    const WorldMap& _map;
};

}  // namespace velkor
