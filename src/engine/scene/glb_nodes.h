// Turns the tree of a model file into nodes for the parts.
#pragma once

#include "engine/scene/glb_accessors.h"
#include "engine/scene/glb_tree.h"
#include "engine/scene/model_parts.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace engine {

class GlbNodes {
public:
    // The meshes are in the parts already. `own`: the file was written by us, and its first node is the root; others
    // get one of their own.
    GlbNodes(const Value& json, bool own, GlbAccessors& numbers, ModelParts& parts);
    GlbNodes(const GlbNodes&) = delete;

    // How a track names a node or bone of the file; none when it can't.
    std::optional<std::string> path_of(int64_t node) const;
    // The extras of the node from which a part was made; null for those that were added.
    const Value& extras_of(size_t part) const;

private:
    int add_part(ModelNode part, int source = -1);
    std::string name_below(int parent, const std::string& wanted);
    void add_node(int number);
    void add_skeleton(int skeleton, int part);
    int part_above(const GlbNode& node);
    int part_of_bone(int number);
    std::vector<Placement> read_copies(const Value& node);

    void read_skins(const Value& json);
    void put_on_skins();
    int mesh_with_skin(int mesh, int skin);

    const bool _own;
    GlbAccessors& _numbers;
    ModelParts& _parts;
    GlbTree _tree;
    std::vector<int> _part_of_node;  // for bones that carry something, what follows them
    std::vector<int> _part_of_skeleton;
    std::vector<int> _source_of_part;
    std::set<std::pair<int, std::string>> _names;  // below which part

    struct FileSkin {
        SkinPtr skin;
        int skeleton = -1;  // where its first joint is found
    };
    std::vector<FileSkin> _skins;
    std::map<std::pair<int, int>, int> _dressed;  // mesh and skin, and the mesh that wears it
};

}  // namespace engine
