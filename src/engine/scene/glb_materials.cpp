/*
 * Translates materials between JSON and ModelMaterial. Our own go both ways: material_fields and
 * texture_fields hand each field to a FieldWriter or a FieldReader, so that one list of names
 * serves both. The writer leaves out what equals a fresh MaterialData and the reader starts from
 * one, so a changed default also changes what files written earlier mean. Standard glTF materials
 * are only read, with the defaults of that format, and their textures get the names used here.
 */
#include "engine/scene/glb_materials.h"

#include "engine/scene/glb_format.h"

namespace engine {
namespace {

// ---- numbers, switches, texts, colours and names in JSON

template <class T>
concept Number = std::is_arithmetic_v<T> && !std::is_same_v<T, bool>;

Value json_of(const std::string& text) { return Value(text); }
Value json_of(bool on) { return Value(on); }
Value json_of(Number auto number) { return Value(number); }
Value json_of(Vec4 v) { return List{v.x, v.y, v.z, v.w}; }
Value json_of(Color c) { return List{c.r, c.g, c.b, c.a}; }

// These functions pass the present value of `to` as the fallback, so whatever it holds before the
// call is the default.
void read(const Value& from, std::string& to) { to = as_text(from, to); }
void read(const Value& from, bool& to) { to = as_truth(from, to); }
void read(const Value& from, int& to) { to = int(as_integer(from, to)); }
void read(const Value& from, float& to) { to = float(as_real(from, double(to))); }
// Each part has its own fallback, so x can be replaced while w keeps its value.
void read(const Value& from, Vec4& to) {
    float* parts[] = {&to.x, &to.y, &to.z, &to.w};
    for (size_t i = 0; i < 4; ++i) {
        read(at(from, i), *parts[i]);
    }
}
void read(const Value& from, Color& to) {
    Vec4 v{to.r, to.g, to.b, to.a};
    read(from, v);
    to = {v.x, v.y, v.z, v.w};
}

// For material_fields and texture_fields: writes what is unusual...
struct FieldWriter {
    Record& to;

    template <class T>
    void operator()(std::string_view name, const T& value, const T& usual) const {
        if (value != usual) {
            set(to, name, json_of(value));
        }
    }
    template <class T>
    void operator()(std::string_view name, const T& value, const T& usual, Words words) const {
        // The value of the enumerator is the index of its word, so the words must stand in the
        // order of the enumerators: 2 for "filter" is written as "anisotropic".
        if (value != usual) {
            set(to, name, Value(words.begin()[size_t(value)]));
        }
    }
};

// ... and reads what is there.
struct FieldReader {
    const Value& from;

    template <class T>
    void operator()(std::string_view name, T& value, const T& /*usual*/) const {
        read(at(from, name), value);
    }
    template <class T>
    void operator()(std::string_view name, T& value, const T& /*usual*/, Words words) const {
        // The way back: "cut" stands at index 1 and becomes T(1). A missing or unknown word leaves
        // the value as it was.
        const auto* word = std::find(words.begin(), words.end(), text(from, name));
        if (word != words.end()) {
            value = T(word - words.begin());
        }
    }
};

// ---- standard materials

enum SamplerCode { NEAREST = 9728, CLAMP = 33071 };

ModelTexture read_texture(const Value& gltf, const Value& reference, TextureUse use) {
    const Value& texture = at(at(gltf, "textures"), size_t(integer(reference, "index", -1)));
    const Value& sampler = at(at(gltf, "samplers"), size_t(integer(texture, "sampler", -1)));
    const Value& webp = at(at(texture, "extensions"), "EXT_texture_webp");
    ModelTexture result;
    // The WebP source goes first, then the plain one; -1 means that there is neither.
    result.picture = int(integer(webp, "source", integer(texture, "source", -1)));
    // Only these two codes are told apart; other filters become ANISOTROPIC and other wraps
    // REPEAT. The wrap along S decides for both directions.
    result.options = {.filter = integer(sampler, "magFilter") == NEAREST ? Filter::NEAREST : Filter::ANISOTROPIC,
                      .wrap = integer(sampler, "wrapS") == CLAMP ? Wrap::CLAMP : Wrap::REPEAT,
                      .use = use};
    return result;
}

// Factors are given in linear light.
Color read_factor(const Value& factor, Color otherwise) {
    // `otherwise` is a copy that starts as the default, so a default is taken as linear too and
    // converted below. Alpha is no colour and stays as it is.
    read(factor, otherwise);
    return {to_srgb(otherwise.r), to_srgb(otherwise.g), to_srgb(otherwise.b), otherwise.a};
}

}  // namespace

ModelMaterial read_own_material(const Value& json) {
    const Value& extras = at(json, "extras");
    ModelMaterial material;
    material.look.name = text(json, "name");
    material_fields(material.look, MaterialData(), FieldReader{extras});
    for (const Value& feature : list(extras, "features")) {
        material.features.emplace_back(as_text(feature));
    }
    for (const auto& [name, value] : record(extras, "values")) {
        // emplace_back returns the new pair, so the value is read straight into its place over the
        // defaults of Vec4.
        read(value, material.values.emplace_back(name, Vec4()).second);
    }
    for (const auto& [name, value] : record(extras, "textures")) {
        ModelTexture& texture = material.textures.emplace_back(name, ModelTexture()).second;
        texture.picture = int(integer(value, "picture", -1));
        texture_fields(texture.options, ModelTexture().options, FieldReader{value});
    }
    material.next_pass = int(integer(extras, "next_pass", -1));
    material.tags = record(extras, "tags");
    return material;
}

Value own_material_json(const ModelMaterial& material) {
    Record extras;
    material_fields(material.look, MaterialData(), FieldWriter{extras});
    if (!material.features.empty()) {
        set(extras, "features", List(material.features.begin(), material.features.end()));
    }
    Record values, textures;
    for (const auto& [name, value] : material.values) {
        set(values, name, json_of(value));
    }
    for (const auto& [name, texture] : material.textures) {
        // The picture is written even when it is -1, unlike the options, which are left out when
        // they are usual.
        Record json{{"picture", texture.picture}};
        texture_fields(texture.options, ModelTexture().options, FieldWriter{json});
        set(textures, name, std::move(json));
    }
    for (auto& [name, part] : {std::pair("values", &values), {"textures", &textures}}) {
        if (!part->empty()) {
            set(extras, name, *part);
        }
    }
    // Numbers below 0 stand for no next pass, as in the reader's default of -1; 0 is the first
    // material and must be written.
    if (material.next_pass >= 0) {
        set(extras, "next_pass", material.next_pass);
    }
    if (!material.tags.empty()) {
        set(extras, "tags", material.tags);
    }
    return Record{{"name", material.look.name}, {"extras", std::move(extras)}};
}

ModelMaterial read_standard_material(const Value& gltf, const Value& json) {
    ModelMaterial material;
    MaterialData& look = material.look;
    const Value& surface = at(json, "pbrMetallicRoughness");
    look.name = text(json, "name");
    look.base_color = read_factor(at(surface, "baseColorFactor"), {});
    // A factor that is left out means 1 in glTF, whatever MaterialData has as its usual value.
    look.metallic = float(real(surface, "metallicFactor", 1));
    look.roughness = float(real(surface, "roughnessFactor", 1));
    look.specular = 0.5f;
    // The factor has three numbers in glTF, so alpha keeps the 1 given here.
    look.emission = read_factor(at(json, "emissiveFactor"), {0, 0, 0, 1});
    // The extension counts by being there: an empty object is enough to switch the light off.
    look.lit = !at(at(json, "extensions"), "KHR_materials_unlit").is_object();
    look.two_sided = truth(json, "doubleSided");
    look.alpha_cut = float(real(json, "alphaCutoff", 0.5));
    std::string_view mode = text(json, "alphaMode");
    look.transparency = mode == "BLEND"  ? Transparency::BLEND
                        : mode == "MASK" ? Transparency::CUT
                                         : Transparency::OPAQUE;
    const Value& occlusion = at(json, "occlusionTexture");
    look.occlusion_on_uv2 = integer(occlusion, "texCoord") == 1;
    const std::tuple<const char*, const Value&, TextureUse> textures[] = {
        {"base_texture", at(surface, "baseColorTexture"), TextureUse::SURFACE},
        {"emission_texture", at(json, "emissiveTexture"), TextureUse::SURFACE},
        {"normal_texture", at(json, "normalTexture"), TextureUse::VALUES},
        {"occlusion_texture", occlusion, TextureUse::VALUES},
    };
    for (const auto& [name, reference, use] : textures) {
        // A texture that the material doesn't mention gets no entry at all, rather than one with
        // picture -1.
        if (reference.is_object()) {
            material.textures.emplace_back(name, read_texture(gltf, reference, use));
        }
    }
    return material;
}

}  // namespace engine
