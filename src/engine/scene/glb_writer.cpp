/*
 * Turns the parts of a model into the bytes of a GLB file: a JSON tree, and one binary block that
 * its views and accessors point into. Pictures, materials and meshes come first, then the nodes,
 * the bones of the skeletons and what refers to bones by number; animations come last, as their
 * targets are looked up by name among all nodes. The number of an entry is its place in its list,
 * so lists only grow until they are moved into the JSON. That empties them, so a writer is good
 * for one file.
 */
#include "engine/scene/glb_writer.h"

#include "engine/render/astc.h"
#include "engine/scene/glb_format.h"
#include "engine/scene/glb_materials.h"

#include <map>
#include <unordered_map>

namespace engine {
namespace {

// The binary half, and the lists that say what lies where in it.
class GlbBinary {
public:
    int add_view(std::string_view bytes, size_t stride = 0) {
        // Pads with zero bytes so that the view starts at a multiple of four. After 10 bytes, (4 -
        // 10 % 4) % 4 = 2 are added and the view starts at 12; after 12 bytes the outer % 4 turns
        // 4 into 0. The padding belongs to no view.
        _bytes.append((4 - _bytes.size() % 4) % 4, '\0');
        Record view{{"buffer", 0}, {"byteOffset", _bytes.size()}, {"byteLength", bytes.size()}};
        // Zero means that the elements lie one behind the other, as indices and keys do; the JSON
        // then leaves the stride out.
        if (stride > 0) {
            view["byteStride"] = stride;
        }
        _bytes += bytes;
        _views.push_back(std::move(view));
        return int(_views.size()) - 1;
    }

    // `offset` counts bytes from the start of the view, `count` counts elements. `numbers` is how
    // many numbers make up one element: 1 to 4, or 16 for a matrix.
    int add_accessor(int view, size_t offset, size_t count, GlbType type, int numbers, bool normalized = false) {
        constexpr const char* NAMES[] = {"", "SCALAR", "VEC2", "VEC3", "VEC4"};
        Record accessor{{"bufferView", view},
                        {"byteOffset", offset},
                        {"count", count},
                        {"componentType", int(type)},
                        {"type", numbers == 16 ? "MAT4" : NAMES[numbers]}};
        if (normalized) {
            accessor["normalized"] = true;
        }
        _accessors.push_back(std::move(accessor));
        return int(_accessors.size()) - 1;
    }

    // Numbers one after the other.
    template <class T>
    int add_numbers(const std::vector<T>& values, GlbType type, int each) {
        // The memory is copied as it is, so T must be laid out as the file wants it. The count is
        // that of elements: ten matrices of 16 floats are 640 bytes with a count of 10.
        std::string_view bytes(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(T));
        return add_accessor(add_view(bytes), 0, values.size(), type, each);
    }

    // glTF demands these limits for positions. The record is changed in place, so the accessor has
    // to exist already.
    void set_range(int accessor, const Box& box) {
        Record& record = _accessors[size_t(accessor)].as_object();
        record["min"] = List{box.low.x, box.low.y, box.low.z};
        record["max"] = List{box.high.x, box.high.y, box.high.z};
    }

    std::string finish(Record json) {
        json["buffers"] = List{Record{{"byteLength", _bytes.size()}}};
        json["bufferViews"] = std::move(_views);
        json["accessors"] = std::move(_accessors);
        return join_glb(std::move(json), _bytes);
    }

private:
    std::string _bytes;
    List _views, _accessors;
};

// Goes by the first bytes alone: what is neither ASTC nor starts like a PNG or a RIFF file is
// taken for a JPEG.
std::string_view type_of_picture(std::string_view bytes) {
    if (is_astc(bytes)) {
        return "image/astc";
    }
    return bytes.starts_with("\x89PNG") ? "image/png" : bytes.starts_with("RIFF") ? "image/webp" : "image/jpeg";
}

// Column by column, as glTF wants it, each axis filled up with a 0 and the origin with a 1. An
// unturned placement at (1, 2, 3) ends in 1, 2, 3, 1.
std::array<float, 16> matrix(const Placement& p) {
    return {p.x.x, p.x.y, p.x.z, 0, p.y.x,      p.y.y,      p.y.z,      0,
            p.z.x, p.z.y, p.z.z, 0, p.origin.x, p.origin.y, p.origin.z, 1};
}

// Nodes of the file have the numbers of the parts; bones follow behind them.
class GlbWriter {
public:
    // The parts are referred to, not copied, and have to outlive the writer.
    explicit GlbWriter(const ModelParts& parts) : _parts(parts) {}

    std::string write() {
        for (const ModelPicture& picture : _parts.pictures) {
            add_picture(picture);
        }
        for (const ModelMaterial& material : _parts.materials) {
            _materials.push_back(own_material_json(material));
        }
        for (const ModelMesh& mesh : _parts.meshes) {
            add_mesh(mesh);
        }
        // All parts go in before any bone. With 5 parts and skeletons of 3 and 2 bones, the parts
        // are nodes 0 to 4, the bones 5 to 7 and 8 to 9.
        for (const ModelNode& part : _parts.nodes) {
            add_node(part);
        }
        for (size_t i = 0; i < _parts.nodes.size(); ++i) {
            add_bones(i);
        }
        for (size_t i = 0; i < _parts.nodes.size(); ++i) {
            finish_node(i);
        }
        return finish();
    }

private:
    void add_picture(const ModelPicture& picture) {
        // A picture without bytes still gets an entry with an empty view, so that those behind it
        // keep their numbers.
        std::string_view bytes = picture.bytes ? std::string_view(*picture.bytes) : std::string_view();
        _images.push_back(Record{
            {"name", picture.name}, {"mimeType", type_of_picture(bytes)}, {"bufferView", _binary.add_view(bytes)}});
    }

    // ---- meshes

    void add_mesh(const ModelMesh& mesh) {
        List primitives;
        for (size_t i = 0; i < mesh.mesh->surfaces().size(); ++i) {
            Record primitive = surface_json(mesh.mesh->surface(i));
            // The list of materials may be shorter than that of the surfaces, and a negative
            // number means none; in both cases the entry is left out.
            if (i < mesh.materials.size() && mesh.materials[i] >= 0) {
                primitive["material"] = mesh.materials[i];
            }
            primitives.push_back(std::move(primitive));
        }
        _meshes.push_back(Record{{"name", mesh.mesh->name}, {"primitives", std::move(primitives)}});
    }

    // The vertices are written interleaved, as they lie in memory. All attributes share one view
    // whose stride is a whole vertex, and differ in where they start within it.
    Record surface_json(const Surface& surface) {
        std::string_view bytes(reinterpret_cast<const char*>(surface.vertices.data()), surface.vertices.size());
        int view = _binary.add_view(bytes, surface.format.size());
        Record attributes;
        for (const GlbAttribute& a : GLB_ATTRIBUTES) {
            auto part = VertexFormat::Part(a.part);
            // Part 0 is the very start of a vertex and is written for every surface. Other parts
            // are skipped if the format lacks them; otherwise `a.offset` is added to where the
            // part begins, so 4 within a part at 12 gives 16.
            if (part != 0 && !surface.format.has(part)) {
                continue;
            }
            size_t offset = part == 0 ? 0 : surface.format.offset(part) + a.offset;
            // Integers stand for fractions here, except the numbers of joints, which must be read
            // as they are.
            bool normalized = a.type != GLB_F32 && a.name != "JOINTS_0";
            attributes[a.name] =
                _binary.add_accessor(view, offset, surface.vertex_count(), a.type, a.count, normalized);
        }
        // Has to happen before the attributes are moved into the JSON, since the number of the
        // accessor is taken from them.
        _binary.set_range(int(attributes["POSITION"].as_int64()), surface.box);
        Record json{{"attributes", std::move(attributes)}};
        if (!surface.indices.empty()) {
            json["indices"] = add_indices(surface, surface.indices);
        }
        // Without a mode glTF takes the surface for separate triangles, so only strips need one.
        if (surface.primitive == Primitive::STRIP) {
            json["mode"] = GLB_STRIP;
        }
        // glTF has neither names nor a second list of indices for a primitive, so both go into the
        // extras.
        Record extras;
        if (!surface.name.empty()) {
            extras["name"] = surface.name;
        }
        if (!surface.coarse.empty()) {
            extras["coarse"] = add_indices(surface, surface.coarse);
        }
        if (!extras.empty()) {
            json["extras"] = std::move(extras);
        }
        return json;
    }

    int add_indices(const Surface& surface, const std::vector<uint32_t>& indices) {
        // With 65535 vertices the highest index is 65534 and 16 bits are enough. One vertex more
        // would need 65535, which glTF keeps free because it can mean the restart of a primitive.
        if (surface.vertex_count() > UINT16_MAX) {
            return _binary.add_numbers(indices, GLB_U32, 1);
        }
        return _binary.add_numbers(std::vector<uint16_t>(indices.begin(), indices.end()), GLB_U16, 1);
    }

    // ---- nodes

    void add_node(const ModelNode& part) {
        Record json = node_json(part.name, part.placement, part.parent);
        // Only what differs from the usual is written, and no extras at all if nothing does.
        Record extras;
        if (!part.tags.empty()) {
            extras["tags"] = part.tags;
        }
        if (!part.visible) {
            extras["hidden"] = true;
        }
        if (part.range > 0) {
            extras["range"] = part.range;
        }
        if (!part.follows.empty()) {
            extras["follows"] = part.follows;
        }
        if (part.clips) {
            add_player(part, extras);
        }
        if (!extras.empty()) {
            json["extras"] = std::move(extras);
        }
        _nodes.push_back(std::move(json));
        _node_numbers.try_emplace(part.name, int(_nodes.size()) - 1);
    }

    // Call it right before the node is pushed: `_nodes.size()` is taken for the number of the new
    // node when the parent gets it as a child.
    Record node_json(std::string_view name, const Placement& placement, int parent) {
        if (parent >= 0) {
            _children[parent].push_back(_nodes.size());
        }
        Record json{{"name", name}};
        // A node without a matrix stands unmoved in glTF, so the identity needs no numbers.
        if (placement != Placement{}) {
            auto numbers = matrix(placement);
            json["matrix"] = List(numbers.begin(), numbers.end());
        }
        return json;
    }

    // Makes the extras if add_node had nothing to put there. Use the reference at once, as adding
    // nodes may move the records.
    Record& extras_of(size_t node) {
        Value& extras = _nodes[node].as_object()["extras"];
        return extras.is_object() ? extras.as_object() : extras.emplace_object();
    }

    void add_bones(size_t skeleton) {
        const std::vector<Bone>& bones = _parts.nodes[skeleton].bones;
        int first = int(_nodes.size());
        List numbers;
        for (const Bone& bone : bones) {
            numbers.push_back(_nodes.size());
            // Kept for each skeleton apart, so that two of them can have bones of the same name.
            _bone_numbers[int(skeleton)].try_emplace(bone.name, int(_nodes.size()));
            // The parts have been entered before, so a track whose target is the name of both a
            // part and a bone leads to the part.
            _node_numbers.try_emplace(bone.name, int(_nodes.size()));
            // `bone.parent` counts within the skeleton: if its first bone is node 7, parent 2 is
            // node 9. Bones without a parent hang on the node of the skeleton itself.
            _nodes.push_back(node_json(bone.name, bone.rest, bone.parent < 0 ? int(skeleton) : first + bone.parent));
        }
        // This list is what tells bones from other children. Nodes without bones must not get an
        // empty one.
        if (!bones.empty()) {
            extras_of(skeleton)["bones"] = std::move(numbers);
        }
    }

    // What refers to bones, which are all there now.
    void finish_node(size_t number) {
        const ModelNode& part = _parts.nodes[number];
        if (part.mesh >= 0) {
            Record& json = _nodes[number].as_object();
            json["mesh"] = part.mesh;
            if (!part.copies.empty()) {
                json["extensions"] = Record{{"EXT_mesh_gpu_instancing", copies_json(part.copies)}};
            }
            if (const SkinPtr& skin = _parts.meshes[size_t(part.mesh)].mesh->skin) {
                // May add nodes for joints that the skeleton lacks, which can move the records. So
                // the node is looked up again below instead of going on with `json`.
                int skin_number = skin_for(skin, part.skeleton);
                _nodes[number].as_object()["skin"] = skin_number;
            }
        }
    }

    // Written as it lies in memory, which counts on a Placement being its three axes and then its
    // origin, without gaps: offsets 0, 12, 24 and 36. The axes have names of our own, with the
    // underscore that glTF asks for, since the extension itself only knows translation, rotation
    // and scale.
    Value copies_json(const std::vector<Placement>& copies) {
        std::string_view bytes(reinterpret_cast<const char*>(copies.data()), copies.size() * sizeof(Placement));
        int view = _binary.add_view(bytes, sizeof(Placement));
        Record attributes;
        size_t offset = 0;
        for (const char* name : {"_X", "_Y", "_Z", "TRANSLATION"}) {
            attributes[name] = _binary.add_accessor(view, offset, copies.size(), GLB_F32, 3);
            offset += sizeof(Vec3);
        }
        return Record{{"attributes", std::move(attributes)}};
    }

    // ---- skins

    int skin_for(const SkinPtr& skin, int skeleton) {
        // The same skin on another skeleton needs other joints, so both make up the key. The
        // number is entered ahead of the skin, which holds because nothing before the push below
        // adds another.
        auto [known, is_new] = _skin_numbers.try_emplace({skin.get(), skeleton}, int(_skins.size()));
        if (!is_new) {
            return known->second;
        }
        List joints;
        std::vector<std::array<float, 16>> inverses;
        // The order of the binds must stay, because the vertices name their joints by the place in
        // this list.
        for (const Skin::Bind& bind : skin->binds) {
            joints.push_back(joint(bind.bone, skeleton));
            inverses.push_back(matrix(bind.inverse));
        }
        _skins.push_back(
            Record{{"joints", std::move(joints)}, {"inverseBindMatrices", _binary.add_numbers(inverses, GLB_F32, 16)}});
        return known->second;
    }

    // A skin may name bones that only another file's skeleton has: nodes without a place in the tree stand for them.
    int joint(const std::string& bone, int skeleton) {
        // A bone that is made here is remembered, so that further skins on the same skeleton use
        // the same node. With skeleton -1 no bones were entered, and the joints all come about
        // this way.
        auto [known, is_new] = _bone_numbers[skeleton].try_emplace(bone, int(_nodes.size()));
        if (is_new) {
            _nodes.push_back(node_json(bone, {}, -1));
        }
        return known->second;
    }

    // ---- animations

    void add_player(const ModelNode& part, Record& extras) {
        List clips;
        for (const ClipLibrary::Entry& entry : part.clips->entries()) {
            // The name in the library is kept beside the number, as it need not be the clip's own
            // and several names may lead to one clip.
            clips.push_back(List{entry.name, clip_number(*entry.clip)});
        }
        extras["clips"] = std::move(clips);
        if (!part.autoplay.empty()) {
            extras["autoplay"] = part.autoplay;
        }
    }

    int clip_number(const Clip& clip) {
        // Clips are told apart by address, not by content. The place in `_clips` is the number in
        // the file, because finish writes them in this order.
        auto known = std::find(_clips.begin(), _clips.end(), &clip);
        if (known == _clips.end()) {
            known = _clips.insert(known, &clip);
        }
        return int(known - _clips.begin());
    }

    Value clip_json(const Clip& clip) {
        List channels, samplers;
        for (const Track& track : clip.tracks) {
            auto add = [&](const auto& keys, const char* what, int each) {
                if (!keys) {
                    return;
                }
                // The sampler is pushed right after its channel, so the present size of the list
                // is the number it will get.
                channels.push_back(Record{{"sampler", samplers.size()}, {"target", target_json(track, what)}});
                samplers.push_back(
                    Record{{"input", add_once(*keys.times, 1)}, {"output", add_once(*keys.values, each)}});
            };
            add(track.positions, "translation", 3);
            add(track.turns, "rotation", 4);
            add(track.sizes, "scale", 3);
        }
        return Record{{"name", clip.name},
                      {"channels", std::move(channels)},
                      {"samplers", std::move(samplers)},
                      {"extras", Record{{"length", clip.length}, {"loops", clip.loops}}}};
    }

    Value target_json(const Track& track, const char* what) {
        Record json{{"path", what}, {"extras", Record{{"path", track.path}}}};
        // The whole path is always kept in the extras, so a track whose target is not among the
        // nodes is still written, only without a node.
        auto node = _node_numbers.find(std::string(track.target()));
        if (node != _node_numbers.end()) {
            json["node"] = node->second;
        }
        return json;
    }

    // Times and values that tracks share stay shared.
    template <class T>
    int add_once(const std::vector<T>& numbers, int each) {
        // The address of the vector is the key: two tracks that point to the same times get one
        // accessor, while equal numbers in two vectors are written twice.
        auto [known, is_new] = _accessors.try_emplace(&numbers, 0);
        if (is_new) {
            known->second = _binary.add_numbers(numbers, GLB_F32, each);
        }
        return known->second;
    }

    // ---- the whole

    std::string finish() {
        // Children are complete only now that the bones are in. Nodes without any get no list,
        // since glTF allows no empty ones.
        for (auto& [parent, children] : _children) {
            _nodes[size_t(parent)].as_object()["children"] = std::move(children);
        }
        // Adds views and accessors for the keys, so it has to come before the binary half is
        // finished.
        List animations;
        for (const Clip* clip : _clips) {
            animations.push_back(clip_json(*clip));
        }
        // Instancing is listed as used but not as required, so that readers without it can still
        // open the file. The scene has node 0 as its only root, so the first part must be the top
        // of the tree.
        Record json{{"asset", Record{{"version", "2.0"}, {"extras", Record{{"parts", GLB_VERSION}}}}},
                    {"extensionsUsed", List{"KHR_mesh_quantization", "EXT_mesh_gpu_instancing"}},
                    {"extensionsRequired", List{"KHR_mesh_quantization"}},
                    {"scene", 0},
                    {"scenes", List{Record{{"nodes", List{0}}}}}};
        std::pair<const char*, List&> lists[] = {{"nodes", _nodes},   {"meshes", _meshes},
                                                 {"skins", _skins},   {"materials", _materials},
                                                 {"images", _images}, {"animations", animations}};
        for (auto& [name, list] : lists) {
            if (!list.empty()) {
                json[name] = std::move(list);
            }
        }
        return _binary.finish(std::move(json));
    }

    const ModelParts& _parts;
    GlbBinary _binary;
    List _nodes, _meshes, _skins, _materials, _images;
    std::map<int, List> _children;
    std::unordered_map<std::string, int> _node_numbers;                 // the first of each name, bones too
    std::map<int, std::unordered_map<std::string, int>> _bone_numbers;  // of each skeleton
    std::map<std::pair<const Skin*, int>, int> _skin_numbers;
    std::vector<const Clip*> _clips;
    std::unordered_map<const void*, int> _accessors;
};

}  // namespace

std::string write_glb(const ModelParts& parts) { return GlbWriter(parts).write(); }

}  // namespace engine
