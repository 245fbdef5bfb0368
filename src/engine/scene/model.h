// A scene from a file, of which any number can stand in the world.
//
//     Loading<Model> loading = load_model("maps/tent.glb");       // read and decoded in the background
//     ...
//     if (ModelPtr tent = loading.result()) world.add(tent->instantiate());
//
// Instances have nodes of their own and share meshes, materials, skins and clips. Main thread only. A model is shared
// and stays in memory for as long as somebody holds it or anything made from it.
#pragma once

#include "engine/files/loader.h"
#include "engine/scene/model_parts.h"
#include "engine/tree/node.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Node3D;

class Model {
public:
    // `path` is the file from which its pictures can be read again; without one they stay in memory.
    explicit Model(ModelParts parts, std::string path = {});

    Own<Node3D> instantiate() const;
    // Makes the materials, and their pictures begin to load; otherwise the first instance does.
    void prepare() const;
    // Of the first player in the file; null without any.
    ClipPtr first_clip() const;
    // Pictures are gone from them once they are prepared.
    const ModelParts& parts() const { return _parts; }
    const std::string& path() const { return _path; }

private:
    struct Shared;
    MaterialPtr make_material(const ModelMaterial& from) const;
    TexturePtr load_picture(const ModelTexture& texture) const;
    Own<Node> make_node(const ModelNode& from, size_t number) const;

    mutable std::shared_ptr<Shared> _shared;
    mutable ModelParts _parts;
    std::string _path;
};
using ModelPtr = std::shared_ptr<const Model>;

Loading<Model> load_model(std::string_view path);

}  // namespace engine
