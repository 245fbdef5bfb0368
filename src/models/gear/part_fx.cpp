/*
 * Plays the looping effects that a table lists for the parts of a model, each tied to a bone or
 * node. Visibility drives it: shown_changed compares the new state with `_shown` and calls begin
 * or stop, so effects start once per showing. begin goes through the meshes, play finds an anchor
 * for each entry, and the running effects are kept in `_insts` until stop ends them.
 */
#include "models/gear/part_fx.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/scene/skeleton.h"
#include "engine/tree/tree.h"
#include "models/gear/gear.h"
#include "models/gear/part_bones.h"

#include <algorithm>

namespace velkor {
namespace {

// An anchor of the part itself, whatever its name is.
constexpr std::string_view OWN_ANCHOR = "vka*";

const List& effects_of(const MeshNode& mesh) {
    std::string_view part = as_text(mesh.tag("part"));
    return part.empty() ? as_list(nullptr) : list(tables().record("data/parteff.json"), lower_case(part));
}

// With the prefix "w1_", "w1_vka_tip" and "w1_vk_att" fit, but "vka_tip" doesn't. An empty prefix
// lets "vka_tip" through.
bool is_own_anchor(std::string_view bone, std::string_view prefix) {
    if (!bone.starts_with(prefix)) {
        return false;
    }
    bone.remove_prefix(prefix.size());
    return bone.starts_with("vka_") || bone == "vk_att";
}

// -1 without one. `anchor` and `prefix` are in lower case.
int find_bone(const Skeleton& skeleton, std::string_view anchor, std::string_view prefix) {
    for (int i = 0; i < skeleton.bone_count(); ++i) {
        std::string bone = lower_case(skeleton.bone(i).name);
        if (anchor == OWN_ANCHOR ? is_own_anchor(bone, prefix) : bone == anchor) {
            return i;
        }
    }
    return -1;
}

Vec3 vector_from(const Value& numbers, size_t first) {
    auto number = [&](size_t place) { return float(as_real(at(numbers, first + place))); };
    return {number(0), number(1), number(2)};
}

}  // namespace

bool PartFx::wanted(const Node3D& model) {
    return std::ranges::any_of(model.all<MeshNode>(), [](const MeshNode* mesh) { return !effects_of(*mesh).empty(); });
}

// The model gets its place and its bones' pose right after it was hung in.
void PartFx::entered() {
    defer(life, [this] { shown_changed(); });
}

void PartFx::shown_changed() {
    bool shown = in_tree() && visible_in_tree();
    if (std::exchange(_shown, shown) != shown) {
        shown ? begin() : stop();
    }
}

void PartFx::begin() {
    if (!_fx || !_model) {
        return;
    }
    for (MeshNode* mesh : _model->all<MeshNode>()) {
        for (const Value& entry : effects_of(*mesh)) {
            play(*mesh, entry);
        }
    }
}

void PartFx::play(MeshNode& mesh, const Value& entry) {
    Anchor anchor = find_anchor(mesh, as_text(at(entry, 1)));
    if (!anchor) {
        return;
    }
    // Two offsets add up, one in places 2 to 4 of the entry and one in a list of its own at place
    // 7. Both are in the anchor's frame, so they turn with the bone.
    Vec3 offset = vector_from(entry, 2) + vector_from(at(entry, 7), 0);
    auto scale = float(as_real(at(entry, 5)));
    // The anchor is captured, not a position, so that every call reads the pose of that moment.
    FxOptions options{.pos = [anchor, offset] { return anchor.place(offset); }, .loop = true};
    options.scale = scale > 0 ? scale : 1;
    if (Ref<FxInst> effect = _fx->play(as_text(at(entry, size_t(0))), std::move(options))) {
        _insts.push_back(std::move(effect));
    }
}

void PartFx::stop() {
    // leaving() comes here without shown_changed. Were this still true, nothing would start when
    // the node is hung in again.
    _shown = false;
    for (const Ref<FxInst>& effect : std::exchange(_insts, {})) {
        if (_fx) {
            _fx->stop(effect);
        }
    }
}

Own<Node> PartFx::copy_self() const { return _model ? make<PartFx>(_fx, *_model) : nullptr; }

void PartFx::relink(const Copies& copies) {
    _model = copies.of(_model.get());
    _fx = Gear::fx_for(*this);
}

// ---- where they stand

std::optional<Vec3> PartFx::Anchor::place(Vec3 offset) const {
    if (!node) {
        return std::nullopt;
    }
    // The cast holds because find_anchor sets a bone only together with a skeleton.
    auto* skeleton = bone < 0 ? nullptr : static_cast<Skeleton*>(node.get());
    return g2w((skeleton ? skeleton->global_pose(bone) : node->global()) * offset);
}

PartFx::Anchor PartFx::find_anchor(MeshNode& mesh, std::string_view anchor) const {
    std::string wanted = lower_case(anchor), prefix = lower_case(as_text(mesh.tag("att_pre")));
    for (Skeleton* skeleton : skeletons_for(*_model, mesh)) {
        if (int bone = find_bone(*skeleton, wanted, prefix); bone >= 0) {
            return {skeleton, bone};
        }
        // "vka*" fits the anchors of many parts, so the search ends with the first skeleton. A
        // mesh with bones of its own thus never takes those of another part.
        if (wanted == OWN_ANCHOR) {
            break;
        }
    }
    for (Node* node : _model->find_all(anchor)) {
        if (node->kind() == Kind::PLACED) {
            return {static_cast<Node3D*>(node)};
        }
    }
    // Only "vka*" falls back to the mesh itself; with any other unknown name the anchor is empty
    // and play leaves the effect out.
    return {wanted == OWN_ANCHOR ? &mesh : nullptr};
}

}  // namespace velkor
