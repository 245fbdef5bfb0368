// Parts that draw nothing themselves, but move what hangs in them.
#pragma once

#include "models/effects/fx_node.h"

namespace velkor {

// Moves and spins.
class NMoveRot : public FxNode {
public:
    NMoveRot(const EffectPart& part, const TurnDef& its_def, FxInst& its_effect);

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

protected:
    void update(float dt) override;
    void on_loop() override { _trans = 0; }

private:
    const TurnDef& _def;
    float _trans = 0, _rot_t = 0;  // seconds of travel and of spin
    float _rnd = 0;
    Vec3 _st;  // a fixed turn
};

// Travels to the effect's target, and starts another effect where it arrives first.
class NMoveTarget : public FxNode {
public:
    NMoveTarget(const EffectPart& part, const ArrivalDef& its_def, FxInst& its_effect)
        : FxNode(part, its_effect), _def(its_def) {}

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

private:
    const ArrivalDef& _def;
    std::optional<Vec3> _pos;
    bool _spawned = false;
};

}  // namespace velkor
