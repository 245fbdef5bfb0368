/*
 * Turns a material's data into what the renderer draws with: a shader family, up to four programs,
 * the bytes of the uniform block and the card names of the textures. `of` is the way in. It keeps
 * the result in the material's own cache, works it out again when the data differs, and looks up
 * the texture names anew for a new view. Programs are only fetched from the family when `program`
 * asks for them.
 */
#include "engine/render/prepared_material.h"

#include "engine/base/log.h"
#include "engine/render/card_texture.h"
#include "engine/render/shader.h"

#include <cstring>

namespace engine {
namespace {

const ShaderFamily standard("standard",
#include "engine/render/standard.glsl"
);

// What a family may read of a material's own data.
const Vec4* own_value(const MaterialData& m, std::string_view name, Vec4& room) {
    // The value is put into the caller's `room` and its address returned, so the result lasts as
    // long as that variable. Null is left to mean that the material has no such value.
    auto give = [&](Vec4 value) {
        room = value;
        return &room;
    };
    auto color = [&](Color c) { return give({c.r, c.g, c.b, c.a}); };
    auto number = [&](float value) { return give({value, 0, 0, 0}); };
    if (name == "base_color") {
        return color(m.base_color);
    }
    if (name == "emission") {
        return color(m.emission);
    }
    if (name == "roughness") {
        return number(m.roughness);
    }
    if (name == "metallic") {
        return number(m.metallic);
    }
    if (name == "specular") {
        return number(m.specular);
    }
    if (name == "rim") {
        return number(m.rim);
    }
    if (name == "rim_tint") {
        return number(m.rim_tint);
    }
    return nullptr;
}

TexturePtr own_texture(const MaterialData& m, std::string_view name) {
    if (name == "base_texture") {
        return m.base_texture;
    }
    if (name == "emission_texture") {
        return m.emission_texture;
    }
    if (name == "normal_texture") {
        return m.normal_texture;
    }
    if (name == "occlusion_texture") {
        return m.occlusion_texture;
    }
    return nullptr;
}

// One pixel of four bytes, all 255, made at the first call and shared by all materials.
GLuint white() {
    static const TexturePtr texture = [] {
        Image image(1, 1);
        image.pixels.assign(4, 255);
        return make_texture(std::move(image));
    }();
    return card_name(*texture);
}

}  // namespace

Material::Prepared::Prepared() : _number(++_last_number) {}

// Within one view the first call settles everything: later calls return before the data is
// compared, so a change made in between shows in a later view.
Material::Prepared& Material::Prepared::of(const Material& material, uint64_t view) {
    std::shared_ptr<Prepared>& prepared = material.cache.prepared;
    if (!prepared) {
        prepared.reset(new Prepared);
        prepared->refresh(material);
    } else if (prepared->_view == view) {
        return *prepared;
    } else if (!(prepared->_data == material)) {
        prepared->refresh(material);
    }
    prepared->_view = view;
    // The earlier copy belonged to another view, so the block has to be placed again.
    prepared->block_at = -1;
    prepared->find_names();
    return *prepared;
}

void Material::Prepared::refresh(const Material& material) {
    // Has to be compared before `_data` is overwritten. Without a family, as on the first call, it
    // is false and the programs are looked up afresh.
    bool same_words = _family && _data.family == material.family && _data.features == material.features;
    _data = material;
    // Finding a program takes far longer than setting its numbers.
    uint32_t asked = switches();
    // Roughness going from 0.5 to 0.7 leaves the switches alone and keeps the programs; specular
    // going from 0 to 0.5 on a lit, non-metallic material adds SHINY and drops them. When the
    // words differ the exchange is skipped, which is why `_switches` is set again below.
    if (!same_words || std::exchange(_switches, asked) != asked) {
        std::fill(std::begin(_programs), std::end(_programs), nullptr);
    }
    _switches = asked;
    _family = ShaderPrograms::find(material.family);
    if (!_family) {
        log_warn("no shader family " + material.family);
        _family = ShaderPrograms::find("standard");
    }
    // Kept in the order of the family's samplers, since the position decides the texture unit. A
    // null stays in the list and becomes white in `find_names`.
    _textures.clear();
    for (const std::string& sampler : _family->samplers()) {
        TexturePtr texture = _data.parameters.texture(sampler);
        _textures.push_back(texture ? texture : own_texture(_data, sampler));
    }
    write_block();
}

void Material::Prepared::write_block() {
    // Starts from zeros, so that the gaps left by alignment hold nothing old.
    _block.assign(_family->block_size(), {});
    auto put = [&](size_t at, const Vec4& value, size_t size) { std::memcpy(_block.data() + at, &value, size); };
    bool covers = _data.blending == Blending::MIX;
    bool covers_in_part = _data.blending == Blending::PREMULTIPLIED;
    // These 16 bytes are the `fogged` vec3 and, at byte 12, `alpha_cut`, with which each family's
    // block begins.
    put(0, {_data.fog ? 1.f : 0.f, covers ? 1.f : 0.f, covers_in_part ? 1.f : 0.f, _data.alpha_cut}, 16);
    // Indexed by Parameter::Kind. Copying a whole Vec4 for a float at byte 28 of a 32-byte block
    // would write past its end.
    constexpr size_t SIZES[] = {4, 8, 12, 16, 16};
    for (const ShaderPrograms::Parameter& parameter : _family->parameters()) {
        Vec4 room;
        const Parameters::Entry* set = _data.parameters.find(parameter.name);
        const Vec4* own = own_value(_data, parameter.name, room);
        // A parameter that was set wins over the material's own data, and that over the default in
        // the GLSL.
        Vec4 value = set ? set->value : own ? *own : parameter.otherwise;
        if (parameter.kind == ShaderPrograms::Parameter::COLOR) {
            Color c = to_linear(Color{value.x, value.y, value.z, value.w});
            value = {c.r, c.g, c.b, c.a};
        }
        put(parameter.at, value, SIZES[parameter.kind]);
    }
}

// Done for each new view, since a texture may have reached the card in the meantime. A failed
// texture turns white and doesn't hold the material back; a name of 0 does.
void Material::Prepared::find_names() {
    _names.clear();
    _ready = true;
    for (const TexturePtr& texture : _textures) {
        GLuint name = texture && !texture->failed() ? card_name(*texture) : white();
        _ready = _ready && name;
        _names.push_back(name);
    }
}

void Material::Prepared::bind_textures() const {
    for (size_t i = 0; i < _names.size(); ++i) {
        gl::use_texture(FIRST_TEXTURE_UNIT + int(i), _names[i]);
    }
}

gl::Blend Material::Prepared::blend() const {
    switch (_data.blending) {
        case Blending::MIX:
            // Here `transparent` comes down to the transparency being BLEND or beyond it in the
            // enum, so the order of those values matters.
            return transparent() ? gl::Blend::MIX : gl::Blend::NONE;
        case Blending::ADD:
            return gl::Blend::ADD;
        case Blending::SUBTRACT:
            return gl::Blend::SUBTRACT;
        case Blending::PREMULTIPLIED:
            return gl::Blend::PREMULTIPLIED;
    }
    return gl::Blend::NONE;
}

uint32_t Material::Prepared::switches() const {
    uint32_t out = 0;
    auto add = [&](ShaderSwitch word, bool on) { out |= on ? uint32_t(word) : 0; };
    const MaterialData& m = _data;
    add(CUT, m.transparency == Transparency::CUT);
    add(HASH, m.transparency == Transparency::HASH);
    add(BASE_TEXTURE, m.base_texture != nullptr);
    add(PICTURE_TEXTURE, m.base_texture && m.base_texture->options().use == TextureUse::PICTURE);
    add(VALUES_TEXTURE, m.base_texture && m.base_texture->options().use == TextureUse::VALUES);
    add(VERTEX_COLORS, m.vertex_colors);
    add(LIT, m.lit);
    add(SHINY, m.lit && (m.specular > 0 || m.metallic > 0));
    add(RIM, m.lit && m.rim > 0);
    add(EMISSION, m.emission.r > 0 || m.emission.g > 0 || m.emission.b > 0);
    add(EMISSION_TEXTURE, m.emission_texture != nullptr);
    add(NORMAL_TEXTURE, m.lit && m.normal_texture);
    add(OCCLUSION_TEXTURE, m.lit && m.occlusion_texture);
    add(OCCLUSION_ON_UV2, m.lit && m.occlusion_texture && m.occlusion_on_uv2);
    return out;
}

ShaderProgram& Material::Prepared::program(bool skinned, bool depth_only) {
    // Skinned counts 1 and depth only 2, so a skinned prepass has slot 3. The pointer stays good
    // because the family keeps its programs on the heap.
    ShaderProgram*& program = _programs[(skinned ? 1 : 0) + (depth_only ? 2 : 0)];
    if (!program) {
        uint32_t own = _switches | (skinned ? SKINNED : 0) | (depth_only ? DEPTH_ONLY : 0);
        program = &_family->program(own, _data.features);
    }
    return *program;
}

}  // namespace engine
