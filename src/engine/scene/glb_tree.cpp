/*
 * Reads the nodes of a glTF file into a tree and sorts out which of them are bones. connect()
 * settles the parents and walks the scene, which gives _order with parents before children; the
 * search for bones relies on that. Our own files list their bones in extras, while for others
 * find_bones works them out from the skins and name_bones makes up for poor names. The nodes point
 * into the JSON, which has to outlive the tree.
 */
#include "engine/scene/glb_tree.h"

#include "engine/base/log.h"

#include <cmath>
#include <unordered_set>

namespace engine {
namespace {

// The program walks its trees by calls within calls.
constexpr int MOST_DEPTH = 128;
// So many things to list are no model any more.
constexpr size_t LONGEST_NAME = 200;
// Joints are counted over all skins together, since each one costs a climb of up to MOST_DEPTH
// steps.
constexpr size_t MOST_NODES = 1 << 17, MOST_JOINTS = 1 << 18;

// Numbers that are absent keep their default, so a scale of [2] becomes 2, 1, 1. Huge ones and NaN
// fail the comparison and become 0; what passes fits into a float.
template <size_t N>
std::array<float, N> numbers(const Value& from, std::array<float, N> result) {
    for (size_t i = 0; i < N; ++i) {
        double number = as_real(at(from, i), double(result[i]));
        result[i] = std::abs(number) < 1e30 ? float(number) : 0;
    }
    return result;
}

// A matrix wins over translation, rotation and scale. It lies column by column, and the last
// number of each column is left out.
Placement placement_of(const Value& node) {
    if (at(node, "matrix").is_array()) {
        auto m = numbers<16>(at(node, "matrix"), {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
        return {{m[0], m[1], m[2]}, {m[4], m[5], m[6]}, {m[8], m[9], m[10]}, {m[12], m[13], m[14]}};
    }
    auto [x, y, z] = numbers<3>(at(node, "translation"), {});
    auto [a, b, c, d] = numbers<4>(at(node, "rotation"), {0, 0, 0, 1});
    auto [w, h, l] = numbers<3>(at(node, "scale"), {1, 1, 1});
    return Placement::composed({x, y, z}, normalized(Quat{a, b, c, d}), {w, h, l});
}

}  // namespace

GlbTree::GlbTree(const Value& json, bool own) {
    connect(json);
    if (own) {
        take_own_bones();
    } else {
        find_bones(json);
        name_bones();
    }
}

// ---- the tree

void GlbTree::connect(const Value& json) {
    const List& all = list(json, "nodes");
    _nodes.resize(std::min(all.size(), MOST_NODES));
    for (size_t i = 0; i < _nodes.size(); ++i) {
        GlbNode& parent = _nodes[i];
        parent.json = &all[i];
        // They become parts of paths, again and again.
        parent.name = text(all[i], "name").substr(0, LONGEST_NAME);
        parent.placement = placement_of(all[i]);
        for (const Value& child : list(all[i], "children")) {
            size_t number = size_t(as_integer(child, -1));
            // Nobody has two parents, nor itself.
            if (number < _nodes.size() && number != i && _nodes[number].parent < 0) {
                // The first node to name a child gets it. Nodes linked in a circle all have a
                // parent within it, so no walk from a root ever gets there and visit() comes to an
                // end.
                _nodes[number].parent = int(i);
                parent.children.push_back(int(number));
            }
        }
    }
    // Only what hangs in this scene is visited; other nodes keep depth 0 and stay out of _order.
    const Value& scene = at(at(json, "scenes"), size_t(integer(json, "scene")));
    for (const Value& root : list(scene, "nodes")) {
        size_t number = size_t(as_integer(root, -1));
        // A depth other than 0 means it was visited already, so a root listed twice counts once.
        if (number < _nodes.size() && _nodes[number].parent < 0 && _nodes[number].depth == 0) {
            visit(int(number), 1);
        }
    }
}

// Notes a node before its children. At MOST_DEPTH the node itself stays, and what hangs below it
// is left out.
void GlbTree::visit(int number, int depth) {
    node(number).depth = depth;
    _order.push_back(number);
    if (depth == MOST_DEPTH) {
        log_warn("a model's nodes hang too deep in each other");
        return;
    }
    for (int child : node(number).children) {
        visit(child, depth + 1);
    }
}

// ---- bones

void GlbTree::add_bone(int skeleton, int number) {
    std::vector<int>& bones = _skeletons[size_t(skeleton)].bones;
    node(number).skeleton = skeleton;
    // The number of a bone is its place in the list of its skeleton.
    node(number).bone = int(bones.size());
    bones.push_back(number);
}

void GlbTree::take_own_bones() {
    for (int holder : _order) {
        const List& bones = list(at(*node(holder).json, "extras"), "bones");
        if (bones.empty()) {
            continue;
        }
        node(holder).holds = int(_skeletons.size());
        _skeletons.emplace_back();
        for (const Value& bone : bones) {
            int64_t number = as_integer(bone, -1);
            // A node is a bone only once, so the first list that names it keeps it.
            if (contains(number) && number != holder && node(int(number)).bone < 0) {
                add_bone(int(_skeletons.size()) - 1, int(number));
            }
        }
    }
}

// The lowest node that has all joints of a skin below it; -1 when there is none.
int GlbTree::holder_of(const std::vector<int>& joints) const {
    // There has to be at least one joint. The climb starts at the parents, so the result lies
    // above each joint and is never a joint itself.
    auto depth = [this](int number) { return number < 0 ? 0 : _nodes[size_t(number)].depth; };
    auto parent = [this](int number) { return _nodes[size_t(number)].parent; };
    int holder = parent(joints[0]);
    for (int joint : joints) {
        int above = parent(joint);
        while (above != holder) {
            // The deeper of the two goes up a step until they meet, at the latest at -1 with its
            // depth 0. Take A and C below H, and B below A: for the joints B and C the holder
            // starts as A and then moves up to H, the parent of C.
            int& lower = depth(above) > depth(holder) ? above : holder;
            lower = parent(lower);
        }
    }
    return holder;
}

// Joints, what lies between them, and the tips and sockets below them.
void GlbTree::find_bones(const Value& json) {
    std::vector<bool> is_bone(_nodes.size());
    size_t count = 0;
    for (const Value& skin : list(json, "skins")) {
        std::vector<int> joints;
        for (const Value& joint : list(skin, "joints")) {
            if (contains(as_integer(joint, -1)) && ++count <= MOST_JOINTS) {
                joints.push_back(int(as_integer(joint)));
            }
        }
        int holder = joints.empty() ? -1 : holder_of(joints);
        for (int joint : joints) {
            // Comes to an end because the holder lies above every joint of the skin.
            for (int number = joint; number != holder; number = node(number).parent) {
                is_bone[size_t(number)] = true;
            }
        }
    }
    std::vector<bool> has_mesh = with_meshes();
    for (int number : _order) {
        int parent = node(number).parent;
        int skeleton = parent < 0 ? -1 : node(parent).skeleton;
        // Parents are decided before their children, so the parent's skeleton tells whether this
        // node hangs on a bone. An empty tip below a hand becomes a bone too; a sword with a mesh
        // stays an ordinary node.
        if (!is_bone[size_t(number)] && (skeleton < 0 || has_mesh[size_t(number)])) {
            continue;
        }
        if (skeleton < 0) {
            // Topmost bones below the same node share the one skeleton it holds; those without a
            // parent share _top_skeleton.
            int& held = parent < 0 ? _top_skeleton : node(parent).holds;
            if (held < 0) {
                held = int(_skeletons.size());
                _skeletons.emplace_back();
            }
            skeleton = held;
        }
        add_bone(skeleton, number);
    }
}

// Skins and tracks find bones by their names, but other programs don't need any.
void GlbTree::name_bones() {
    for (const GlbSkeleton& skeleton : _skeletons) {
        std::unordered_set<std::string> known;
        for (int number : skeleton.bones) {
            std::string& name = node(number).name;
            if (name.empty() || !known.insert(name).second) {
                // A second arm that is node 12 becomes arm_12, and a nameless node 5 becomes
                // bone5. The change is made in the node, so skins and paths that are read later
                // find the same name.
                name += (name.empty() ? "bone" : "_") + std::to_string(number);
                known.insert(name);
            }
        }
    }
}

// Nodes that have a mesh, or something below them has.
std::vector<bool> GlbTree::with_meshes() const {
    std::vector<bool> result(_nodes.size());
    // Goes backwards, so that a node has heard from all its children before it tells its own
    // parent.
    for (auto number = _order.rbegin(); number != _order.rend(); ++number) {
        const GlbNode& node = _nodes[size_t(*number)];
        result[size_t(*number)] = result[size_t(*number)] || integer(*node.json, "mesh", -1) >= 0;
        if (node.parent >= 0 && result[size_t(*number)]) {
            result[size_t(node.parent)] = true;
        }
    }
    return result;
}

}  // namespace engine
