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

#include "assets/kit/paints.h"
#include "assets/kit/rig.h"
#include "assets/kit/shape.h"
#include "engine/render/image.h"
#include "engine/scene/model_parts.h"

#include <filesystem>
#include <string>
#include <vector>

namespace assets {

class SourceModel {
public:
    // The name of the first node, in which everything stands.
    explicit SourceModel(std::string name);

    // ---- materials; see engine/render/material.h for what they can say
    // One for all paints is there from the beginning.
    static constexpr int PAINTED = 0;
    // Another one for paints: for what shines by itself, for example.
    int painted_material(MaterialData look);
    // With a picture of its own, to which the corners' uv lead; or without any.
    int material(MaterialData look, const Image& picture = {}, TextureOptions options = TextureOptions::surface());
    // How much light falls where, in a picture to which uv2 leads.
    void set_light_picture(int material, const Image& picture);

    // ---- things
    int mesh(std::string name, const Shape& shape, int material = PAINTED);
    // Another surface for the same mesh.
    void add_surface(int mesh, const Shape& shape, int material);
    // These give the number of the node.
    int place(int mesh, std::string name, const Placement& at = {}, int parent = 0);
    int group(std::string name, const Placement& at = {}, int parent = 0);

    // ---- figures
    void set_rig(const Rig& rig);
    // Hangs on the bones by the weights of its points. Gives the number of the mesh, for more surfaces.
    int skin(std::string name, const Shape& shape, int material = PAINTED);
    void add(ClipPtr clip);

    // For all that has no function here. Meshes get their surfaces when the file is written.
    ModelParts parts;

    // Makes the folder, writes the file, and says what is in it. The program ends when it can't.
    void save(const std::filesystem::path& file);
    // After that: a picture of where it glows when its owner made it better, by the paints that do.
    void save_glow(const std::filesystem::path& file, const std::function<bool(const Paint&)>& glows) const;

private:
    struct Surface {
        int mesh;
        int material;
        Shape shape;
    };

    int add_picture(const Image& image, std::string name);
    void finish();

    std::vector<Surface> _surfaces;
    std::vector<int> _painted;  // materials
    Paints _paints;
    int _skeleton = -1;
    int _player = -1;
    SkinPtr _skin;
};

}  // namespace assets
