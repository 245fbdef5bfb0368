// Parts that draw one textured quad: a sprite that faces the camera, and a square on the ground.
#pragma once

#include "models/effects/fx_node.h"

namespace velkor {

class NSeq : public FxNode {
public:
    NSeq(const EffectPart& part, const SpriteDef& its_def, FxInst& its_effect);

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

protected:
    void always(float dt) override { _anim.wait(dt); }
    void update(float dt) override;
    void on_loop() override;

private:
    bool has(uint32_t flag) const { return _def.flags & flag; }
    void start_motion();
    // How far from the middle each corner lies, across and up.
    std::array<Vec2, 4> offsets(const FxView& view, float away);

    const SpriteDef& _def;
    FxBatch* _batch = nullptr;  // none: without a texture it is never seen
    Vec3 _vloc, _vel, _grav, _grav_d;
    float _tex_rot = 0;
    Kv _size, _alpha;
    Seq _anim;
    FxTint _tint;
};

class NGround : public FxNode {
public:
    NGround(const EffectPart& part, const GroundDef& its_def, FxInst& its_effect);

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

protected:
    void always(float dt) override { _anim.wait(dt); }
    void update(float dt) override;
    void on_loop() override;

private:
    bool has(uint32_t flag) const { return _def.flags & flag; }
    // Lifts the frame to where the square lies; false without a ground.
    bool lift(Placement& frame) const;

    const GroundDef& _def;
    FxBatch* _batch = nullptr;
    float _rot = 0;  // degrees
    Kv _size, _alpha, _height;
    Seq _anim;
    FxTint _tint;
};

}  // namespace velkor
