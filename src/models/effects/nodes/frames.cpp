/*
 * Works out the moving frames in which other parts stand. One kind drifts and spins by its own
 * clocks, which advance while it plays; the other goes from its place to the effect's target and
 * starts a follow-up effect once it has ended.
 */
#include "models/effects/nodes/frames.h"

#include "models/effects/fx_inst.h"

namespace velkor {

NMoveRot::NMoveRot(const EffectPart& part, const TurnDef& its_def, FxInst& its_effect)
    : FxNode(part, its_effect), _def(its_def) {
    auto any_angle = [] { return float(random_integer(0, 313)) / 100; };
    _rnd = float(random_integer(0, 35)) * 0.1f;
    _st = {any_angle(), any_angle(), any_angle()};
}

void NMoveRot::update(float dt) {
    _trans += dt;
    _rot_t += dt;
}

void NMoveRot::restart() {
    FxNode::restart();
    // A new period only calls `on_loop`, which sets the travel back but lets the spin run on.
    _rot_t = 0;
}

Placement NMoveRot::draw(const FxView&, const Placement& frame) {
    bool closes = _def.flags & TurnDef::CLOSING;
    Placement own = closing(closes);
    own.origin *= closes ? g.o.scale : 1;
    own = frame * own;
    // Moved before it is spun, so that the velocity keeps to the unspun axes and the path stays
    // straight.
    own.origin += own.direction(_def.velocity) * _trans;
    auto spin = [&](float speed, Placement (*turn)(float)) {
        if (speed != 0) {
            own = yr(turn(_rot_t * speed + _rnd), own);
        }
    };
    spin(_def.spin.x, m_rx);
    spin(_def.spin.y, m_ry);
    spin(_def.spin.z, m_rz);
    if (_def.flags & TurnDef::ANY_TURN) {
        own = yr(m_rz(_st.z), yr(m_ry(_st.y), yr(m_rx(_st.x), own)));
    }
    return own;
}

void NMoveTarget::restart() {
    FxNode::restart();
    _pos.reset();
    _spawned = false;
}

Placement NMoveTarget::draw(const FxView&, const Placement& frame) {
    Vec3 from = (frame * local).origin;
    // Without a target the last place is kept, and the first time it is the part's own.
    _pos = _pos.value_or(from);
    if (std::optional<Vec3> target = play ? g.target() : std::nullopt) {
        _pos = mix(from, *target, part_of_life());
    }
    // The flag is set at the first end, and only `restart` clears it, so later periods don't start
    // the effect again.
    if (end && !std::exchange(_spawned, true) && !_def.effect.empty()) {
        g.follow_up(_def.effect, {.pos = *_pos, .rot_y = PI});
    }
    return Placement::moved(*_pos);
}

}  // namespace velkor
