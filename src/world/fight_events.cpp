#include "world/fight_events.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "models/pc_model.h"
#include "world/crow_clips.h"
#include "world/effects/elements.h"
#include "world/float_text.h"

#include <algorithm>

namespace velkor {
namespace {

// A bit of what is said about a hit.
constexpr int64_t CRUSH = 4;

// Of monsters: from this level of detail on nobody sees what their skills look like.
constexpr int FAR = 2;

bool is_death(int64_t action) { return action == 11 || action == 12; }

// Nobody loses or gains more; numbers of messages can be anything.
int64_t amount(const Value& m, std::string_view key) {
    constexpr int64_t MOST = 1'000'000'000'000;
    return std::clamp(integer(m, key), -MOST, MOST);
}

void change_hp(Actor& actor, int64_t change) {
    int64_t most = std::max<int64_t>({0, actor.hp[0], actor.hp[1]});
    int64_t left = std::clamp<int64_t>(actor.hp[0], 0, most);
    actor.hp[0] = change < 0 ? std::max<int64_t>(0, left + change) : left + std::min(change, most - left);
}

// "att02", for one of so many strikes.
std::string strike_clip(const Value& m, uint64_t strikes) {
    return format("att0%d", 1 + int(uint64_t(integer(m, "ani")) % strikes));
}

}  // namespace

FightEvents::FightEvents(WorldBase& base, const Rooms& rooms)
    : _base(base),
      _looks(rooms.looks),
      _skills(rooms.skills),
      _movement(rooms.movement),
      _targeting(rooms.targeting),
      _actors(rooms.actors),
      _map(rooms.map) {
    base.on("attack", this, &FightEvents::attack);
    base.on("cattack", this, &FightEvents::cattack);
    base.on("skillbrd", this, &FightEvents::skillbrd);
    base.on("cskill", this, &FightEvents::cskill);
    base.on("mydmg", this, &FightEvents::mydmg);
    base.on("myavoid", this, &FightEvents::myavoid);
    base.on("avoid", this, &FightEvents::avoid);
    base.on("cavoid", this, &FightEvents::avoid);
    base.on("dmg", this, &FightEvents::dmg);
    base.on("cdmg", this, &FightEvents::cdmg);
    base.on("skillfact", this, &FightEvents::skillfact);
    base.on("hp", this, &FightEvents::hp);
    base.on("chp", this, &FightEvents::chp);
    base.on("action", this, &FightEvents::action);
    base.on("resurrect", this, &FightEvents::resurrect);
    base.on("levelupBrd", this, &FightEvents::levelup);
    rooms.actors.leaves.connect(base.life, [this](const Actor& actor) {
        if (actor.kind != Actor::PC) {
            hit_me_by.erase(actor.id);
        }
    });
}

Actor* FightEvents::target_of(const Value& m) const {
    return _actors.actor_of(integer(m, "tcrow", Actor::NPC), integer(m, "tid", -1));
}

bool FightEvents::is_own(const Value& m, std::string_view kind, std::string_view id) const {
    const Actor* actor = _actors.actor_of(integer(m, kind, -1), integer(m, id, -1));
    return actor && actor->own;
}

// ---- what others do

void FightEvents::attack(const Value& m) {
    Actor* pc = _actors.pcs.find(integer(m, "gaea", -1));
    if (!pc || pc->dead) {
        return;
    }
    if (const Actor* target = target_of(m)) {
        pc->face(target->position());
    }
    std::string clip = strike_clip(m, 3);
    pc->play_once(clip);
    if (_base.shows_fx(*pc)) {
        _base.wfx.anim_fx(*pc, clip);
    }
}

void FightEvents::cattack(const Value& m) {
    Actor* crow = _actors.crows.find(integer(m, "gid", -1));
    if (!crow || crow->dead) {
        return;
    }
    if (const Actor* target = target_of(m)) {
        crow->face(target->position());
    }
    std::string clip = crow_atk_clip(*crow, _base.tables.crow_tab, integer(m, "ani"));
    crow->play_once(clip.empty() ? strike_clip(m, 4) : clip);
    if (!crow->cur_anim.starts_with('#')) {
        crow->play_once("att");
    }
}

void FightEvents::skillbrd(const Value& m) {
    Actor* pc = integer(m, "crow", -1) == Actor::PC ? _actors.pcs.find(integer(m, "id", -1)) : nullptr;
    if (!pc || pc->dead) {
        return;
    }
    const Actor* target = _actors.actor_of(at(at(m, "tars"), size_t(0)));
    if (target && target != pc) {
        pc->face(target->position());
    }
    std::string key = Id::from(at(m, "skill")).key();
    const Value& skill = at(_base.tables.skill_tab, key);
    WorldFx::SkillCast cast = cast_of(*pc, m, "pos");
    bool at_me = std::ranges::any_of(cast.targets, [](const FxActor& reached) { return reached.get()->own; });
    if (at_me || _base.shows_fx(*pc)) {
        cast.script = SkillScript(elmt_x(key, at(skill, "x"), _looks.worn(*pc)));
    }
    pc->life.start(play_skill(pc, keep(at(skill, "an")), std::move(cast)));
}

WorldFx::SkillCast FightEvents::cast_of(Actor& caster, const Value& m, std::string_view place) const {
    const Value& skill = at(_base.tables.skill_tab, Id::from(at(m, "skill")).key());
    WorldFx::SkillCast cast{.script = {},
                            .caster = FxActor(&caster),
                            .targets = _skills.reached(list(m, "tars"), &caster),
                            .aim = integer(skill, "tar", 1)};
    if (cast.aim == SkillInfo::PLACE && at(m, place).is_array()) {
        cast.zone = g2w(_map.scene_point(at(m, place)));
    }
    return cast;
}

// Who sees a skill for the first time sees it a moment later, when its clip is loaded.
Task<> FightEvents::play_skill(Ref<Actor> pc, Value motion, WorldFx::SkillCast cast) const {
    constexpr double PATIENCE = 0.5;
    double began = now();
    ClipPtr clip;
    auto loads = [&] { return pc_model().skill_clip_loads(uint32_t(integer(pc->info, "cls", 1)), motion); };
    while (!pc->dead && !(clip = _skills.skill_anim(*pc, motion)) && loads() && now() - began < PATIENCE) {
        co_await next_frame();
    }
    if (clip) {
        cast.strikes = strike_moments(*clip);
    }
    _base.wfx.skill(std::move(cast));
}

void FightEvents::cskill(const Value& m) {
    Actor* crow = _actors.crows.find(integer(m, "gid", -1));
    if (!crow || crow->dead) {
        return;
    }
    crow->play_once("att");
    if (crow->in_sight() && crow->lod < FAR) {
        WorldFx::SkillCast cast = cast_of(*crow, m, "tpos");
        cast.script = SkillScript(at(at(_base.tables.skill_tab, Id::from(at(m, "skill")).key()), "x"));
        _base.wfx.skill(std::move(cast));
    }
}

void FightEvents::levelup(const Value& m) {
    constexpr double LASTS = 3;
    if (Actor* pc = _actors.pcs.find(integer(m, "gaea", -1))) {
        _base.wfx.level_up(*pc, LASTS);
    }
}

// ---- what it does to somebody

void FightEvents::mydmg(const Value& m) {
    Actor* target = target_of(m);
    int64_t damage = amount(m, "dmg");
    if (damage <= 0) {
        return myavoid(m);
    }
    if (!target) {
        return;
    }
    float_text(_base, *target, {.kind = FloatKind::OUT, .amount = damage, .critical = is_critical(integer(m, "flag"))});
    if (_base.options.fx_self && _actors.player) {
        _base.wfx.hit(_looks.worn(*_actors.player), _actors.player.get(), *target);
        if (integer(m, "flag") & CRUSH) {
            _base.wfx.crush(*target);
        }
    }
    if (target->kind == Actor::MOB) {
        change_hp(*target, -damage);
    }
}

void FightEvents::myavoid(const Value& m) {
    if (const Actor* target = target_of(m)) {
        float_text(_base, *target, MISSED);
    }
}

// The own misses are told in words of their own.
void FightEvents::avoid(const Value& m) {
    bool by_me = text(m, "t") == "avoid" && _actors.player && integer(m, "gaea", -1) == _actors.player->id;
    Actor* target = target_of(m);
    if (target && !by_me) {
        float_text(_base, *target, {.kind = FloatKind::MISS, .words = truth(m, "block") ? "BLOCK" : ""});
    }
}

void FightEvents::dmg(const Value& m) {
    int64_t attacker = integer(m, "gaea", -1);
    Actor* target = target_of(m);
    if (!target || !_actors.player || attacker == _actors.player->id) {
        return;
    }
    if (target->own) {
        hit_me(amount(m, "dmg"));
        return;
    }
    Actor* pc = amount(m, "dmg") > 0 ? _actors.pcs.find(attacker) : nullptr;
    if (pc && _base.shows_fx(*pc)) {
        _base.wfx.hit(_looks.worn(*pc), pc, *target);
    }
}

void FightEvents::cdmg(const Value& m) {
    Actor* target = target_of(m);
    if (!target) {
        return;
    }
    if (int64_t left = integer(m, "hp", -1); target->kind == Actor::MOB && left >= 0) {
        target->hp[0] = left;
    }
    if (target->own) {
        if (const Actor* crow = _actors.crows.find(integer(m, "gid", -1))) {
            hit_me_by[crow->id] = now();
        }
        hit_me(amount(m, "dmg"));
    }
}

void FightEvents::hit_me(int64_t damage) {
    if (damage > 0) {
        float_text(_base, *_actors.player, {.kind = FloatKind::IN, .amount = damage});
        _base.wfx.normal_hit(*_actors.player);
    } else {
        float_text(_base, *_actors.player, MISSED);
    }
}

// What a skill did. The own health is kept by the rest of the game.
void FightEvents::skillfact(const Value& m) {
    Actor* target = _actors.actor_of(integer(m, "crow", -1), integer(m, "id", -1));
    int64_t change = amount(m, "hp");
    if (!target || change == 0) {
        return;
    }
    if (!target->own) {
        change_hp(*target, change);
    }
    if (change > 0) {
        float_text(_base, *target, {.kind = FloatKind::HEAL, .amount = change});
    } else if (target->own) {
        float_text(_base, *target, {.kind = FloatKind::IN, .amount = -change});
    } else if (bool mine = is_own(m, "acrow", "aid"); mine || _base.options.dmg_num) {
        float_text(_base, *target,
                   {.kind = mine ? FloatKind::OUT : FloatKind::OTHER,
                    .amount = -change,
                    .critical = is_critical(integer(m, "flag"))});
    }
}

void FightEvents::hp(const Value& m) {
    if (Actor* pc = _actors.pcs.find(integer(m, "gaea", -1))) {
        for (size_t i = 0; i < pc->hp.size(); ++i) {
            pc->hp[i] = as_integer(at(at(m, "hp"), i), pc->hp[i]);
        }
    }
}

void FightEvents::chp(const Value& m) {
    Actor* crow = _actors.crows.find(integer(m, "gid", -1));
    if (!crow) {
        return;
    }
    crow->hp[0] = integer(m, "hp", crow->hp[0]);
    if (is_death(integer(m, "action")) || (crow->kind == Actor::MOB && crow->hp[0] <= 0)) {
        actor_dead(*crow);
    }
}

// ---- death

void FightEvents::action(const Value& m) {
    constexpr int64_t LIVES = 0;
    Actor* actor = _actors.actor_of(integer(m, "crow", -1), integer(m, "id", -1));
    if (!actor) {
        return;
    }
    int64_t action = integer(m, "action", -1);
    if (is_death(action)) {
        if (actor->own) {
            me_dead();
        } else {
            actor_dead(*actor);
        }
    } else if (action == LIVES && actor->dead && !actor->own) {
        actor->revive();
    }
}

void FightEvents::actor_dead(Actor& actor) {
    if (!actor.dead) {
        _base.signals.killed(actor);
        _base.wfx.death(actor);
    }
    actor.kill();
    if (_targeting.target == &actor) {
        _targeting.set_target(nullptr);
    }
}

void FightEvents::me_dead() {
    if (_actors.dead()) {
        return;
    }
    _targeting.auto_attack = false;
    _movement.halt();
    _actors.player->kill();
    _base.signals.me_dead();
}

void FightEvents::resurrect(const Value& m) {
    Actor* player = _actors.player.get();
    if (!player) {
        return;
    }
    _movement.halt();
    player->revive();
    if (at(m, "pos").is_array()) {
        player->snap(_map.standing_at(at(m, "pos")));
    }
}

}  // namespace velkor
