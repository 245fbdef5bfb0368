/*
 * Reads the uniforms out of a family's GLSL, lays the numeric ones out in a std140 block and
 * builds a program for each set of switches and features that makes a difference. The constructor
 * parses the text once and enters the family in a list, where `find` looks it up by name.
 * `program` reuses a variant or puts together a new one, and `ShaderProgram::use` ties blocks and
 * samplers to their places after the first successful use.
 */
#include "engine/render/shader_programs.h"

#include "engine/base/log.h"
#include "engine/base/text.h"

namespace engine {
namespace {

constexpr const char* HEAD =
#include "engine/render/shader_head.glsl"
    ;
constexpr const char* VERTEX_STAGE =
#include "engine/render/shader_vertex.glsl"
    ;
constexpr const char* FRAGMENT_STAGE =
#include "engine/render/shader_fragment.glsl"
    ;

// Every block begins with what the last stage needs to know of the material.
constexpr std::string_view BLOCK = "layout(std140) uniform Material {\n    vec3 fogged;\n    float alpha_cut;\n";
// A vec3 takes 12 bytes and the float fits into the 4 after it.
constexpr size_t BLOCK_START = 16;

// Name i belongs to bit i of ShaderSwitch, so both lists must change together.
constexpr std::string_view SWITCH_NAMES[] = {"SKINNED",
                                             "DEPTH_ONLY",
                                             "CUT",
                                             "HASH",
                                             "BASE_TEXTURE",
                                             "PICTURE_TEXTURE",
                                             "VALUES_TEXTURE",
                                             "VERTEX_COLORS",
                                             "LIT",
                                             "SHINY",
                                             "RIM",
                                             "EMISSION",
                                             "EMISSION_TEXTURE",
                                             "NORMAL_TEXTURE",
                                             "OCCLUSION_TEXTURE",
                                             "OCCLUSION_ON_UV2"};
// These are kept even if the family's own text doesn't name them.
constexpr uint32_t READ_BY_ALL = SKINNED | DEPTH_ONLY | CUT | HASH;

// Alignment and size differ for a vec3: it starts at a multiple of 16 but takes 12, so a float can
// follow directly.
struct Kind {
    std::string_view word, type;
    size_t size, alignment;
};
// In the order of ShaderPrograms::Parameter::Kind.
constexpr Kind KINDS[] = {{"float", "float", 4, 4},
                          {"vec2", "vec2", 8, 8},
                          {"vec3", "vec3", 12, 16},
                          {"vec4", "vec4", 16, 16},
                          {"color", "vec4", 16, 16}};

// Families are constants in several files, whose order of construction isn't fixed. A static
// inside the function exists as soon as the first of them registers, and outlives them.
std::vector<ShaderPrograms*>& families() {
    static std::vector<ShaderPrograms*> families;
    return families;
}

}  // namespace

// Uniforms can only be set on the program in use, so `connect` has to come after it. A program
// that had to be made again is connected again.
bool ShaderProgram::use() {
    bool fresh = !_program.ready();
    if (!_program.use()) {
        return false;
    }
    if (fresh) {
        connect();
    }
    return true;
}

void ShaderProgram::connect() {
    GLuint name = _program.name();
    auto connect_block = [&](const char* block, GLuint place) {
        GLuint index = glGetUniformBlockIndex(name, block);
        // A block that the linked program doesn't use has no index, which is no error.
        if (index != GL_INVALID_INDEX) {
            glUniformBlockBinding(name, index, place);
        }
    };
    connect_block("View", VIEW_BLOCK);
    connect_block("Material", MATERIAL_BLOCK);
    _program.set("placements", PLACEMENTS_UNIT);
    for (size_t i = 0; i < _samplers.size(); ++i) {
        // Sampler i reads unit 1 + i, the same unit to which `bind_textures` gives texture i.
        _program.set(_samplers[i], FIRST_TEXTURE_UNIT + int(i));
    }
    _first_thing = _program.at("first_thing");
}

ShaderPrograms::ShaderPrograms(std::string_view name, std::string_view source) : _name(name), _block_size(BLOCK_START) {
    for (std::string& line : split(source, "\n")) {
        // Only a line with `uniform` at its very start is taken; an indented one stays plain GLSL.
        if (line.starts_with("uniform ")) {
            read_uniform(line);
        }
        _source += line + "\n";
    }
    // Rounds up to whole vec4s: 44 bytes become 48.
    _block_size = (_block_size + 15) / 16 * 16;
    families().push_back(this);
}

ShaderPrograms::~ShaderPrograms() { std::erase(families(), this); }

ShaderPrograms* ShaderPrograms::find(std::string_view name) {
    for (ShaderPrograms* family : families()) {
        if (family->_name == name) {
            return family;
        }
    }
    return nullptr;
}

void ShaderPrograms::read_uniform(std::string& line) {
    std::string_view declaration = std::string_view(line).substr(0, line.find(';'));
    std::vector<std::string> sides = split(declaration, "=");
    std::vector<std::string> words = split_filled(sides[0], " ");
    // The left side must be `uniform`, a type and a name. Anything else is logged and its line
    // stays in the text.
    if (words.size() != 3) {
        log_warn("shader family " + _name + ": " + line);
        return;
    }
    // A sampler can't stand in a uniform block, so its line is left in the source.
    if (words[1] == "sampler2D") {
        _samplers.push_back(words[2]);
        return;
    }
    auto kind = std::find_if(std::begin(KINDS), std::end(KINDS), [&](const Kind& k) { return k.word == words[1]; });
    if (kind == std::end(KINDS)) {
        log_warn("shader family " + _name + ": " + line);
        return;
    }
    Parameter parameter{words[2], Parameter::Kind(kind - KINDS), 0, {}};
    if (sides.size() > 1) {
        std::vector<std::string> numbers = split(sides[1], ",");
        // There may be fewer than four defaults; this keeps the indexes below within range.
        numbers.resize(4);
        parameter.otherwise = {float(real_number(trimmed(numbers[0]))), float(real_number(trimmed(numbers[1]))),
                               float(real_number(trimmed(numbers[2]))), float(real_number(trimmed(numbers[3])))};
    }
    // After a float at 16 the size is 20; a vec3 then moves up to 32 and ends at 44, where a
    // further float fits without a gap.
    parameter.at = (_block_size + kind->alignment - 1) / kind->alignment * kind->alignment;
    _block_size = parameter.at + kind->size;
    _parameters.push_back(std::move(parameter));
    line.clear();  // but the numbers of the lines stay
}

// One text serves both stages, parted by VERTEX. The first `#line` makes messages count from the
// start of the family's own source.
std::string ShaderPrograms::text() const {
    std::string out = HEAD;
    out += BLOCK;
    for (const Parameter& parameter : _parameters) {
        out += "    " + std::string(KINDS[parameter.kind].type) + " " + parameter.name + ";\n";
    }
    out += "};\n#line 1\n" + _source + "#line 1\n#ifdef VERTEX\n";
    out += VERTEX_STAGE;
    out += "#else\n";
    out += FRAGMENT_STAGE;
    return out + "#endif\n";
}

ShaderProgram& ShaderPrograms::program(uint32_t switches, Features features) {
    // What the text never asks for would only make equal programs.
    for (size_t i = 0; i < std::size(SWITCH_NAMES); ++i) {
        // The search finds a word inside a longer one too: EMISSION_TEXTURE in the text also keeps
        // EMISSION. That costs an extra program at most.
        if (!(READ_BY_ALL >> i & 1) && !mentions(SWITCH_NAMES[i])) {
            switches &= ~(1u << i);
        }
    }
    for (const std::string& feature : features.names()) {
        features.set(feature, mentions(feature));
    }
    // Compared after trimming, so that a material with a rim and one without share a program if
    // the family never mentions RIM.
    for (Variant& variant : _variants) {
        if (variant.switches == switches && variant.features == features) {
            return *variant.program;
        }
    }
    std::vector<std::string> defines = features.names();
    for (size_t i = 0; i < std::size(SWITCH_NAMES); ++i) {
        if (switches >> i & 1) {
            defines.emplace_back(SWITCH_NAMES[i]);
        }
    }
    std::string name = _name;
    for (const std::string& define : defines) {
        name += " " + define;
    }
    auto program = std::make_unique<ShaderProgram>(name, text(), std::move(defines), _samplers);
    // Growing the list moves the variants but not the programs they own, so references given out
    // earlier stay good.
    return *_variants.emplace_back(Variant{switches, features, std::move(program)}).program;
}

}  // namespace engine
