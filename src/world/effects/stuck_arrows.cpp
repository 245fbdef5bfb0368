#include "world/effects/stuck_arrows.h"

#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "models/effects/fx_files.h"

namespace velkor {
namespace {

constexpr size_t MOST = 6;

struct StuckArrows {
    std::vector<Ref<Node3D>> all;  // the oldest first
};

std::string_view mesh_for(std::string_view skin) {
    constexpr std::pair<std::string_view, std::string_view> ARROW_MESH[] = {
        {"asn0001.effskin_a", "d_asn0001_a"},
        {"asn0002.effskin_a", "d_asn0002_a"},
        {"asn0003.effskin_a", "d_asn0003_a"},
        {"asn0004.effskin_a", "d_asn0004_a"},
    };
    std::string wanted = lower_case(skin);
    const auto* found = std::ranges::find(ARROW_MESH, wanted, [](const auto& entry) { return entry.first; });
    return found == std::end(ARROW_MESH) ? "d_asn000x" : found->second;
}

// The side along which the mesh is longest, as it stands by itself.
Vec3 long_axis(const Node3D& arrow) {
    Box box;
    for (const MeshNode* mesh : arrow.all<MeshNode>()) {
        box.add(mesh->box());
    }
    Vec3 size = box.size();
    if (size.x >= size.y && size.x >= size.z) {
        return {1, 0, 0};
    }
    return size.y >= size.z ? Vec3{0, 1, 0} : Vec3{0, 0, 1};
}

}  // namespace

void prepare_arrow(std::string_view skin) { fx_files().mesh_scene(mesh_for(skin)); }

void stick_arrow(std::string_view skin, const Actor& from, Actor& to) {
    constexpr float FROM_HEIGHT = 0.7f, CHEST = 0.6f, STICKS_OUT = 1.5f;
    constexpr double STAYS = 8;
    ModelPtr model = to.dead ? nullptr : fx_files().mesh_scene(mesh_for(skin));
    if (!model) {
        return;
    }
    auto& known = to.attached<StuckArrows>().all;
    std::erase_if(known, [](const Ref<Node3D>& arrow) { return !arrow; });
    if (known.size() >= MOST) {
        known.front()->free();
        known.erase(known.begin());
    }
    Vec3 hit = to.position() + Vec3{0, to.height * CHEST, 0};
    Vec3 way = hit - from.position() - Vec3{0, from.height * FROM_HEIGHT, 0};
    way = length(way) > 0 ? normalized(way) : Vec3{0, 0, 1};

    Own<Node3D> made = model->instantiate();
    Quat turn = Quat::between(long_axis(*made), way);
    Node3D& arrow = to.add(std::move(made));
    arrow.set_global(Placement::turned(turn).at(hit - way * STICKS_OUT));
    known.emplace_back(&arrow);
    after(arrow.life, STAYS, [&arrow] { arrow.free(); });
}

void remove_arrows(const Actor& from) {
    if (auto* known = from.find_attached<StuckArrows>()) {
        for (const Ref<Node3D>& arrow : std::exchange(known->all, {})) {
            arrow ? arrow->free() : void();
        }
    }
}

}  // namespace velkor
