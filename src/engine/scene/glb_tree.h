// The nodes of a model file as a sound tree, and which of them are bones: in the file these are nodes like all others.
#pragma once

#include "engine/base/math.h"
#include "engine/base/value.h"

#include <string>
#include <vector>

namespace engine {

struct GlbNode {
    const Value* json = nullptr;
    std::string name;  // every bone has one of its own
    Placement placement;
    int parent = -1;
    std::vector<int> children;
    int depth = 0;

    // As a bone: which skeleton it belongs to, and its number there.
    int skeleton = -1;
    int bone = -1;
    // The skeleton that it carries, or is.
    int holds = -1;
};

struct GlbSkeleton {
    std::vector<int> bones;  // nodes, parents first
};

class GlbTree {
public:
    // `own`: written by us, so that it says by itself what its bones are.
    GlbTree(const Value& json, bool own);

    const std::vector<GlbNode>& nodes() const { return _nodes; }
    // Those that can be reached, parents first.
    const std::vector<int>& order() const { return _order; }
    const std::vector<GlbSkeleton>& skeletons() const { return _skeletons; }
    // One whose bones have no node above them; -1 when there is none.
    int top_skeleton() const { return _top_skeleton; }
    bool contains(int64_t node) const {
        return node >= 0 && size_t(node) < _nodes.size() && _nodes[size_t(node)].depth > 0;
    }

private:
    GlbNode& node(int number) { return _nodes[size_t(number)]; }
    void connect(const Value& json);
    void name_bones();
    void visit(int number, int depth);
    void take_own_bones();
    void find_bones(const Value& json);
    int holder_of(const std::vector<int>& joints) const;
    std::vector<bool> with_meshes() const;
    void add_bone(int skeleton, int number);

    std::vector<GlbNode> _nodes;
    std::vector<int> _order;
    std::vector<GlbSkeleton> _skeletons;
    int _top_skeleton = -1;
};

}  // namespace engine
