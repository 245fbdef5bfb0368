// An actor as effects see it: places in effect space that follow it. There are none once it is gone or can't be seen,
// and what stood there ends.
//
//     FxActor wolf(actor);
//     wfx.play("sk_fire.egp", {.pos = [wolf] { return wolf.raised(0.6f); }});
#pragma once

#include "models/actor.h"
#include "models/effects/fx_space.h"

#include <optional>
#include <string_view>

namespace velkor {

class FxActor {
public:
    FxActor() = default;
    explicit FxActor(Actor* actor) : _actor(actor) {}

    Actor* get() const { return _actor.get(); }

    // Its feet, and a point above them at this part of its height.
    std::optional<Vec3> pos() const { return raised(0); }
    std::optional<Vec3> raised(float part_of_height) const;
    // Where it looks, 0 once it is gone: for body effects, and as `rot_y` of all others.
    float yaw() const;
    float turn() const { return yaw() - PI / 2; }

    // None when there is no such bone.
    std::optional<Vec3> bone_pos(std::string_view bone) const;
    // By the names that files give to places on a body; the chest for all that it lacks.
    std::optional<Vec3> za(std::string_view tag) const;
    std::optional<Vec3> right_hand() const { return za("IMAGE01"); }
    // A little in front of it, on the side of a point.
    std::optional<Vec3> near_side(Vec3 of) const;

private:
    Ref<Actor> _actor;
};

// The turn about the vertical axis that leads from one point to another.
float heading(Vec3 from, Vec3 to);

}  // namespace velkor
