/*
 * Makes the node that plays an effect part and runs the clock that all kinds of node share. The
 * type held in the part's definition picks the class, and from then on each frame's time step
 * decides whether the node waits, plays, leaves its last traces or has ended. Subclasses fill in
 * the hooks called on the way, and drawing turns the frame a node is given into the one for what
 * hangs in it.
 */
#include "models/effects/fx_node.h"

#include "models/effects/fx.h"
#include "models/effects/fx_inst.h"
#include "models/effects/nodes/frames.h"
#include "models/effects/nodes/lights.h"
#include "models/effects/nodes/n_mesh.h"
#include "models/effects/nodes/n_part.h"
#include "models/effects/nodes/sprites.h"

namespace velkor {
namespace {

// Which class plays which kind of part.
using Made = std::unique_ptr<FxNode>;
Made made(const EffectPart& p, const FrameDef&, FxInst& g) { return std::make_unique<FxNode>(p, g); }
Made made(const EffectPart& p, const SpriteDef& d, FxInst& g) { return std::make_unique<NSeq>(p, d, g); }
Made made(const EffectPart& p, const GroundDef& d, FxInst& g) { return std::make_unique<NGround>(p, d, g); }
Made made(const EffectPart& p, const EmitterDef& d, FxInst& g) { return std::make_unique<NPart>(p, d, g); }
Made made(const EffectPart& p, const SolidDef& d, FxInst& g) { return std::make_unique<NMesh>(p, d, g); }
Made made(const EffectPart& p, const TrailDef& d, FxInst& g) { return std::make_unique<NBlur>(p, d, g); }
Made made(const EffectPart& p, const BoltDef& d, FxInst& g) { return std::make_unique<NLight>(p, d, g); }
Made made(const EffectPart& p, const TurnDef& d, FxInst& g) { return std::make_unique<NMoveRot>(p, d, g); }
Made made(const EffectPart& p, const ArrivalDef& d, FxInst& g) { return std::make_unique<NMoveTarget>(p, d, g); }

}  // namespace

FxNode::FxNode(const EffectPart& part, FxInst& its_effect)
    : g(its_effect), local(part.local), begin(part.begin), life(std::max(0.001f, part.life)) {}

std::unique_ptr<FxNode> FxNode::make(const EffectPart& part, FxInst& its_effect) {
    // The variant's type chooses among the `made` overloads, so a new kind of part needs one of
    // its own there. A plain frame gets the base class.
    return std::visit([&](const auto& def) { return made(part, def, its_effect); }, part.what);
}

Fx& FxNode::player() const { return g.mgr; }

void FxNode::frame_move(float dt) {
    age += dt;
    always(dt);
    // Stands before the return on `end`, so that parts which are over wake up for the next period.
    // What `age` had beyond the period is dropped.
    if (g.never_die() && g.period() > 0 && age >= g.period()) {
        age = 0;
        play = end = done = false;
        on_loop();
    }
    if (end) {
        return;
    }
    play = play || age >= begin;
    if (play) {
        // With `begin` 1 and `life` 2 a part plays from age 1 and is over at 3. `update` still
        // runs in that frame, and in later ones while the part is only `done`.
        if (age >= begin + life) {
            mark_done();
        }
        update(dt);
    }
    end = end || (done && empty());
}

Placement FxNode::draw(const FxView&, const Placement& frame) { return frame * local; }

void FxNode::restart() {
    age = 0;
    play = end = done = false;
    on_loop();
}

// With `begin` 1 and `life` 2, at age 2 the offset is down to half: (1 + 2 - 2) / 2.
Placement FxNode::closing(bool on) const { return on ? local.at(local.origin * ((begin + life - age) / life)) : local; }

FxTint::FxTint(Color from, const std::optional<Color>& to, float life) : start(from) {
    Color end = to.value_or(from);
    // Opacity doesn't change here; `at` takes it from the caller.
    change = {(end.r - from.r) / life, (end.g - from.g) / life, (end.b - from.b) / life, 0};
}

}  // namespace velkor
