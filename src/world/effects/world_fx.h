// The effects of the world's actors: what a strike, a skill or a death looks like, and the sounds of their clips. It is
// also the way for all others to start an effect that ends after a while.
//
//     wfx.hit(looks.worn(attacker), attacker, target);
//     wfx.play("quest_in.egp", {.pos = g2w(place)}, 4);
//     Ref<FxInst> glow = wfx.play("charm.egp", {.pos = [actor] { return actor.pos(); }, .loop = true});
//     wfx.fx.stop(glow);
//
// It plays what it is told: callers decide whether the player wants to see it (WorldBase::Options).
#pragma once

#include "engine/scene/clip.h"
#include "items/worn.h"
#include "models/effects/fx.h"
#include "world/effects/fx_actor.h"
#include "world/effects/skill_script.h"

#include <string_view>
#include <vector>

namespace velkor {

class WorldFx {
public:
    explicit WorldFx(Node3D& world) : fx(world.add<Fx>()) {}

    Fx& fx;

    // Null when it isn't played. 0 never stops it.
    Ref<FxInst> play(std::string_view name, FxOptions options, double stop_after = 0);

    // ---- skills
    struct SkillCast {
        SkillScript script;
        FxActor caster;
        std::vector<FxActor> targets;
        // Whom the table's "tar" means: all of them, the last one, or a place.
        enum Aim : int64_t { ALL = 1, LAST, PLACE };
        int64_t aim = ALL;
        std::vector<double> strikes{};  // seconds from now; without any the script knows
        std::optional<Vec3> zone{};     // the place, in effect space
    };
    void skill(SkillCast cast);

    // ---- blows
    void hit(const Worn& worn, Actor* from, Actor& to);
    void normal_hit(Actor& actor);
    void death(Actor& actor);
    void crush(Actor& actor);
    void level_up(Actor& actor, double stop_after = 0);

    // A clip has just started: what belongs to its motion. The name is that by which the actor plays it.
    void anim_fx(Actor& actor, const Clip& clip);
    void anim_fx(Actor& actor, std::string_view clip);

    // So that the first fight looks and sounds like all others. Whoever wants to wait asks fx_files().complete().
    void prepare_blows(const Worn& own);
    void prepare_skill(const Value& x);
    void prepare_clip(std::string_view clip);

private:
    void shoot(const Worn& worn, int weapon_kind, FxActor from, FxActor to);
    void clip_sounds(const List& sounds, FxActor actor);
    void clip_effect(const Value& entry, FxActor actor, double clip_seconds);
};

}  // namespace velkor
