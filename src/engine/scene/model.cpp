/*
 * Turns the parts of a model file into trees of nodes, as often as asked. The first instance makes
 * what all of them share, namely materials, textures and lists of bones; after that only nodes are
 * made. Textures get their bytes through a PictureSource, which the function given to load_texture
 * keeps alive. Models are loaded through one loader for each path, and bytes that can't be read as
 * a model give none.
 */
#include "engine/scene/model.h"

#include "engine/scene/animation_player.h"
#include "engine/scene/bone_follower.h"
#include "engine/scene/glb_reader.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/skeleton.h"

#include <mutex>

namespace engine {
namespace {

// Where the bytes of a picture come from, asked by worker threads: from memory as long as somebody waits for them for
// the first time, later from the file.
class PictureSource {
public:
    PictureSource(std::shared_ptr<const std::string> bytes, std::string path, int number)
        : _bytes(std::move(bytes)), _path(std::move(path)), _number(number) {}

    // To be called once for each read that is to come, and before it can start.
    void expect_reader() {
        std::lock_guard lock(_mutex);
        ++_waiting;
    }

    std::optional<std::string> read() {
        std::shared_ptr<const std::string> bytes = in_memory();
        if (bytes) {
            return *bytes;
        }
        std::optional<std::string> file = resources().read_bytes(_path);
        return file ? read_glb_picture(*file, _number) : std::nullopt;
    }

private:
    std::shared_ptr<const std::string> in_memory() {
        std::lock_guard lock(_mutex);
        // Taken before the reset below, so that the last expected reader still gets the bytes. The
        // lock covers only this and the count; copying and reading the file happen outside of it.
        std::shared_ptr<const std::string> bytes = _bytes;
        // With two readers expected, the first leaves 1 and the second 0, which drops the bytes; a
        // third would go to the file. Without a path there is no file to go back to, so the bytes
        // stay.
        if (--_waiting <= 0 && !_path.empty()) {
            _bytes.reset();
        }
        return bytes;
    }

    std::mutex _mutex;
    std::shared_ptr<const std::string> _bytes;
    int _waiting = 0;
    std::string _path;
    int _number;
};

constexpr std::pair<std::string_view, TexturePtr MaterialData::*> TEXTURES[] = {
    {"base_texture", &MaterialData::base_texture},
    {"emission_texture", &MaterialData::emission_texture},
    {"normal_texture", &MaterialData::normal_texture},
    {"occlusion_texture", &MaterialData::occlusion_texture},
};

void set_texture(Material& material, std::string_view name, TexturePtr texture) {
    for (const auto& [known, member] : TEXTURES) {
        if (known == name) {
            material.*member = std::move(texture);
            return;
        }
    }
    // A name that is not in the table becomes a parameter under that name.
    material.parameters.set(name, std::move(texture));
}

}  // namespace

// Made for the first instance, and shared by all.
struct Model::Shared {
    // Filled only while prepare is running.
    std::vector<std::shared_ptr<PictureSource>> pictures;
    std::vector<MaterialPtr> materials;
    std::vector<BoneListPtr> bones;  // one for each node
};

Model::Model(ModelParts parts, std::string path) : _parts(std::move(parts)), _path(std::move(path)) {}

void Model::prepare() const {
    if (_shared) {
        return;
    }
    _shared = std::make_shared<Shared>();
    for (size_t i = 0; i < _parts.pictures.size(); ++i) {
        // Taken out of the parts, because a second owner would keep the bytes in memory after the
        // source has let go of them.
        std::shared_ptr<const std::string> bytes = std::exchange(_parts.pictures[i].bytes, nullptr);
        _shared->pictures.push_back(std::make_shared<PictureSource>(std::move(bytes), _path, int(i)));
    }
    // Materials need the pictures, and the meshes below need the materials, so this order matters.
    for (const ModelMaterial& material : _parts.materials) {
        _shared->materials.push_back(make_material(material));
    }
    for (const ModelMesh& mesh : _parts.meshes) {
        for (size_t i = 0; i < mesh.materials.size(); ++i) {
            if (int material = mesh.materials[i]; material >= 0) {
                // Set on the mesh itself, which all instances share, so their nodes need no
                // materials of their own.
                mesh.mesh->set_material(i, _shared->materials[size_t(material)]);
            }
        }
    }
    for (const ModelNode& node : _parts.nodes) {
        // Nodes without bones get an empty entry, so that the numbers here are those of the nodes.
        _shared->bones.push_back(node.bones.empty() ? nullptr : std::make_shared<BoneList>(node.bones));
    }
    _shared->pictures.clear();  // from now on they belong to the textures
}

MaterialPtr Model::make_material(const ModelMaterial& from) const {
    auto material = std::make_shared<Material>(from.look);
    for (const std::string& feature : from.features) {
        material->features.set(feature);
    }
    for (const auto& [name, value] : from.values) {
        material->parameters.set(name, value);
    }
    for (const auto& [name, texture] : from.textures) {
        set_texture(*material, name, load_picture(texture));
    }
    if (from.next_pass >= 0) {
        // Materials are made in order, so the next pass has to have a smaller number than the
        // material that uses it.
        material->next_pass = _shared->materials[size_t(from.next_pass)];
    }
    material->tags = from.tags;
    return material;
}

TexturePtr Model::load_picture(const ModelTexture& texture) const {
    const std::shared_ptr<PictureSource>& source = _shared->pictures[size_t(texture.picture)];
    // Counted before loading starts, as a worker may read at once.
    source->expect_reader();
    static int models_without_path = 0;
    // Picture 2 of a file "a.glb" is called "a.glb#2". Without a path a running number takes its
    // place, a new one for each call, so that the names stay apart.
    std::string file = _path.empty() ? "model " + std::to_string(++models_without_path) : _path;
    return load_texture(
        file + "#" + std::to_string(texture.picture), [source] { return source->read(); }, texture.options);
}

// ---- instances

Own<Node3D> Model::instantiate() const {
    prepare();
    std::vector<Node*> made;
    for (const ModelNode& from : _parts.nodes) {
        Node* node = make_node(from, made.size()).release();
        node->name = from.name;
        node->set_visible(from.visible);
        for (const auto& [key, value] : from.tags) {
            node->set_tag(key, value);
        }
        if (!made.empty()) {
            // Parents have to come before their children. A node with no parent, or one that isn't
            // made yet, goes under the first node: node 3 with parent 5 ends up below node 0.
            bool sound = from.parent >= 0 && size_t(from.parent) < made.size();
            // From here on the tree owns the node, and `made` only points to it.
            made[sound ? size_t(from.parent) : 0]->add(Own<Node>(node));
        }
        made.push_back(node);
    }
    // A second round, because a skeleton may come after the mesh that uses it.
    for (size_t i = 0; i < made.size(); ++i) {
        int skeleton = _parts.nodes[i].skeleton;
        auto* mesh = skeleton < 0 ? nullptr : dynamic_cast<MeshNode*>(made[i]);
        if (mesh) {
            mesh->set_skeleton(dynamic_cast<Skeleton*>(made[size_t(skeleton)]));
        }
    }
    return Own<Node3D>(static_cast<Node3D*>(made[0]));
}

Own<Node> Model::make_node(const ModelNode& from, size_t number) const {
    // The first node is returned as a Node3D, so clips don't make a player of it.
    if (from.clips && number > 0) {
        auto player = make<AnimationPlayer>();
        player->set_library(from.clips);
        player->autoplay = from.autoplay;
        return player;
    }
    if (!from.follows.empty()) {
        return make<BoneFollower>(from.follows);
    }
    Own<Node3D> node;
    // Bones go before a mesh: a node that has both becomes a skeleton.
    if (_shared->bones[number]) {
        node = make<Skeleton>(_shared->bones[number]);
    } else if (from.mesh >= 0) {
        auto mesh = make<MeshNode>(_parts.meshes[size_t(from.mesh)].mesh);
        mesh->set_copies(from.copies);
        mesh->set_range(from.range);
        node = std::move(mesh);
    } else {
        node = make<Node3D>();
    }
    node->set_placement(from.placement);
    return node;
}

// Passes over empty libraries, and gives null if no node has a clip.
ClipPtr Model::first_clip() const {
    for (const ModelNode& node : _parts.nodes) {
        if (node.clips && !node.clips->empty()) {
            return node.clips->entries().front().clip;
        }
    }
    return nullptr;
}

// ---- loading

namespace {

// One for each path, because decoding a model takes the path along.
Loader<Model>& loader_for(std::string_view path) {
    static std::unordered_map<std::string, std::unique_ptr<Loader<Model>>> loaders;
    std::unique_ptr<Loader<Model>>& loader = loaders[std::string(path)];
    if (!loader) {
        // Keeps a string of its own, since the view that was passed in may be gone when decoding
        // runs.
        loader = std::make_unique<Loader<Model>>([path = std::string(path)](const std::string& bytes) {
            std::optional<ModelParts> parts = read_glb(bytes);
            return parts ? std::optional<Model>(std::in_place, std::move(*parts), path) : std::nullopt;
        });
    }
    return *loader;
}

}  // namespace

Loading<Model> load_model(std::string_view path) { return loader_for(path).load(path); }

}  // namespace engine
