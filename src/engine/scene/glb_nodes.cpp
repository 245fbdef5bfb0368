/*
 * Goes through the nodes of a glTF file, parents first, and makes a part of each ordinary one,
 * while bones go into the list of the part that holds their skeleton. The constructor does this
 * work: it follows the order given by _tree, then reads the skins and puts them on the meshes once
 * the parts stand. Two tables lead from file nodes and skeletons to parts and a third leads back,
 * so path_of and extras_of can answer later. The JSON and the parts are only referred to and have
 * to outlive the object.
 */
#include "engine/scene/glb_nodes.h"

#include "engine/scene/skeleton.h"

namespace engine {
namespace {

// Paths are taken apart at these two.
std::string plain(std::string name) {
    std::replace(name.begin(), name.end(), '/', '_');
    std::replace(name.begin(), name.end(), ':', '_');
    return name;
}

// -1 when there is no such thing.
int index_at(const Value& json, std::string_view key, size_t count) {
    int64_t index = integer(json, key, -1);
    return index >= 0 && size_t(index) < count ? int(index) : -1;
}

}  // namespace

// _tree stands before the two tables among the members, since their sizes are taken from it.
GlbNodes::GlbNodes(const Value& json, bool own, GlbAccessors& numbers, ModelParts& parts)
    : _own(own),
      _numbers(numbers),
      _parts(parts),
      _tree(json, own),
      _part_of_node(_tree.nodes().size(), -1),
      _part_of_skeleton(_tree.skeletons().size(), -1) {
    // Files of others may have several top nodes, so part 0 is made up to hold them. Bones without
    // a parent get their skeleton right below it.
    if (!own) {
        add_part({.name = plain(std::string(text(at(at(json, "scenes"), 0), "name")))});
        add_skeleton(_tree.top_skeleton(), 0);
    }
    // Parents come first in this order, so the part above is known by the time a child asks for
    // it.
    for (int number : _tree.order()) {
        const GlbNode& node = _tree.nodes()[size_t(number)];
        if (node.bone < 0) {
            add_node(number);
        } else if (int mesh = index_at(*node.json, "mesh", _parts.meshes.size()); mesh >= 0) {
            // A bone is no part itself, so its mesh goes to a part that follows it.
            _parts.nodes[size_t(part_of_bone(number))].mesh = mesh;
        }
    }
    read_skins(json);
    put_on_skins();
}

const Value& GlbNodes::extras_of(size_t part) const {
    static const Value NONE;
    int source = _source_of_part[part];
    return source < 0 ? NONE : at(*_tree.nodes()[size_t(source)].json, "extras");
}

// Climbs from the part to the root and joins the names the other way round, leaving out the root,
// part 0. A part b below a gives "a/b", and a bone hand in a skeleton held by b gives "a/b:hand".
std::optional<std::string> GlbNodes::path_of(int64_t number) const {
    if (!_tree.contains(number)) {
        return std::nullopt;
    }
    const GlbNode& node = _tree.nodes()[size_t(number)];
    int part = node.bone < 0 ? _part_of_node[size_t(number)] : _part_of_skeleton[size_t(node.skeleton)];
    std::vector<std::string_view> names;
    for (; part > 0; part = _parts.nodes[size_t(part)].parent) {
        names.push_back(_parts.nodes[size_t(part)].name);
    }
    std::string path;
    for (size_t i = names.size(); i-- > 0;) {
        path.append(names[i]).append(i > 0 ? "/" : "");
    }
    return node.bone < 0 ? path : path + ":" + node.name;
}

// ---- nodes

// Tracks find nodes by their names, but other programs don't need any.
std::string GlbNodes::name_below(int parent, const std::string& wanted) {
    // With 7 parts so far, a second leg below the same parent becomes leg_7, and a nameless node
    // becomes node7.
    std::string name = plain(wanted);
    if (name.empty() || _names.contains({parent, name})) {
        name += (name.empty() ? "node" : "_") + std::to_string(_parts.nodes.size());
    }
    return name;
}

// New parts have to come in through here while the tree is read: _source_of_part needs one entry
// for each, and name_below must know which names are taken. The name is noted before the part is
// moved away.
int GlbNodes::add_part(ModelNode part, int source) {
    _names.emplace(part.parent, part.name);
    _source_of_part.push_back(source);
    return _parts.add(std::move(part));
}

void GlbNodes::add_node(int number) {
    const GlbNode& node = _tree.nodes()[size_t(number)];
    const Value& extras = at(*node.json, "extras");
    ModelNode part;
    // This may itself add a part that follows a bone, and the name depends on the parent, so it
    // comes first.
    part.parent = part_above(node);
    part.name = _own ? node.name : name_below(part.parent, node.name);
    part.placement = node.placement;
    part.visible = !truth(extras, "hidden");
    part.range = float(real(extras, "range"));
    part.follows = text(extras, "follows");
    part.tags = record(extras, "tags");
    part.mesh = index_at(*node.json, "mesh", _parts.meshes.size());
    part.copies = read_copies(*node.json);
    int added = add_part(std::move(part), number);
    _part_of_node[size_t(number)] = added;
    add_skeleton(node.holds, added);
}

int GlbNodes::part_above(const GlbNode& node) {
    if (node.parent < 0) {
        // In our files the first node finds no parts yet and becomes the root with -1; further top
        // nodes go below it.
        return _parts.nodes.empty() ? -1 : 0;
    }
    bool on_bone = _tree.nodes()[size_t(node.parent)].bone >= 0;
    return on_bone ? part_of_bone(node.parent) : _part_of_node[size_t(node.parent)];
}

// Makes the follower when it is first asked for and gives the same one afterwards, so a bone's
// mesh and its ordinary children share one part.
int GlbNodes::part_of_bone(int number) {
    // The reference stays good across add_part, which doesn't touch this table.
    int& part = _part_of_node[size_t(number)];
    if (part < 0) {
        const GlbNode& bone = _tree.nodes()[size_t(number)];
        int skeleton = _part_of_skeleton[size_t(bone.skeleton)];
        part = add_part({.name = name_below(skeleton, bone.name), .parent = skeleton, .follows = bone.name});
    }
    return part;
}

// Ours are what holds them; in other files they hang below it.
void GlbNodes::add_skeleton(int skeleton, int holder) {
    if (skeleton < 0) {
        return;
    }
    int part = _own ? holder : add_part({.name = std::string(Skeleton::DEFAULT_NAME), .parent = holder});
    _part_of_skeleton[size_t(skeleton)] = part;
    for (int number : _tree.skeletons()[size_t(skeleton)].bones) {
        const GlbNode& node = _tree.nodes()[size_t(number)];
        const GlbNode* above = node.parent < 0 ? nullptr : &_tree.nodes()[size_t(node.parent)];
        // A parent counts only when it is in the same skeleton and earlier in the list, so whoever
        // goes through the bones from the front meets parents before children. With hip as 0 and
        // knee as 1, knee gets parent 0; listed the other way round, knee gets -1.
        int parent = above && above->skeleton == skeleton && above->bone < node.bone ? above->bone : -1;
        _parts.nodes[size_t(part)].bones.push_back({node.name, parent, node.placement});
    }
}

// Takes three full axes for each copy when the file has them, or else builds the copies from
// origin, turn and size. When all lists are empty, count is 0 and so is the number of copies.
std::vector<Placement> GlbNodes::read_copies(const Value& node) {
    const Value& attributes = at(at(at(node, "extensions"), "EXT_mesh_gpu_instancing"), "attributes");
    auto accessor = [&](std::string_view name) { return integer(attributes, name, -1); };
    std::vector<Vec3> origins = _numbers.read<Vec3>(accessor("TRANSLATION"));
    std::vector<Vec3> x = _numbers.read<Vec3>(accessor("_X")), y = _numbers.read<Vec3>(accessor("_Y"));
    std::vector<Vec3> z = _numbers.read<Vec3>(accessor("_Z")), sizes = _numbers.read<Vec3>(accessor("SCALE"));
    std::vector<Quat> turns = _numbers.read<Quat>(accessor("ROTATION"));
    // The longest list decides and shorter ones are filled up: with 3 origins and 1 size, copies 1
    // and 2 get the size 1, 1, 1.
    size_t count = std::max({origins.size(), sizes.size(), turns.size()});
    origins.resize(count);
    if (x.size() == count && y.size() == count && z.size() == count) {
        std::vector<Placement> copies(count);
        for (size_t i = 0; i < count; ++i) {
            copies[i] = {x[i], y[i], z[i], origins[i]};
        }
        return copies;
    }
    sizes.resize(count, {1, 1, 1});
    turns.resize(count);
    std::vector<Placement> copies(count);
    for (size_t i = 0; i < count; ++i) {
        copies[i] = Placement::composed(origins[i], normalized(turns[i]), sizes[i]);
    }
    return copies;
}

// ---- skins

void GlbNodes::read_skins(const Value& json) {
    for (const Value& file_skin : list(json, "skins")) {
        auto skin = std::make_shared<Skin>();
        // Each skin gets its entry even when its joints fail, so that the skin numbers in the
        // nodes still fit.
        FileSkin& added = _skins.emplace_back(FileSkin{skin});
        using Matrix = std::array<float, 16>;
        std::vector<Matrix> inverses = _numbers.read<Matrix>(integer(file_skin, "inverseBindMatrices", -1));
        for (const Value& joint : list(file_skin, "joints")) {
            size_t number = size_t(as_integer(joint, -1));
            // -1 has become the largest size_t and is refused here too. The loop stops instead of
            // skipping, because vertices name binds by their place and a gap would shift those
            // that follow.
            if (number >= _tree.nodes().size()) {
                break;
            }
            const GlbNode& node = _tree.nodes()[number];
            if (!_numbers.take(sizeof(Skin::Bind) + node.name.size())) {
                break;
            }
            Skin::Bind& bind = skin->binds.emplace_back(Skin::Bind{node.name, {}});
            if (size_t i = skin->binds.size() - 1; i < inverses.size()) {
                const Matrix& m = inverses[i];
                // The matrix lies column by column; the fourth number of each column is left out.
                bind.inverse = {{m[0], m[1], m[2]}, {m[4], m[5], m[6]}, {m[8], m[9], m[10]}, {m[12], m[13], m[14]}};
            }
            // A joint outside the skeletons has -1 and loses against the others; of several
            // skeletons the highest number stays.
            added.skeleton = std::max(added.skeleton, node.skeleton);
        }
    }
}

void GlbNodes::put_on_skins() {
    for (size_t i = 0; i < _parts.nodes.size(); ++i) {
        int source = _source_of_part[i];
        // The reference holds through the loop, as mesh_with_skin adds meshes but no nodes.
        ModelNode& part = _parts.nodes[i];
        if (part.mesh < 0 || source < 0) {
            continue;
        }
        const Value& json = *_tree.nodes()[size_t(source)].json;
        int skin = index_at(json, "skin", _skins.size());
        if (skin < 0) {
            continue;
        }
        part.mesh = mesh_with_skin(part.mesh, skin);
        if (int skeleton = _skins[size_t(skin)].skeleton; skeleton >= 0) {
            part.skeleton = _part_of_skeleton[size_t(skeleton)];
        }
    }
}

// Here a skin belongs to a mesh, there to a node: a mesh with several skins becomes several.
int GlbNodes::mesh_with_skin(int mesh, int skin) {
    // The first skin goes onto the mesh itself, a further one onto a copy: mesh 2 with skin 0
    // stays 2, with skin 1 it may become 5, and asking for that pair again gives 5.
    auto [known, is_new] = _dressed.try_emplace({mesh, skin}, mesh);
    ModelMesh& original = _parts.meshes[size_t(mesh)];
    if (!is_new) {
        return known->second;
    }
    if (original.mesh->skin) {
        size_t size = sizeof(Mesh);
        for (const Surface& surface : original.mesh->surfaces()) {
            size += surface.vertices.size() + surface.indices.size() * sizeof(uint32_t);
        }
        // Copies are counted, since a small file can ask for many of a large mesh. When no more is
        // allowed, the node gets the mesh with the skin it already wears.
        if (!_numbers.take(size)) {
            return mesh;
        }
        known->second = _parts.add(ModelMesh{std::make_shared<Mesh>(*original.mesh), original.materials});
    }
    // Looked up anew by number: adding a mesh may have moved the list, and then original points
    // nowhere.
    _parts.meshes[size_t(known->second)].mesh->skin = _skins[size_t(skin)].skin;
    return known->second;
}

}  // namespace engine
