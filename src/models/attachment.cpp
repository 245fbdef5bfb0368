#include "models/attachment.h"

#include "engine/base/text.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/mesh_node.h"

namespace velkor {
namespace {

constexpr std::string_view ROOT_BONE = "vk_att";

bool is_own_bone(std::string_view name) { return name == ROOT_BONE || name.starts_with("vkA_"); }

// These weapons were modelled back to front. Those with a clip are turned by it.
bool looks_backwards(std::string_view part) {
    std::string name = lower_case(part);
    std::string_view rest = name;
    if (rest.starts_with("w_")) {
        rest.remove_prefix(2);
    }
    return rest == "mc_as_weapon_02" || rest == "mc_as_weapon_02_1" || rest == "mc_as_weapon_02_light" ||
           rest == "mc_as_weapon_02_1_light";
}

void turn_round(Skeleton& skeleton, int bone) {
    Placement rest = skeleton.bone(bone).rest;
    skeleton.set_rest(bone, (Placement::turned(Vec3{0, PI, 0}) * rest).at(rest.origin));
    skeleton.reset_pose(bone);
}

SkinPtr with_prefix(const Skin& skin, const std::string& prefix) {
    auto copy = std::make_shared<Skin>(skin);
    for (Skin::Bind& bind : copy->binds) {
        if (is_own_bone(bind.bone)) {
            bind.bone = prefix + bind.bone;
        }
    }
    return copy;
}

// The one for standing, or else the first.
ClipPtr resting_clip(const AnimationPlayer& player) {
    std::vector<std::string> names = player.clips();
    auto rests = [](const std::string& name) { return contains_letters(name, {"stay", "idle"}); };
    auto found = std::ranges::find_if(names, rests);
    return names.empty() ? nullptr : player.clip(found == names.end() ? names.front() : *found);
}

}  // namespace

Attachment::Attachment(Node3D& character, Node3D& part) : _character(character), _part(part) {
    auto* bones = part.first<Skeleton>();
    if (!bones || bones->find_bone(ROOT_BONE) < 0) {
        return;
    }
    int64_t number = as_integer(character.tag("att_n")) + 1;
    character.set_tag("att_n", number);
    _prefix = "a" + std::to_string(number) + "_";
    for (int i = 0; i < bones->bone_count(); ++i) {
        if (is_own_bone(bones->bone(i).name)) {
            bones->rename_bone(i, _prefix + bones->bone(i).name);
        }
    }
    for (MeshNode* mesh : part.all<MeshNode>()) {
        if (mesh->skin()) {
            mesh->set_skin(with_prefix(*mesh->skin(), _prefix));
        }
    }
}

ClipPtr Attachment::clip_for(const Skeleton& skeleton) const {
    auto* player = _part.first<AnimationPlayer>();
    ClipPtr original = player ? resting_clip(*player) : nullptr;
    if (!original) {
        return std::make_shared<Clip>();
    }
    auto clip = std::make_shared<Clip>(*original);
    clip->loops = true;
    std::erase_if(clip->tracks, [&](Track& track) {
        std::string bone(track.target());
        bone = is_own_bone(bone) ? _prefix + bone : bone;
        track.path = skeleton.name + ":" + bone;
        return skeleton.find_bone(bone) < 0;
    });
    return clip;
}

void Attachment::start(Skeleton& skeleton, std::string_view part_name) const {
    ClipPtr clip = clip_for(skeleton);
    if (looks_backwards(part_name)) {
        std::string name = _prefix + "vkA_Bone001";
        int bone = skeleton.find_bone(name);
        if (bone >= 0 && std::ranges::none_of(clip->tracks, [&](const Track& t) { return t.target() == name; })) {
            turn_round(skeleton, bone);
        }
    }
    if (clip->tracks.empty()) {
        return;
    }
    auto library = std::make_shared<ClipLibrary>();
    library->add("att", clip);
    auto& player = _character.add<AnimationPlayer>();
    player.name = "AttAP";
    player.set_root(skeleton.parent());
    player.set_library(library);
    player.autoplay = "att";
    player.play("att");
}

}  // namespace velkor
