// What sprites, squares on the ground and models have in common: a size, an opacity and a colour that change over their
// life, and the pictures of a sheet one after the other.
#pragma once

#include "models/effects/fx_node.h"

#include <algorithm>

namespace velkor {

template <class Def>
class FxShape : public FxNode {
public:
    void restart() override {
        FxNode::restart();
        _anim.reset();
    }

protected:
    FxShape(const EffectPart& part, const Def& its_def, FxInst& its_effect) : FxNode(part, its_effect), _def(its_def) {}

    bool has(uint32_t flag) const { return _def.flags & flag; }
    void always(float dt) override { _anim.wait(dt); }
    void on_loop() override {
        _size.reset();
        _alpha.reset();
    }
    void grow(float dt) {
        _size.step(age, dt);
        _size.v = std::max(0.f, _size.v);
    }
    void fade(float dt) {
        _alpha.step(age, dt);
        _alpha.hold(0, 1);
    }

    const Def& _def;
    Kv _size, _alpha;
    Seq _anim;
    FxTint _tint;
};

}  // namespace velkor
