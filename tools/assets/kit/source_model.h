// A model file in the making.
//
//     SourceModel model("lantern");
//     int post = model.mesh("post", post_shape);                       // coloured by the paint of its faces
//     int wall = model.mesh("wall", wall_shape, model.material({.name = "plaster"}, plaster_picture));
//     model.place(post, "post_1", Placement::moved({20, 0, 4}));       // as often as you like
//     model.save(folder / "lantern.glb");
//
// A figure with bones:
//
//     SourceModel model("puff");
//     model.set_rig(rig);
//     model.skin("puff", shape);                                       // follows its bones
//     model.add(idle);
//     model.save(folder / "puff.glb");
//
// All paints of a file share one small picture and one material, so that what stands in one map can be drawn at once.
#pragma once

#include "assets/kit/rig.h"
#include "assets/kit/shape.h"
#include "engine/render/image.h"
#include "engine/scene/model_parts.h"

#include <filesystem>
#include <memory>
#include <string>

namespace assets {

class SourceModel {
public:
    static constexpr int PAINTED = -1;  // the material of all paints

    // The name of the first node, in which everything stands.
    explicit SourceModel(std::string name);
    ~SourceModel();

    // ---- materials. `look` says everything but the picture; see engine/render/material.h
    int material(MaterialData look, const Image& picture = {},
                 const TextureOptions& options = TextureOptions::surface());
    // The picture of light (uv2) of a material.
    void set_light_picture(int material, const Image& picture);
    // For what shines by itself or shows its colours without light.
    int painted_material(MaterialData look);

    // ---- things
    int mesh(std::string name, const Shape& shape, int material = PAINTED);
    // Another surface of the same mesh.
    void add_surface(int mesh, const Shape& shape, int material);
    // Give the number of the node.
    int place(int mesh, std::string name, const Placement& at = {}, int parent = 0);
    int group(std::string name, const Placement& at = {}, int parent = 0);

    // ---- figures
    void set_rig(const Rig& rig);
    // Hangs on the bones by the weights of its points.
    int skin(std::string name, const Shape& shape, int material = PAINTED);
    void add(ClipPtr clip);

    // For all that has no function here.
    ModelParts& parts() { return _parts; }

    // Makes the folder, writes the file, and says what is in it. The program ends when it can't.
    void save(const std::filesystem::path& file);

private:
    class Paints;

    ModelParts _parts;
    std::unique_ptr<Paints> _paints;
    int _skeleton = -1;
    int _player = -1;
    std::shared_ptr<const Skin> _skin;
};

}  // namespace assets
