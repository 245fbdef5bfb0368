// How a skill is shown: at the cast, at each of its strikes, and where what it throws arrives.
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "world/effects/world_fx.h"

#include <cmath>

namespace velkor {
namespace {

using Part = SkillScript::Part;

// Above the feet: where what flies is aimed at.
constexpr Vec3 BODY{0, 15, 0};

// Effects that follow a body and end with it: a list of them, each between two places on it.
struct SkinEffect {
    enum { BETWEEN = 32, SWINGS = 2, TRAVELS = 128, LOOPS = 1 };
    std::string file, from, to;
    int64_t flags;
    float pace, scale;

    explicit SkinEffect(const Value& entry)
        : file(text(entry, "egp")),
          from(text(entry, "tr")),
          to(text(entry, "bk")),
          flags(integer(entry, "flag")),
          pace(float(real(entry, "rep"))),
          scale(float(real(entry, "scale"))) {
        pace = pace == 0 ? 1 : pace;
        scale = scale > 0 ? scale : 1;
    }

    std::optional<Vec3> place(const FxActor& actor, double seconds) const {
        std::optional<Vec3> begin = actor.za(from);
        std::optional<Vec3> end = flags & BETWEEN ? actor.za(to) : std::nullopt;
        return begin && end ? mix(*begin, *end, part(float(seconds) * pace)) : begin;
    }

private:
    float part(float moved) const {
        if (flags & SWINGS) {
            return (std::sin(moved) + 1) / 2;
        }
        return flags & TRAVELS ? std::min(1.f, moved) : 0;
    }
};

bool is_skin(std::string_view file) { return contains(lower_case(file), "effskin"); }

// Names of files without their folders.
const List& skin_entries(std::string_view file) {
    std::string key = lower_case(file_name(file));
    return list(tables().record("data/fx/eff/" + key + ".json"), "single");
}

// Lives for as long as something of it is still to come.
class PlayingSkill : public std::enable_shared_from_this<PlayingSkill> {
public:
    PlayingSkill(WorldFx& wfx, WorldFx::SkillCast cast) : _wfx(wfx), _cast(std::move(cast)) {}

    void begin();
    void strike(bool first);

private:
    using SkillCast = WorldFx::SkillCast;

    void strike_place(bool first);
    void strike_target(const FxActor& target, bool first);
    void shoot(const FxActor& target);
    void arrive(const FxActor& target, Vec3 from);

    void beside_self(const Part& part);
    void beside_target(const Part& part, const FxActor& target);
    void arrival(const FxActor& target, Vec3 from);
    void on_body(const Part& part, const FxActor& actor, double lasts);

    WorldFx& _wfx;
    const SkillCast _cast;
    const SkillScript& _script = _cast.script;
};

// How long a skin stays on a body: from the cast on, or from a strike.
constexpr double AT_CAST = 2.2, AT_STRIKE = 1.6;

void PlayingSkill::begin() {
    for (const Part& part : _script.on_self) {
        if (part.moment == SkillScript::CAST) {
            on_body(part, _cast.caster, AT_CAST);
        }
    }
    for (const Part& part : _script.beside_self) {
        if (part.moment == SkillScript::CAST) {
            beside_self(part);
        }
    }
    for (const FxActor& target : _cast.targets) {
        for (const Part& part : _script.beside_target) {
            if (_cast.aim == SkillCast::ALL && part.moment == SkillScript::CAST) {
                beside_target(part, target);
            }
        }
    }
    std::vector<double> strikes = _cast.strikes.empty() ? std::vector{_script.strikes_at} : _cast.strikes;
    for (size_t i = 0; i < strikes.size(); ++i) {
        after(_wfx.fx.life, std::max(0.0, strikes[i]), [self = shared_from_this(), i] { self->strike(i == 0); });
    }
}

void PlayingSkill::strike(bool first) {
    for (const Part& part : _script.beside_self) {
        if (part.strikes(first)) {
            beside_self(part);
        }
    }
    for (const Part& part : _script.on_self) {
        if (part.moment == SkillScript::EACH_STRIKE) {
            on_body(part, _cast.caster, AT_STRIKE);
        }
    }
    if (_cast.aim == SkillCast::PLACE) {
        strike_place(first);
        return;
    }
    bool last_only = _cast.aim == SkillCast::LAST && !_cast.targets.empty();
    for (size_t i = last_only ? _cast.targets.size() - 1 : 0; i < _cast.targets.size(); ++i) {
        strike_target(_cast.targets[i], first);
        if (_script.shot && _script.shot->first_only) {
            break;
        }
    }
}

void PlayingSkill::strike_place(bool first) {
    const FxActor& met = _cast.targets.empty() ? _cast.caster : _cast.targets.front();
    std::optional<Vec3> centre = _cast.zone ? _cast.zone : met.pos();
    centre = centre ? centre : _cast.caster.pos();
    if (!centre) {
        return;
    }
    if (_script.shot && _script.shot->to_place) {
        _wfx.play(_script.shot->file,
                  {.pos = *centre, .rot_y = PI, .on_arrive = [self = shared_from_this(), met, centre] {
                       self->arrival(met, *centre);
                   }});
    }
    for (const Part& part : _script.beside_target) {
        if (part.strikes(first)) {
            _wfx.play(part.file, {.pos = *centre, .rot_y = PI});
        }
    }
}

void PlayingSkill::strike_target(const FxActor& target, bool first) {
    if (_script.shot && !_script.shot->file.empty()) {
        shoot(target);
        return;
    }
    for (const Part& part : _script.beside_target) {
        if (part.strikes(first)) {
            beside_target(part, target);
        }
    }
    for (const Part& part : _script.on_target) {
        if (part.moment == SkillScript::EACH_STRIKE) {
            on_body(part, target, AT_STRIKE);
        }
    }
}

// ---- what flies

void PlayingSkill::shoot(const FxActor& target) {
    const SkillScript::Shot& shot = *_script.shot;
    std::optional<Vec3> feet = _cast.caster.pos(), goal = target.pos();
    if (!goal) {
        return;
    }
    // Nobody sees where it comes from.
    if (!feet) {
        arrive(target, *goal);
        return;
    }
    Vec3 start = shot.from_hand ? _cast.caster.right_hand().value_or(*feet) : *feet;
    Vec3 aim = shot.near_side ? target.near_side(*feet).value_or(*goal) : *goal + BODY;
    Ref<FxInst> flies = _wfx.play(
        shot.file, {.pos = start,
                    .rot_y = shot.from_hand ? PI : _cast.caster.turn(),
                    .target = aim,
                    .target_id = [target] { return target.pos(); },
                    .on_arrive = [self = shared_from_this(), target, start] { self->arrive(target, start); }});
    if (!flies) {
        arrive(target, start);
    }
}

void PlayingSkill::arrive(const FxActor& target, Vec3 from) {
    arrival(target, from);
    for (const Part& part : _script.on_target) {
        if (part.moment == SkillScript::ARRIVAL) {
            on_body(part, target, AT_STRIKE);
        }
    }
}

void PlayingSkill::arrival(const FxActor& target, Vec3 from) {
    std::optional<Vec3> feet = target.pos();
    for (const Part& part : _script.beside_target) {
        if (feet && part.moment == SkillScript::ARRIVAL) {
            Vec3 place = *feet + BODY;
            _wfx.play(part.file, {.pos = place, .rot_y = heading(place, from), .target = place, .target_id = [target] {
                                      return target.pos();
                                  }});
        }
    }
}

// ---- what stands

void PlayingSkill::beside_self(const Part& part) {
    const FxActor& caster = _cast.caster;
    if (std::optional<Vec3> place = part.at_hand ? caster.right_hand() : caster.pos()) {
        _wfx.play(part.file, {.pos = *place, .rot_y = part.at_hand ? PI : caster.turn(), .target_id = [caster] {
                                  return caster.pos();
                              }});
    }
}

void PlayingSkill::beside_target(const Part& part, const FxActor& target) {
    std::optional<Vec3> feet = target.pos(), caster = _cast.caster.pos();
    if (!feet || !caster) {
        return;
    }
    Vec3 place = part.at_hand ? target.near_side(*caster).value_or(*feet) : *feet;
    _wfx.play(part.file, {.pos = place,
                          .rot_y = heading(*feet, *caster),
                          .target = part.at_hand ? *caster + BODY : *feet,
                          .target_id = [target] { return target.pos(); }});
}

void PlayingSkill::on_body(const Part& part, const FxActor& actor, double lasts) {
    if (!is_skin(part.file)) {
        _wfx.play(part.file, {.pos = [actor] { return actor.pos(); }, .yaw = [actor] { return actor.yaw(); }});
        return;
    }
    for (const Value& entry : skin_entries(part.file)) {
        SkinEffect skin(entry);
        FxOptions options{.pos = [actor, skin, began = now()] { return skin.place(actor, now() - began); }};
        options.rot_y = [actor, between = bool(skin.flags & SkinEffect::BETWEEN)] {
            return between ? PI : actor.turn();
        };
        options.scale = skin.scale;
        options.loop = skin.flags & SkinEffect::LOOPS;
        _wfx.play(skin.file, std::move(options), lasts);
    }
}

}  // namespace

void WorldFx::skill(SkillCast cast) {
    if (!cast.script.empty && !fx.freed()) {
        std::make_shared<PlayingSkill>(*this, std::move(cast))->begin();
    }
}

void WorldFx::prepare_skill(const Value& x) {
    for (const auto& [field, values] : as_record(x)) {
        const List& row = as_list(values);
        std::string_view file = row.empty() ? "" : as_text(row.back());
        if (!is_skin(file)) {
            fx.prepare(file);
            continue;
        }
        for (const Value& entry : skin_entries(file)) {
            fx.prepare(text(entry, "egp"));
        }
    }
}

}  // namespace velkor
