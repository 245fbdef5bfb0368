#include "world/target_marks.h"

#include "engine/base/text.h"
#include "models/effects/fx_space.h"

namespace velkor {

TargetMarks::TargetMarks(WorldBase& base, Targeting& targeting) : _base(base), _targeting(targeting) {
    base.signals.target_changed.connect(base.life, [this](Actor* target) { mark(target); });
}

void TargetMarks::prepare() {
    for (std::string_view color : {"blue", "red", "green"}) {
        _base.wfx.fx.prepare(format("add_target_%s.egp", color));
        _base.wfx.fx.prepare(format("target_arrow_%s.egp", color));
    }
}

// It is raised for the same target too, and then the marks go on as they are.
void TargetMarks::mark(Actor* target) {
    constexpr float ABOVE_GROUND = 0.3f, ABOVE_HEAD = 3, USUAL_HEIGHT = 18;
    std::string_view color = target ? color_of(*target) : "";
    if (_marked && _marked == target && _color == color && _foot) {
        return;
    }
    _marked = target;
    _color = color;
    _base.wfx.fx.stop(std::exchange(_foot, {}));
    _base.wfx.fx.stop(std::exchange(_arrow, {}));
    if (target && !target->dead) {
        _foot = play(format("add_target_%s.egp", color), *target, ABOVE_GROUND,
                     std::max(1.f, target->height / USUAL_HEIGHT));
        _arrow = play(format("target_arrow_%s.egp", color), *target, target->height + ABOVE_HEAD, 1);
    }
    _targeting.tgt_fx_on = bool(_foot);
}

std::string_view TargetMarks::color_of(const Actor& target) const {
    if (target.kind == Actor::NPC) {
        return "blue";
    }
    return _targeting.may_attack(target) ? "red" : "green";
}

// It ends by itself when another one is chosen, or this one has gone or died.
Ref<FxInst> TargetMarks::play(const std::string& name, Actor& target, float height, float scale) {
    auto place = [this, actor = Ref<Actor>(&target), height]() -> std::optional<Vec3> {
        bool holds = actor && !actor->dead && _targeting.target == actor;
        return holds ? std::optional(g2w(actor->position() + Vec3{0, height, 0})) : std::nullopt;
    };
    return _base.wfx.play(name, {.pos = place, .scale = scale, .loop = true});
}

}  // namespace velkor
