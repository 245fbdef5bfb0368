#include "engine/base/log.h"
#include "engine/base/workers.h"
#include "engine/render/gl.h"

#include <cstdio>
#include <cstring>
#include <optional>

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

GLuint compile_stage(GLenum stage, const std::string& text) {
    GLuint shader = glCreateShader(stage);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    return shader;
}

bool is_linked(GLuint program) {
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    return linked;
}

// Finished programs in files, in the form that only this driver understands.
class KeptPrograms {
public:
    void use(const Folder& folder) {
        _folder = folder;
        _on = !folder.path({}).empty();
        _driver = digits(hash(card().version));
        for (const std::string& file : folder.list()) {
            if (!file.starts_with(_driver)) {
                folder.remove(file);
            }
        }
    }

    std::string name_of(const std::string& text) const { return _on ? _driver + digits(hash(text)) : std::string(); }

    GLuint find(const std::string& file) const {
        std::optional<std::string> kept = _on ? _folder.read(file) : std::nullopt;
        std::string_view bytes = kept ? without_sum(*kept) : std::string_view();
        if (bytes.size() <= sizeof(GLenum)) {
            return 0;
        }
        GLenum format = 0;
        std::memcpy(&format, bytes.data(), sizeof format);
        GLuint program = glCreateProgram();
        glProgramBinary(program, format, bytes.data() + sizeof format, GLsizei(bytes.size() - sizeof format));
        // Drivers may refuse what they wrote themselves.
        glGetError();
        if (is_linked(program)) {
            return program;
        }
        glDeleteProgram(program);
        return 0;
    }

    void keep(const std::string& file, GLuint program) const {
        GLint size = 0;
        if (_on && program) {
            glGetProgramiv(program, GL_PROGRAM_BINARY_LENGTH, &size);
        }
        if (size <= 0) {
            return;
        }
        GLenum format = 0;
        std::string bytes(sizeof format + size_t(size), '\0');
        glGetProgramBinary(program, size, &size, &format, bytes.data() + sizeof format);
        std::memcpy(bytes.data(), &format, sizeof format);
        bytes.resize(sizeof format + size_t(size));
        run_in_background(
            [folder = _folder, file, whole = digits(hash(bytes)) + bytes] { return folder.write(file, whole); },
            [](bool) {});
    }

private:
    static uint64_t hash(std::string_view text) {
        uint64_t sum = 14695981039346656037u;
        for (char c : text) {
            sum = (sum ^ uint8_t(c)) * 1099511628211u;
        }
        return sum;
    }
    static std::string digits(uint64_t number) {
        char text[17];
        std::snprintf(text, sizeof text, "%016lx", static_cast<unsigned long>(number));
        return text;
    }

    // Drivers take damaged programs at their word, and crash. Empty for one.
    static std::string_view without_sum(std::string_view kept) {
        constexpr size_t SUM = 16;
        std::string_view bytes = kept.substr(std::min(SUM, kept.size()));
        return kept.starts_with(digits(hash(bytes))) ? bytes : std::string_view();
    }

    Folder _folder;
    std::string _driver;
    bool _on = false;
};

KeptPrograms& kept_programs() {
    static KeptPrograms programs;
    return programs;
}

}  // namespace

void keep_programs_in(const Folder& folder) { kept_programs().use(folder); }

Program::Program(std::string name, std::string source, std::vector<std::string> defines)
    : _name(std::move(name)), _source(std::move(source)) {
    for (const std::string& define : defines) {
        _defines += "#define " + define + "\n";
    }
}

Program::~Program() { discard(Thing::PROGRAM, _program); }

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
    KeptPrograms& kept = kept_programs();
    std::string file = kept.name_of(text("VERTEX") + text("FRAGMENT"));
    GLuint program = kept.find(file);
    if (!program) {
        program = compile();
        kept.keep(file, program);
    }
    return program;
}

GLuint Program::compile() const {
    GLuint vertex = compile_stage(GL_VERTEX_SHADER, text("VERTEX"));
    GLuint fragment = compile_stage(GL_FRAGMENT_SHADER, text("FRAGMENT"));
    GLuint program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glProgramParameteri(program, GL_PROGRAM_BINARY_RETRIEVABLE_HINT, GL_TRUE);
    glLinkProgram(program);
    if (!is_linked(program)) {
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
