// Parts that draw one textured quad: a sprite that faces the camera, and a square on the ground.
#pragma once

#include "models/effects/nodes/shape.h"

namespace velkor {

class NSeq : public FxShape<SpriteDef> {
public:
    NSeq(const EffectPart& part, const SpriteDef& its_def, FxInst& its_effect);

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

protected:
    void update(float dt) override;
    void on_loop() override;

private:
    void start_motion();
    // How far from the middle each corner lies, across and up.
    std::array<Vec2, 4> offsets(const FxView& view, float away);

    FxBatch* _batch = nullptr;  // none: without a texture it is never seen
    Vec3 _vloc, _vel, _grav, _grav_d;
    float _tex_rot = 0;
};

class NGround : public FxShape<GroundDef> {
public:
    NGround(const EffectPart& part, const GroundDef& its_def, FxInst& its_effect);

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

protected:
    void update(float dt) override;
    void on_loop() override;

private:
    // Lifts the frame to where the square lies; false without a ground.
    bool lift(Placement& frame) const;

    FxBatch* _batch = nullptr;
    float _rot = 0;  // degrees
    Kv _height;
};

}  // namespace velkor
