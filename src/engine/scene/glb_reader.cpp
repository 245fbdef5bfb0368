/*
 * Turns the bytes of a binary glTF file into ModelParts. read_glb opens the file and refuses
 * required extensions it doesn't know, then GlbReader fills _parts in steps whose order matters,
 * since later ones check their numbers against what earlier ones have added. Pictures, materials
 * and meshes are announced to _numbers.take() first; when it says no, that list ends there and the
 * reading goes on with the next step. read_glb_picture opens the file for a single picture and
 * leaves out the rest.
 */
#include "engine/scene/glb_reader.h"

#include "engine/base/log.h"
#include "engine/scene/animation_player.h"
#include "engine/scene/glb_accessors.h"
#include "engine/scene/glb_animations.h"
#include "engine/scene/glb_materials.h"
#include "engine/scene/glb_nodes.h"
#include "engine/scene/glb_surfaces.h"

#include <algorithm>

namespace engine {
namespace {

// What a file may need beyond the standard.
constexpr std::string_view KNOWN_EXTENSIONS[] = {"KHR_mesh_quantization", "EXT_mesh_gpu_instancing",
                                                 "KHR_materials_unlit", "EXT_texture_webp"};

// Gives the empty result itself, so that a caller can log and return in one statement.
std::optional<ModelParts> refuse(std::string_view why) {
    log_warn("not a model: " + std::string(why));
    return std::nullopt;
}

class GlbReader {
public:
    // Keeps a reference to the JSON of the file, which has to live until read() is done. Only a
    // file marked with exactly GLB_VERSION counts as ours; with another number it is read like
    // those of other programs.
    explicit GlbReader(const GlbFile& file)
        : _json(file.json), _own(integer(at(at(_json, "asset"), "extras"), "parts") == GLB_VERSION), _numbers(file) {}

    // Can be called only once, as it moves the parts out.
    ModelParts read() {
        read_pictures();
        read_materials();
        read_meshes();
        // Nodes check their mesh numbers against the meshes, and read_clips needs the finished
        // nodes, so neither can move up.
        GlbNodes nodes(_json, _own, _numbers, _parts);
        std::vector<ClipPtr> clips = read_clips(_json, nodes, _numbers);
        if (_own) {
            add_clips(nodes, clips);
        } else {
            add_player(clips);
        }
        return std::move(_parts);
    }

private:
    void read_pictures() {
        for (const Value& image : list(_json, "images")) {
            std::string_view bytes = _numbers.view(integer(image, "bufferView", -1));
            // Images are never skipped, only cut off at the end, so a picture keeps its number
            // from the file.
            if (!_numbers.take(bytes.size() + sizeof(ModelPicture))) {
                return;
            }
            _parts.add(ModelPicture{std::string(text(image, "name")), std::make_shared<std::string>(bytes)});
        }
    }

    void read_materials() {
        for (const Value& json : list(_json, "materials")) {
            if (!_numbers.take(sizeof(ModelMaterial))) {
                return;
            }
            ModelMaterial material = _own ? read_own_material(json) : read_standard_material(_json, json);
            // A texture whose picture isn't there is dropped, while the material stays.
            std::erase_if(material.textures, [this](const auto& named) {
                int picture = named.second.picture;
                return picture < 0 || size_t(picture) >= _parts.pictures.size();
            });
            // What comes before it can't lead back to it.
            if (material.next_pass >= int(_parts.materials.size())) {
                // The number of this material is the current size: number 3 may lead to 0, 1 or 2,
                // while 3 itself or 4 becomes -1. So no chain of passes runs in a circle.
                material.next_pass = -1;
            }
            _parts.add(std::move(material));
        }
    }

    void read_meshes() {
        for (const Value& json : list(_json, "meshes")) {
            if (!_numbers.take(sizeof(Mesh))) {
                return;
            }
            ModelMesh mesh{std::make_shared<Mesh>(), {}};
            mesh.mesh->name = text(json, "name");
            for (const Value& primitive : list(json, "primitives")) {
                // The material goes in only together with its surface, so the two lists stay side
                // by side when a primitive is dropped.
                if (std::optional<Surface> surface = read_surface(primitive, _own, _numbers)) {
                    int64_t material = integer(primitive, "material", -1);
                    mesh.materials.push_back(material < int64_t(_parts.materials.size()) ? int(material) : -1);
                    mesh.mesh->add(std::move(*surface));
                }
            }
            // Added even when no surface is left, because nodes name meshes by their number in the
            // file.
            _parts.add(std::move(mesh));
        }
    }

    // In our files the extras of a node list its clips as pairs of name and number, and the part
    // made from it becomes the player. Pairs whose number fits no clip are passed over.
    void add_clips(const GlbNodes& nodes, const std::vector<ClipPtr>& clips) {
        for (size_t i = 0; i < _parts.nodes.size(); ++i) {
            const Value& extras = nodes.extras_of(i);
            if (!at(extras, "clips").is_array()) {
                continue;
            }
            ModelNode& player = _parts.nodes[i];
            player.clips = std::make_shared<ClipLibrary>();
            player.autoplay = text(extras, "autoplay");
            for (const Value& entry : list(extras, "clips")) {
                size_t clip = size_t(as_integer(at(entry, 1), -1));
                if (clip < clips.size() && player.clips->entries().size() < GLB_MOST_CLIPS) {
                    player.clips->add(as_text(at(entry, 0)), clips[clip]);
                }
            }
        }
    }

    // Puts all clips into one player below the root. Part 0 exists by then, because GlbNodes makes
    // a root for files that aren't ours.
    void add_player(const std::vector<ClipPtr>& clips) {
        if (clips.empty()) {
            return;
        }
        auto library = std::make_shared<ClipLibrary>();
        for (size_t i = 0; i < clips.size(); ++i) {
            std::string& name = clips[i]->name;
            // Other programs need no names, nor different ones.
            if (name.empty() || library->find(name)) {
                // Two clips named walk become walk and walk_1, and a nameless third becomes clip2.
                // The name changes in the clip itself, too.
                name += (name.empty() ? "clip" : "_") + std::to_string(i);
            }
            library->add(name, clips[i]);
        }
        _parts.add(ModelNode{.name = std::string(AnimationPlayer::DEFAULT_NAME), .parent = 0, .clips = library});
    }

    const Value& _json;
    const bool _own;
    GlbAccessors _numbers;
    ModelParts _parts;
};

}  // namespace

std::optional<ModelParts> read_glb(std::string_view bytes) {
    std::optional<GlbFile> file = open_glb(bytes);
    if (!file) {
        return refuse("it is no binary glTF 2.0");
    }
    for (const Value& needed : list(file->json, "extensionsRequired")) {
        if (std::ranges::find(KNOWN_EXTENSIONS, as_text(needed)) == std::end(KNOWN_EXTENSIONS)) {
            return refuse("it needs " + std::string(as_text(needed)));
        }
    }
    ModelParts parts = GlbReader(*file).read();
    // Other programs' files have at least the root that GlbNodes adds, so only ours can turn out
    // empty here.
    return parts.nodes.empty() ? refuse("there is nothing in it") : std::move(parts);
}

std::optional<std::string> read_glb_picture(std::string_view bytes, int picture) {
    std::optional<GlbFile> file = open_glb(bytes);
    if (!file) {
        return std::nullopt;
    }
    // read_pictures keeps the order of the images, so the number of a picture in ModelParts fits
    // here.
    const Value& image = at(at(file->json, "images"), size_t(picture));
    return std::string(GlbAccessors(*file).view(integer(image, "bufferView", -1)));
}

}  // namespace engine
