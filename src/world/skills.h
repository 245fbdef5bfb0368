// From the pressed skill to its effect: may it be used, walk near, cast, wait for the server's answer, cool down.
//
//     skills.use_skill("1,3");                                 // "main,sub", as in the table of skills
//     double wait = skills.cooldown["1,3"] - now();
#pragma once

#include "world/movement.h"
#include "world/skill_info.h"
#include "world/skill_targets.h"
#include "world/targeting.h"

#include <map>
#include <string>

namespace velkor {

class Skills {
public:
    Skills(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors, const WorldMap& map);

    // Casts it, walks up to its target first, or keeps it until the present cast is over. Otherwise the player hears
    // why not; whoever plays for him tries it quietly.
    void use_skill(const std::string& key, bool quietly = false);
    static constexpr bool QUIETLY = true;

    // By skill: when it is ready again, and how long the last wait was in all.
    std::map<std::string, double> cooldown, cool_tot;

    // The skill whose answer is still to come, the one for which the character walks up to its target, and the one that
    // follows the present cast. Empty without one.
    const std::string& sk_pend() const { return _sk_pend; }
    const std::string& sk_walk() const { return _sk_walk; }
    const std::string& sk_q() const { return _sk_q; }
    // The one whose motion plays until the server answers.
    const std::string& sk_an() const { return _cast_key; }

    // The server wouldn't have this one, for another reason than that it still rests.
    Event<const std::string&> refused;

    // Until then the character can neither cast nor strike, as little as while it is stunned.
    double sk_lock_until = 0;
    // While it is cast, or its answer still to come, the own character doesn't strike.
    bool holds_strikes() const;

    // What became of the skills in this world.
    struct Stat {
        int sent = 0, ok = 0, fail = 0, noans = 0;
    };
    const Stat& sk_stat() const { return _stat; }

    // Plays somebody's motion for a skill, `an` in the table. Null when the class has none, or not yet.
    ClipPtr skill_anim(Actor& actor, const Value& motion) const;
    // The actors of such pairs of kind and id as they stand for effects; `otherwise` when none of them is here.
    std::vector<FxActor> reached(const List& tars, Actor* otherwise) const;
    // Clips and effects that aren't loaded when they are wanted don't play.
    void prepare() const;

private:
    // On its way from the finger to the server.
    struct Attempt {
        std::string key;
        SkillInfo skill;
        List tars{};          // whom it reaches: pairs of kind and id
        Ref<Actor> target{};  // whom it is aimed at; none when it begins at the own character
        int64_t tcrow = 0;
        int64_t tid = 0;
    };

    Actor& player() const { return *_actors.player; }
    void say(std::string_view line) const {
        if (!_quiet) {
            _base.signals.sys_msg(line);
        }
    }
    // Unless the player was told something like it a moment ago.
    void say_rarely(std::string_view line, double pause);
    bool still_pending() const;
    double locked_until() const;
    // It can't cast just now, and does so afterwards.
    bool is_locked() const;

    // ---- before it is cast
    void queue(const std::string& key);
    Task<> run_queue();
    void aim(const std::string& key, SkillInfo skill);
    Actor* find_target(const SkillInfo& skill);
    List around_player(const std::string& key, const SkillInfo& skill) const;
    List at_target(const std::string& key, const SkillInfo& skill, const Actor& target) const;
    void begin(Attempt attempt);
    // It casts when it is as close as `close`, or can't get closer and is within `reach`.
    Task<> approach(Attempt attempt, float close, float reach);
    // Whether nobody wants it to walk up and cast any more.
    bool is_out_of_question(const Attempt& attempt) const;

    // ---- the cast
    Task<> cast(Attempt attempt);
    // `centre` becomes the target's place.
    void face_target(const Attempt& attempt, Vec3& centre) const;
    // In seconds from now.
    struct Strikes {
        std::vector<double> moments;  // none when nobody knows them
        double last = 0;
    };
    Strikes play_cast(const Value& motion);
    void show_effects(const std::string& key, const Value& answer, std::vector<double> strikes) const;
    void stop_cast(const std::string& key);
    void send(const Attempt& attempt, Vec3 centre) const;

    // ---- the answer
    void give_up(const Attempt& attempt);
    void answered(const Value& m);
    void change_waits(const Value& m);
    void failed(std::string key, int64_t code);
    void succeeded(const std::string& key, const Value& m);

    WorldBase& _base;
    Movement& _movement;
    Targeting& _targeting;
    const Actors& _actors;
    const WorldMap& _map;
    CombatRates _rates{_base, _actors};
    SkillTargets _reached{_base, _targeting, _actors};

    std::string _sk_pend, _sk_walk, _sk_q;
    bool _was_running = false;    // by the stick, when he pressed the one that waits: so he means it all the same
    bool _was_sent_away = false;  // since then
    double _sk_pend_t = 0;        // when it was sent
    double _sk_walk_t = 0;        // when it began
    int _attempt = 0;             // an approach ends when this is no longer its own number
    Stat _stat;

    // The motion that plays.
    std::string _cast_key;
    double _cast_t = 0;
    std::vector<double> _cast_strikes;
    // What was sent last: its effects play once the server agrees.
    struct {
        std::string key;
        List tars;
        std::optional<Vec3> zone;  // in effect space
    } _last_cast;
    // Who was too far away for the server; next time the character goes closer.
    Ref<Actor> _too_far;
    double _too_far_t = 0;
    double _said_at = -1e9;
    bool _quiet = false;  // nobody pressed the last skill: also what comes of it later isn't told
};

}  // namespace velkor
