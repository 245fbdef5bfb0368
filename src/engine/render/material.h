// What a surface looks like, as plain data: read it, change it, copy it. Changes show in the next frame.
//
//     auto leaf = std::make_shared<Material>();
//     leaf->base_texture = load_texture("maps/leaf.webp", TextureOptions::surface());
//     leaf->transparency = Transparency::CUT;
//     leaf->two_sided = true;
//
//     auto glowing = std::make_shared<Material>(*leaf);             // a copy
//     glowing->next_pass = std::make_shared<Material>();            // drawn again over the same shape
//     glowing->next_pass->family = "flow";                          // a shader of the game's own, see shader.h
//     glowing->next_pass->parameters.set("speed", Vec2{0.1f, 0.3f});
//
// Colours are given as people pick them (sRGB); light is added up and blended linearly.
#pragma once

#include "engine/base/math.h"
#include "engine/base/value.h"
#include "engine/render/texture.h"

#include <bitset>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Material;
using MaterialPtr = std::shared_ptr<Material>;

enum class Transparency : uint8_t {
    OPAQUE,
    CUT,      // pixels below `alpha_cut` are left out, the others are solid
    HASH,     // so many pixels are left out as the opacity says: no sorting, but grain
    BLEND,    // sorted from far to near, hides nothing
    PREPASS,  // as BLEND, but pixels from `alpha_cut` on hide what lies behind them
};

// What becomes of what lies behind. Everything but MIX is always drawn in the order of transparent things.
enum class Blending : uint8_t {
    MIX,
    ADD,
    SUBTRACT,
    PREMULTIPLIED,  // the shader's colour is added, and its opacity takes away from what lies behind
};

// Words that the shader of a family knows, by their names: Features{"LIGHTMAP", "GRADED"}.
class Features {
public:
    Features() = default;
    Features(std::initializer_list<std::string_view> names);

    bool operator==(const Features&) const = default;
    bool has(std::string_view name) const;
    void set(std::string_view name, bool on = true);
    std::vector<std::string> names() const;

private:
    friend class ShaderFamily;
    std::bitset<128> _bits;  // one for each word that was ever used
};

// Named numbers and textures for a family. Names that the family does not know are kept, and read by another one
// when the material changes over.
class Parameters {
public:
    void set(std::string_view name, float value) { set(name, Vec4{value, 0, 0, 0}); }
    void set(std::string_view name, Vec2 v) { set(name, Vec4{v.x, v.y, 0, 0}); }
    void set(std::string_view name, Vec3 v) { set(name, Vec4{v.x, v.y, v.z, 0}); }
    void set(std::string_view name, Color c) { set(name, Vec4{c.r, c.g, c.b, c.a}); }
    void set(std::string_view name, Vec4 value);
    void set(std::string_view name, TexturePtr texture);
    void remove(std::string_view name);

    Vec4 value(std::string_view name, Vec4 otherwise = {}) const;
    float number(std::string_view name, float otherwise = 0) const;
    TexturePtr texture(std::string_view name) const;

    struct Entry {
        std::string name;
        Vec4 value;
        TexturePtr texture;
    };
    // Null when it was never set.
    const Entry* find(std::string_view name) const;
    const std::vector<Entry>& entries() const { return _entries; }

    // Copies are equal until one of them changes.
    bool operator==(const Parameters& o) const { return _version == o._version; }

private:
    Entry& entry(std::string_view name);

    std::vector<Entry> _entries;
    uint64_t _version = 0;
};

// The data of a material. A family reads what it declares: a shader with `uniform color base_color` gets this one's.
struct MaterialData {
    std::string name;

    // ---- the shader: a family and its switches. What the fields below say needs no words of its own.
    std::string family = "standard";
    Features features;
    Parameters parameters;

    // ---- how it meets the picture
    Transparency transparency = Transparency::OPAQUE;
    Blending blending = Blending::MIX;
    float alpha_cut = 0.5f;
    bool two_sided = false;
    bool depth_test = true;
    bool depth_write = true;  // blended pixels never do
    bool fog = true;          // light that is added fades to black, never to the fog's colour
    int priority = 0;         // transparent things of a higher one come later, whatever their distance
    MaterialPtr next_pass;    // drawn over the same shape; equal depth passes

    // ---- the standard look
    Color base_color;
    TexturePtr base_texture;
    bool vertex_colors = false;  // multiply the base colour
    bool lit = true;             // else its colours are shown as they are
    float roughness = 1;
    float metallic = 0;
    float specular = 0;  // 0.5 is that of most things; 0 switches highlights off
    float rim = 0;       // light around the edge
    float rim_tint = 0;  // from white to the base colour
    Color emission{0, 0, 0, 1};
    TexturePtr emission_texture;
    TexturePtr normal_texture;
    TexturePtr occlusion_texture;  // red: how much of the ambient light arrives
    bool occlusion_on_uv2 = false;

    bool operator==(const MaterialData&) const = default;
};

struct Material : MaterialData {
    Material() = default;
    explicit Material(MaterialData data) : MaterialData(std::move(data)) {}

    // The program's own notes. Copies take them along.
    Record tags;

    // What this room worked out from the data; follows every change by itself.
    struct Prepared;
    struct Cache {
        Cache() = default;
        Cache(const Cache&) {}
        Cache& operator=(const Cache&) { return *this; }
        std::shared_ptr<Prepared> prepared;
    };
    mutable Cache cache;
};

}  // namespace engine
