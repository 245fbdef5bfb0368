#include "models/peace_mod.h"

#include "engine/files/tables.h"
#include "engine/scene/mesh_node.h"
#include "items/worn.h"

namespace velkor {
namespace {

constexpr std::string_view HOLSTERS[] = {
    "slot_rhand",   "whal_slot",     "stick_rslot",   "r_gun_slot", "l_gun_slot", "gun_slot", "r_spear_slot",
    "l_spear_slot", "side_slot",     "kunai_slot",    "",           "whip_slot",  "box_slot", "hammer_slot",
    "shield_slot",  "umbrella_slot", "tc_stick_slot",
};
constexpr int WHALE = 1;

// These only take weapons that move by themselves.
bool is_for_attachments(int64_t holster) { return holster == 11 || holster == 12 || holster == 15; }

int holster_bone(const Skeleton& skeleton, int64_t holster) {
    if (holster < 0 || holster >= int64_t(std::size(HOLSTERS)) || HOLSTERS[holster].empty()) {
        return -1;
    }
    int bone = skeleton.find_bone(HOLSTERS[holster]);
    return bone < 0 && holster == WHALE ? skeleton.find_bone("slot_lhand") : bone;
}

bool is_weapon_slot(int64_t slot) {
    Slot place = slot_of(slot);
    return place == Slot::RIGHT_HAND || place == Slot::LEFT_HAND || place == Slot::SECOND_RIGHT_HAND ||
           place == Slot::SECOND_LEFT_HAND;
}

// The axes and the place stand in rows of four.
Placement read_offset(const List& numbers) {
    auto row = [&](size_t i) {
        return Vec3{float(as_real(numbers[i])), float(as_real(numbers[i + 1])), float(as_real(numbers[i + 2]))};
    };
    return {row(0), row(4), row(8), row(12)};
}

}  // namespace

PeaceMod::Hung PeaceMod::find_holster(const Node& mesh, const Skeleton& skeleton) {
    std::string_view part = text(mesh.tags(), "part");
    if (!truth(mesh.tags(), "att")) {
        const Value& entry = at(tables().record("data/peacewpn.json"), part);
        int64_t holster = as_integer(at(entry, size_t(0)), -1);
        int weapon = skeleton.find_bone(as_text(at(entry, 1)));
        return {weapon, is_for_attachments(holster) ? -1 : holster_bone(skeleton, holster), {}};
    }
    const Value& entry = at(tables().record("data/ablpeace.json"), part);
    const List& offset = as_list(at(entry, 3));
    if (offset.size() < 15) {
        return {};
    }
    int weapon = skeleton.find_bone(std::string(text(mesh.tags(), "att_pre")) + "vk_att");
    return {weapon, holster_bone(skeleton, as_integer(at(entry, size_t(0)), -1)), read_offset(offset)};
}

PeaceMod* PeaceMod::attach(Node& root) {
    auto* skeleton = root.first<Skeleton>();
    if (!skeleton) {
        return nullptr;
    }
    std::vector<Hung> items;
    for (const Node* mesh : skeleton->children()) {
        if (!is_weapon_slot(integer(mesh->tags(), "slot", -1))) {
            continue;
        }
        Hung found = find_holster(*mesh, *skeleton);
        bool known = std::ranges::any_of(items, [&](const Hung& item) { return item.weapon == found.weapon; });
        if (!known && found.weapon >= 0 && found.holster >= 0 && found.weapon != found.holster) {
            items.push_back(found);
        }
    }
    if (items.empty()) {
        return nullptr;
    }
    auto& modifier = skeleton->add<PeaceMod>();
    modifier.name = "PeaceMod";
    modifier._items = std::move(items);
    return &modifier;
}

void PeaceMod::modify(Skeleton& skeleton) {
    if (!peace) {
        // Once; from the next frame on the clips pose them again.
        if (std::exchange(_hung, false)) {
            for (const Hung& item : _items) {
                skeleton.reset_pose(item.weapon);
            }
        }
        return;
    }
    _hung = true;
    for (const Hung& item : _items) {
        Placement above = skeleton.pose(skeleton.bone(item.weapon).parent);
        skeleton.set_local_pose(item.weapon, above.inverse() * skeleton.pose(item.holster) * item.offset);
    }
}

}  // namespace velkor
