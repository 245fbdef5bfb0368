// What reader and writer of model files have in common.
//
// A model file is binary glTF 2.0. Ours say the following on top of the standard, all of it in `extras`; what has its
// usual value is left out.
//
//     asset      parts      GLB_VERSION: the file is one of ours
//     node       tags       a record: the node's own notes
//                hidden     true: not visible at first
//                range      not drawn from farther away
//                bones      a list of nodes: this one is a skeleton, and these are its bones, in their order
//                follows    the name of a bone of the skeleton above
//                clips      a list of [name, animation]: this one is an animation player with these clips
//                autoplay   the clip that it plays by itself
//     material   family, features, values, textures, and the fields of MaterialData by their names (see
//                material_fields); pbrMetallicRoughness is not written
//                next_pass  another material, which comes before this one
//                tags       a record
//     primitive  name       of the surface
//     animation  length     in seconds
//                loops      true or false
//     channel    path       what the track moves, on `target`: "Skeleton:head". `target.node` is there as well when
//                           the file has such a node or bone
//
// Vertices lie in one buffer view for each surface, exactly as VertexFormat describes them. Copies of a mesh
// (EXT_mesh_gpu_instancing) are placements: the axes _X, _Y and _Z and the origin TRANSLATION, side by side. Pictures
// may be of the type image/astc.
#pragma once

#include "engine/base/value.h"
#include "engine/scene/model_parts.h"

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct GlbFile {
    Value json;
    std::string_view binary;
};

// The two halves of a file, and a file of two halves. None when it is no such file; the binary half may be missing.
std::optional<GlbFile> open_glb(std::string_view bytes);
std::string join_glb(const Value& json, std::string_view binary);

// Types of the numbers in an accessor.
enum GlbType { GLB_S8 = 5120, GLB_U8 = 5121, GLB_S16 = 5122, GLB_U16 = 5123, GLB_U32 = 5125, GLB_F32 = 5126 };

constexpr int GLB_STRIP = 5;
constexpr int GLB_VERSION = 1;

// Clips of a file, and channels of a clip. They are found one by one, so that a million would hold everything up.
constexpr size_t GLB_MOST_CLIPS = 4096, GLB_MOST_CHANNELS = 8192;

// Where the parts of a vertex stand in a file of ours, in the order of VertexFormat.
struct GlbAttribute {
    std::string_view name;
    uint8_t part;  // of VertexFormat; 0 is the position
    GlbType type;
    int count;
    int offset;  // within the part
};
constexpr GlbAttribute GLB_ATTRIBUTES[] = {
    {"POSITION", 0, GLB_F32, 3, 0},
    {"NORMAL", VertexFormat::NORMAL, GLB_S8, 3, 0},
    {"TANGENT", VertexFormat::TANGENT, GLB_S8, 4, 0},
    {"TEXCOORD_0", VertexFormat::UV, GLB_F32, 2, 0},
    {"TEXCOORD_1", VertexFormat::UV2, GLB_F32, 2, 0},
    {"COLOR_0", VertexFormat::COLOR, GLB_U8, 4, 0},
    {"JOINTS_0", VertexFormat::SKIN, GLB_U8, 4, 0},
    {"WEIGHTS_0", VertexFormat::SKIN, GLB_U8, 4, 4},
};

// Names of enumerators in the order of their values.
using Words = std::initializer_list<std::string_view>;

// Calls `field(name, value, usual)` for each number, switch and text of a material, and `field(name, value, usual,
// words)` for what has names. `usual` is a fresh MaterialData.
template <class Data, class Field>
void material_fields(Data& m, const MaterialData& usual, Field&& field) {
    field("family", m.family, usual.family);
    field("transparency", m.transparency, usual.transparency, Words{"opaque", "cut", "hash", "blend", "prepass"});
    field("blending", m.blending, usual.blending, Words{"mix", "add", "subtract", "premultiplied"});
    field("alpha_cut", m.alpha_cut, usual.alpha_cut);
    field("two_sided", m.two_sided, usual.two_sided);
    field("depth_test", m.depth_test, usual.depth_test);
    field("depth_write", m.depth_write, usual.depth_write);
    field("fog", m.fog, usual.fog);
    field("priority", m.priority, usual.priority);
    field("base_color", m.base_color, usual.base_color);
    field("vertex_colors", m.vertex_colors, usual.vertex_colors);
    field("lit", m.lit, usual.lit);
    field("roughness", m.roughness, usual.roughness);
    field("metallic", m.metallic, usual.metallic);
    field("specular", m.specular, usual.specular);
    field("rim", m.rim, usual.rim);
    field("rim_tint", m.rim_tint, usual.rim_tint);
    field("emission", m.emission, usual.emission);
    field("occlusion_on_uv2", m.occlusion_on_uv2, usual.occlusion_on_uv2);
}

// The same for how a texture is read.
template <class Options, class Field>
void texture_fields(Options& o, const TextureOptions& usual, Field&& field) {
    field("filter", o.filter, usual.filter, Words{"smooth", "mipmaps", "anisotropic", "nearest"});
    field("wrap", o.wrap, usual.wrap, Words{"clamp", "repeat"});
    field("use", o.use, usual.use, Words{"picture", "surface", "values"});
}

}  // namespace engine
