/*
 * Collects nodes, materials, meshes and clips into model parts and writes them as a GLB file.
 * Shapes wait in a list until saving, because the shared picture of paints can be made only when
 * all paints are known. Saving first gathers the paints, then gives their picture to the painted
 * materials, and only then turns shapes into mesh surfaces whose uv lead into it. Nodes, meshes
 * and materials refer to each other by their numbers in the parts, so the order in which they are
 * added matters.
 */
#include "assets/kit/source_model.h"

#include "assets/kit/mesh_arrays.h"
#include "assets/kit/webp.h"
#include "assets/kit/workshop.h"
#include "engine/scene/glb_writer.h"
#include "engine/scene/skeleton.h"

#include <cstdio>
#include <fstream>

namespace assets {

// These two come first so that they get number 0: the node is the default parent of all others,
// and the material is the one that PAINTED means.
SourceModel::SourceModel(std::string name) {
    group(std::move(name), {}, -1);
    painted_material({.name = "painted"});
}

// ---- materials

int SourceModel::painted_material(MaterialData look) {
    // It has no texture yet; finish() adds it once the paints are known.
    _painted.push_back(parts.add(ModelMaterial{.look = std::move(look)}));
    return _painted.back();
}

int SourceModel::material(MaterialData look, const Image& picture, TextureOptions options) {
    ModelMaterial material{.look = std::move(look)};
    if (!picture.empty()) {
        material.textures.emplace_back("base_texture", ModelTexture{add_picture(picture, material.look.name), options});
    }
    return parts.add(std::move(material));
}

void SourceModel::set_light_picture(int material, const Image& picture) {
    ModelMaterial& to = parts.materials[size_t(material)];
    to.look.occlusion_on_uv2 = true;
    auto options = TextureOptions::values(Filter::SMOOTH, Wrap::CLAMP);
    to.textures.emplace_back("occlusion_texture", ModelTexture{add_picture(picture, to.look.name + "_light"), options});
}

int SourceModel::add_picture(const Image& image, std::string name) {
    return parts.add(ModelPicture{std::move(name), std::make_shared<std::string>(encode_png(image))});
}

// ---- things

int SourceModel::mesh(std::string name, const Shape& shape, int material) {
    auto made = std::make_shared<Mesh>();
    made->name = std::move(name);
    int number = parts.add(ModelMesh{made, {}});
    add_surface(number, shape, material);
    return number;
}

// The shape is copied, so later changes to it don't reach the model. Materials are listed per mesh
// in the same order in which finish() adds the surfaces, which keeps the two in step.
void SourceModel::add_surface(int mesh, const Shape& shape, int material) {
    if (shape.faces.empty()) {
        fail("\"" + parts.meshes[size_t(mesh)].mesh->name + "\" has a surface without faces");
    }
    parts.meshes[size_t(mesh)].materials.push_back(material);
    _surfaces.push_back({mesh, material, shape});
}

int SourceModel::place(int mesh, std::string name, const Placement& at, int parent) {
    return parts.add(ModelNode{.name = std::move(name), .parent = parent, .placement = at, .mesh = mesh});
}

int SourceModel::group(std::string name, const Placement& at, int parent) {
    return parts.add(ModelNode{.name = std::move(name), .parent = parent, .placement = at});
}

// ---- figures

void SourceModel::set_rig(const Rig& rig) {
    ModelNode node{.name = std::string(Skeleton::DEFAULT_NAME), .parent = 0};
    Skin skin;
    for (const Joint& joint : rig.joints) {
        // Joints are given in the space of the model, bones relative to their parent: a joint at a
        // height of 10 under one at 7 gets 3. One without a parent is measured from the origin.
        Vec3 from = joint.parent < 0 ? Vec3() : rig.joints[size_t(joint.parent)].at;
        node.bones.push_back({joint.name, joint.parent, Placement::turned(joint.turn).at(joint.at - from)});
        // The inverse of where the joint rests in the model, without regard to its parent.
        skin.binds.push_back({joint.name, Placement::turned(joint.turn).at(joint.at).inverse()});
    }
    _skeleton = parts.add(std::move(node));
    _skin = std::make_shared<const Skin>(std::move(skin));
}

int SourceModel::skin(std::string name, const Shape& shape, int material) {
    if (_skeleton < 0) {
        fail("\"" + name + "\" needs a rig");
    }
    int number = mesh(name, shape, material);
    // This also tells finish() to write the weights of the points.
    parts.meshes[size_t(number)].mesh->skin = _skin;
    int node = place(number, std::move(name), {}, _skeleton);
    parts.nodes[size_t(node)].skeleton = _skeleton;
    return number;
}

// The player comes with the first clip, so a model without clips has no such node. Later clips go
// into the same library.
void SourceModel::add(ClipPtr clip) {
    if (_player < 0) {
        auto library = std::make_shared<ClipLibrary>();
        _player = parts.add(ModelNode{.name = "AnimationPlayer", .parent = 0, .clips = std::move(library)});
    }
    parts.nodes[size_t(_player)].clips->add(clip->name, clip);
}

// ---- the file

void SourceModel::finish() {
    auto is_painted = [&](int material) {
        return std::find(_painted.begin(), _painted.end(), material) != _painted.end();
    };
    bool used = false;
    for (const Surface& surface : _surfaces) {
        for (const Face& face : surface.shape.faces) {
            if (is_painted(surface.material)) {
                _paints.add(face.paint);
                used = true;
            }
        }
    }
    // Without any painted face, no picture is added and the painted materials stay without a
    // texture.
    if (used) {
        ModelTexture texture{add_picture(_paints.image(), "paints"),
                             TextureOptions::surface(Filter::ANISOTROPIC, Wrap::CLAMP)};
        for (int material : _painted) {
            parts.materials[size_t(material)].textures.emplace_back("base_texture", texture);
        }
    }
    for (const Surface& surface : _surfaces) {
        const Shape& shape = surface.shape;
        MeshArraysOptions options;
        if (is_painted(surface.material)) {
            // The paint chooses the gradient, the tone of the point and the light of the corner
            // choose the place within it. It refers to this turn's shape, so it must be used
            // before the next turn.
            options.uv = [&](const Face& face, int i) {
                const Corner& corner = face.corners[size_t(i)];
                return _paints.place(face.paint, shape.points[size_t(corner.point)].tone, corner.light);
            };
        }
        Mesh& mesh = *parts.meshes[size_t(surface.mesh)].mesh;
        options.weights = mesh.skin != nullptr;
        mesh.add(engine::Surface(mesh_arrays(shape, options), {}));
    }
    // Otherwise a second save would add every surface again.
    _surfaces.clear();
}

void SourceModel::save(const std::filesystem::path& file) {
    // Has to come first, for both the count and the writer need the finished surfaces.
    finish();
    size_t triangles = 0;
    // Counts each mesh once, however many nodes place it.
    for (const ModelMesh& mesh : parts.meshes) {
        for (const engine::Surface& surface : mesh.mesh->surfaces()) {
            triangles += surface.indices.size() / 3;
        }
    }
    std::string bytes = write_glb(parts);
    std::filesystem::create_directories(file.parent_path());
    if (!std::ofstream(file, std::ios::binary).write(bytes.data(), std::streamsize(bytes.size()))) {
        fail("can't write " + file.string());
    }
    size_t clips = _player < 0 ? 0 : parts.nodes[size_t(_player)].clips->entries().size();
    // Kilobytes are rounded up: 1025 bytes count as 2.
    std::printf("%s: %zu triangles, %zu clips, %zu KB\n", file.filename().c_str(), triangles, clips,
                (bytes.size() + 1023) / 1024);
}

// The paints are filled by finish(), so before save() the mask would know none of them.
void SourceModel::save_glow(const std::filesystem::path& file, const std::function<bool(const Paint&)>& glows) const {
    save_webp(file, _paints.mask(glows), 100);
}

}  // namespace assets
