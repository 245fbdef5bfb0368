// A scene from a file, of which any number can stand in the world.
//
//     Loading<Model> loading = load_model("maps/tent.glb");       // read and decoded in the background
//     ...
//     if (ModelPtr tent = loading.result()) world.add(tent->instantiate());
//
//     ModelPtr clip_file = load_model_now("anim/bow.glb");        // within this frame
//     ClipPtr clip = clip_file ? clip_file->first_clip() : nullptr;
//
// Instances have nodes of their own and share meshes, materials, skins and clips. Main thread only.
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
    // `path` is the file from which the pictures can be read again; without one they stay in memory.
    explicit Model(ModelParts parts, std::string path = {});

    Own<Node3D> instantiate() const;
    // Of the first player in the file; null without any.
    ClipPtr first_clip() const;
    const ModelParts& parts() const { return _parts; }
    const std::string& path() const { return _path; }

private:
    void make_materials() const;

    mutable ModelParts _parts;  // pictures leave it when they went to the graphics card
    mutable std::vector<MaterialPtr> _materials;
    mutable bool _prepared = false;
    std::string _path;
};
using ModelPtr = std::shared_ptr<const Model>;

Loading<Model> load_model(std::string_view path);
// Null when it failed.
ModelPtr load_model_now(std::string_view path);

}  // namespace engine
