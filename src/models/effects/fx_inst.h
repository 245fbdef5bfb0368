// One effect that is playing: where it stands, how it travels, and whether it goes on. Made by Fx::play; callers only
// keep the handle, to stop it.
#pragma once

#include "engine/base/ref.h"
#include "models/effects/fx_node.h"
#include "models/effects/fx_options.h"

#include <string>

namespace velkor {

class FxInst : public Tracked {
public:
    // `generation`: how many effects led to this one by starting the next.
    FxInst(Fx& player, std::shared_ptr<const EffectFile> file, FxOptions options, int its_generation);

    // False when it is over.
    bool update(const FxView& view);
    // Ends it for all who hold a handle. Its memory goes when nobody is at work in it any more.
    void dispose() {
        disposed = true;
        forget();
    }

    // An effect that a part of this one starts. Null when it isn't played.
    Ref<FxInst> follow_up(const std::string& effect, FxOptions options);

    bool never_die() const { return def->flags & EffectFile::NEVERDIE; }
    // After so long the parts of a never-dying effect start again.
    float period() const { return never_die() ? g_begin + g_life : loop_len; }
    std::optional<Vec3> target() const { return target_pos ? target_pos : o.target(); }

    Fx& mgr;
    const std::shared_ptr<const EffectFile> def;
    const FxOptions o;
    const int generation;
    std::string name;

    float g_age = 0;
    float g_begin = 0, g_life = 0;  // while it travels
    float loop_len = 0;
    Placement mat_world, render;
    Vec3 start, now;
    Vec3 delta;  // towards the target; a speed, or all the way of an eased travel
    std::optional<Vec3> target_pos;
    bool disposed = false;

private:
    void find_times();
    // False when the place that it stands at is gone.
    bool place();
    Vec3 travel(Vec3 to);
    Vec3 current_place();
    Placement root_frame() const;
    bool alive() const;

    std::vector<std::unique_ptr<FxNode>> _nodes;
    std::vector<Placement> _frames;  // that each of them gives to those within
    bool _arrived = false;
};

}  // namespace velkor
