// Parts made of strips of quads: bolts of lightning, and the trail behind something that moves.
#pragma once

#include "models/effects/fx_node.h"

#include <vector>

namespace velkor {

class NLight : public FxNode {
public:
    NLight(const EffectPart& part, const BoltDef& its_def, FxInst& its_effect);

    Placement draw(const FxView& view, const Placement& frame) override;

protected:
    void update(float dt) override;
    void on_loop() override { _alpha.reset(); }

private:
    void draw_bolt(const FxView& view, Vec3 from, Vec3 to);

    const BoltDef& _def;
    FxBatch* _batch = nullptr;
    Kv _alpha;
};

class NBlur : public FxNode {
public:
    NBlur(const EffectPart& part, const TrailDef& its_def, FxInst& its_effect);

    Placement draw(const FxView& view, const Placement& frame) override;
    void restart() override;

protected:
    void mark_done() override { done = true; }
    bool empty() const override { return _pts.empty(); }

private:
    struct Point {
        Vec3 p;
        float t = 0;    // when it was born, on the node's own clock
        float len = 0;  // half the ribbon's width
        Color c;
    };
    void add_point(Vec3 head);
    void age_points(float dt);
    void draw_ribbon(Vec3 look);

    const TrailDef& _def;
    FxBatch* _batch = nullptr;
    std::vector<Point> _pts;  // the oldest first
    Point _new;               // as one is born
    Color _color_change;      // a second
    float _len_change = 0;
    float _point_life;
    float _clock = 0;
};

}  // namespace velkor
