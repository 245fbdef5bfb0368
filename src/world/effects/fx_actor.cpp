#include "world/effects/fx_actor.h"

#include "engine/base/text.h"
#include "engine/scene/skeleton.h"

#include <cmath>

namespace velkor {
namespace {

constexpr float CHEST = 0.6f;

// Of an actor's model, found once for each.
struct KnownBones {
    Ref<Node3D> model;
    Ref<Skeleton> skeleton;
};

Skeleton* skeleton_of(Actor& actor) {
    Node3D* model = actor.model.get();
    if (!model) {
        return nullptr;
    }
    auto& known = actor.attached<KnownBones>();
    if (known.model != model) {
        known = {model, model->first<Skeleton>()};
    }
    return known.skeleton.get();
}

bool is_one_of(std::string_view tag, std::span<const std::string_view> tags) {
    return std::ranges::find(tags, tag) != tags.end();
}

std::string_view bone_for(std::string_view tag) {
    constexpr std::string_view RIGHT[] = {"IMAGE01", "IMAGE21", "IMAGE02", "IMAGE22", "ENERGY01"};
    constexpr std::string_view LEFT[] = {"IMAGE11", "IMAGE12", "ENERGY02"};
    if (is_one_of(tag, RIGHT)) {
        return "Bip01_R_Hand";
    }
    if (is_one_of(tag, LEFT)) {
        return "Bip01_L_Hand";
    }
    return tag.starts_with("STRIKE") ? "Bip01_Spine2" : "";
}

}  // namespace

std::optional<Vec3> FxActor::raised(float part_of_height) const {
    const Actor* actor = _actor.get();
    if (!actor || !actor->in_sight()) {
        return std::nullopt;
    }
    return g2w(actor->position() + Vec3{0, actor->height * part_of_height, 0});
}

float FxActor::yaw() const {
    const Actor* actor = _actor.get();
    Vec3 ahead = actor ? actor->placement().z : Vec3{0, 0, 1};
    return -std::atan2(ahead.x, ahead.z);
}

std::optional<Vec3> FxActor::bone_pos(std::string_view bone) const {
    Skeleton* skeleton = pos() ? skeleton_of(*_actor) : nullptr;
    int number = skeleton ? skeleton->find_bone(bone) : -1;
    return number < 0 ? std::nullopt : std::optional(g2w(skeleton->global_pose(number).origin));
}

std::optional<Vec3> FxActor::za(std::string_view tag) const {
    std::string_view bone = bone_for(upper_case(tag));
    std::optional<Vec3> place = bone.empty() ? std::nullopt : bone_pos(bone);
    return place ? place : raised(CHEST);
}

std::optional<Vec3> FxActor::near_side(Vec3 of) const {
    constexpr float HIGHEST = 15, AHEAD = 3, NEAREST = 0.01f;
    std::optional<Vec3> feet = pos();
    if (!feet) {
        return std::nullopt;
    }
    Vec3 side = *feet + Vec3{0, std::min(HIGHEST, CHEST * _actor->height), 0};
    Vec3 way{of.x - side.x, 0, of.z - side.z};
    float far = length(way);
    return far > NEAREST ? side + way * (std::min(AHEAD, far) / far) : side;
}

float heading(Vec3 from, Vec3 to) { return std::atan2(from.z - to.z, to.x - from.x); }

}  // namespace velkor
