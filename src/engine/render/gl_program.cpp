#include "engine/base/log.h"
#include "engine/render/gl.h"

namespace engine::gl {
namespace {

constexpr const char* HEAD = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
#ifdef VERTEX
#define varying out
#else
#define varying in
#endif
#line 1
)";

std::string log_of(GLuint object, bool program) {
    char text[2000] = "";
    if (program) {
        glGetProgramInfoLog(object, sizeof text, nullptr, text);
    } else {
        glGetShaderInfoLog(object, sizeof text, nullptr, text);
    }
    return text;
}

GLuint compile(GLenum stage, const std::string& text) {
    GLuint shader = glCreateShader(stage);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    return shader;
}

}  // namespace

Program::Program(std::string name, std::string source, std::vector<std::string> defines)
    : _name(std::move(name)), _source(std::move(source)) {
    for (const std::string& define : defines) {
        _defines += "#define " + define + "\n";
    }
}

Program::~Program() {
    if (_program) {
        glDeleteProgram(_program);
        forget_state();
    }
}

void Program::lost() {
    _program = 0;
    _failed = false;
    _uniforms.clear();
}

std::string Program::text(const char* stage) const {
    std::string text = HEAD;
    // The version must come first, everything else after what it defines.
    size_t after_version = text.find('\n') + 1;
    text.insert(after_version, "#define " + std::string(stage) + "\n" + _defines);
    return text + _source;
}

GLuint Program::build() const {
    GLuint vertex = compile(GL_VERTEX_SHADER, text("VERTEX"));
    GLuint fragment = compile(GL_FRAGMENT_SHADER, text("FRAGMENT"));
    GLuint program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) {
        log_warn("shader " + _name + " does not compile: " + log_of(vertex, false) + log_of(fragment, false) +
                 log_of(program, true));
        glDeleteProgram(program);
        program = 0;
    }
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    return program;
}

bool Program::use() {
    if (!_program && !_failed) {
        _program = build();
        _failed = !_program;
    }
    if (_failed) {
        return false;
    }
    use_program(_program);
    return true;
}

GLint Program::at(std::string_view uniform) {
    for (const auto& [name, place] : _uniforms) {
        if (name == uniform) {
            return place;
        }
    }
    std::string name(uniform);
    GLint place = glGetUniformLocation(_program, name.c_str());
    _uniforms.emplace_back(std::move(name), place);
    return place;
}

}  // namespace engine::gl
