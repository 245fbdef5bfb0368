// What a model file holds, as plain data: read_glb (glb_reader.h) makes it from a file, write_glb (glb_writer.h) makes
// a file from it, and Model (model.h) makes nodes from it.
//
//     ModelParts parts;
//     int wood = parts.add(ModelMaterial{.look = {.name = "wood", .base_color = "#8a6a2a"_color}});
//     int plank = parts.add(ModelMesh{make_mesh(box_shape({10, 1, 2})), {wood}});
//     int bench = parts.add(ModelNode{.name = "bench"});
//     parts.add(ModelNode{.name = "seat", .parent = bench, .placement = Placement::moved({0, 4, 0}), .mesh = plank});
//     std::string file = write_glb(parts);
//
// Everything in it may be used on worker threads.
#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/bones.h"
#include "engine/scene/clip.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// A picture file as it stands: ASTC (see encode_astc), WebP, PNG or JPEG.
struct ModelPicture {
    std::string name;
    std::shared_ptr<const std::string> bytes;
};

struct ModelTexture {
    int picture = -1;
    TextureOptions options = TextureOptions::surface();

    bool operator==(const ModelTexture&) const = default;
};

struct ModelMaterial {
    // Everything but textures, features, parameters and the next pass, which follow.
    MaterialData look;
    std::vector<std::string> features;
    std::vector<std::pair<std::string, Vec4>> values;
    // "base_texture", "normal_texture", "emission_texture", "occlusion_texture", or a parameter of the family.
    std::vector<std::pair<std::string, ModelTexture>> textures;
    int next_pass = -1;  // another material, which comes before this one
    Record tags;
};

struct ModelMesh {
    MeshPtr mesh;                // without materials, with its skin
    std::vector<int> materials;  // one for each surface; -1 is none
};

// A node of the tree. One that has bones becomes a Skeleton, one with clips an AnimationPlayer, one with a mesh a
// MeshNode, one that follows a bone a BoneFollower; all others become plain Node3Ds.
struct ModelNode {
    std::string name;
    int parent = -1;  // comes before it; only the first node has none
    Placement placement;
    bool visible = true;
    Record tags;

    int mesh = -1;
    int skeleton = -1;  // the node whose bones move the mesh
    std::vector<Placement> copies;
    float range = 0;

    std::vector<Bone> bones;
    std::string follows;  // a bone of the parent

    ClipLibraryPtr clips;  // tracks lead from the parent on
    std::string autoplay;
};

struct ModelParts {
    std::vector<ModelPicture> pictures;
    std::vector<ModelMaterial> materials;
    std::vector<ModelMesh> meshes;
    std::vector<ModelNode> nodes;

    // They give the number of what was added.
    int add(ModelPicture picture);
    int add(ModelMaterial material);
    int add(ModelMesh mesh);
    int add(ModelNode node);
};

// All triangles as they stand in the model, three corners each: what a WalkMesh is built from.
std::vector<Vec3> corners_of(const ModelParts& parts);

}  // namespace engine
