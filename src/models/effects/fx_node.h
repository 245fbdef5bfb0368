// One part of an effect that is playing. What it is made of stands in the effect's file (effect_file.h); each kind of
// part has a class that moves and draws it.
//
// In every frame all parts move, in the order of the file, and then draw: each is given the frame in which it stands
// and gives the one in which those that hang in it stand.
#pragma once

#include "models/effects/file/effect_file.h"
#include "models/effects/fx_batch.h"
#include "models/effects/fx_values.h"

#include <memory>

namespace velkor {

class Fx;
class FxInst;

// What parts need to know of the picture that is being made. All in effect space.
struct FxView {
    float dt = 0;
    Vec3 right{1, 0, 0}, up{0, 1, 0}, look{0, 0, -1};
    Vec3 cam_pos;
};

class FxNode {
public:
    FxNode(const EffectPart& part, FxInst& its_effect);
    virtual ~FxNode() = default;
    FxNode(const FxNode&) = delete;
    FxNode& operator=(const FxNode&) = delete;

    static std::unique_ptr<FxNode> make(const EffectPart& part, FxInst& its_effect);

    void frame_move(float dt);
    virtual Placement draw(const FxView& view, const Placement& frame);
    // A looping effect starts again.
    virtual void restart();
    bool ended() const { return end; }

protected:
    // In every frame, also while it waits.
    virtual void always(float /*dt*/) {}
    // While it plays.
    virtual void update(float /*dt*/) {}
    // Its life is over; parts that leave something behind are only `done`.
    virtual void mark_done() { end = true; }
    // Nothing is left of what it gave birth to.
    virtual bool empty() const { return true; }
    // A new period of an effect that never ends, or a new start.
    virtual void on_loop() {}

    Fx& player() const;
    bool playing() const { return play && !end; }
    // From 0 to 1 over its life.
    float part_of_life() const { return std::clamp((age - begin) / life, 0.f, 1.f); }
    // Its place in the frame, which with this flag shrinks to nothing.
    Placement closing(bool on) const;

    FxInst& g;
    Placement local;
    float begin, life;
    float age = 0;
    bool play = false, end = false, done = false;
};

// A colour that changes evenly over a part's life.
struct FxTint {
    Color start, change;  // a second

    FxTint() = default;
    FxTint(Color from, const std::optional<Color>& to, float life);
    Color at(float seconds, float opacity) const {
        return {start.r + change.r * seconds, start.g + change.g * seconds, start.b + change.b * seconds, opacity};
    }
};

}  // namespace velkor
