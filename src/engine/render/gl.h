// OpenGL ES 3.0 for the files of this room; nobody else includes it.
//
// The state functions remember what is set and skip what would change nothing, so whoever draws says everything it
// relies on and never cleans up. Calling GL behind their back is fine for objects, not for state.
//
//     static gl::Program program("sheet", SOURCE);
//     static gl::Stream stream(1 << 20);
//     static gl::Vertices vertices({{0, 2, GL_FLOAT, false, 0}, {1, 4, GL_UNSIGNED_BYTE, true, 8}}, sizeof(Corner));
//
//     auto* corners = stream.begin<Corner>(count);          // write once, from front to back, never read
//     ...
//     size_t at = stream.end();
//     vertices.bind(stream.name(), indices.name(), at);
//     gl::use_texture(0, texture);
//     gl::set_blend(gl::Blend::PREMULTIPLIED);
//     if (program.use()) glDrawElements(GL_TRIANGLES, n, GL_UNSIGNED_SHORT, nullptr);
#pragma once

#include "engine/base/math.h"
#include "engine/base/ring.h"
#include "engine/files/folder.h"
#include "engine/render/image.h"

#include <GLES3/gl3.h>

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine::gl {

// ---- the card

struct Card {
    std::string name;
    std::string version;  // of OpenGL and of the driver
    bool astc = false;
    bool reads_encoded = false;  // colours as they stand in a texture, though it holds light
    float anisotropy = 1;        // the most that it can do
    int texture_size = 2048;
    int samples = 0;
    int uniform_alignment = 256;  // of places in a uniform buffer
};
const Card& card();

// Logs what went wrong since the last call; does nothing in release builds.
void check(const char* where);

// Whatever holds names of GL objects. When the context is lost they are worth nothing: `lost` forgets them, and
// the next use makes them again. Don't delete them there.
class Resident : private Link {
public:
    static void lose_all();

protected:
    Resident();
    ~Resident() = default;
    virtual void lost() = 0;
};

// ---- state

enum class Blend : uint8_t { NONE, MIX, PREMULTIPLIED, ADD, SUBTRACT };

void use_program(GLuint program);
void use_vertices(GLuint vertex_array);
// Units 0 to 14.
void use_texture(int unit, GLuint texture);
// For glTex... calls on it. Disturbs no texture that was bound for drawing.
void edit_texture(GLuint texture);
void set_blend(Blend blend);
// Back faces; counter-clockwise is the front, unless the shape is mirrored.
void set_culling(bool on, bool mirrored = false);
void set_depth(bool test, bool write, GLenum function = GL_LEQUAL);
void set_color_mask(bool on);
// In pixels of the target, from its lower left corner.
void set_viewport(int x, int y, int width, int height);
void set_scissor(bool on, int x = 0, int y = 0, int width = 0, int height = 0);
void use_framebuffer(GLuint framebuffer);
// The window, or what stands for it without a display: see begin_screen. All of it becomes the viewport.
void use_screen();
GLuint screen_framebuffer();
Vec2 screen_size();
// After someone else used the context.
void forget_state();

// ---- the end

enum class Thing : uint8_t { TEXTURE, BUFFER, VERTICES, PROGRAM, FRAMEBUFFER, RENDERBUFFER };
// It leaves the card before the next picture, for in the background the system keeps the card to itself and hears
// nothing. Zero is no name.
void discard(Thing kind, GLuint name);
void delete_discarded();

// ---- buffers

// Contents that stay. Empty again after the context was lost.
class Buffer final : Resident {
public:
    Buffer() = default;
    Buffer(const Buffer&) = delete;
    Buffer& operator=(const Buffer&) = delete;
    ~Buffer();

    GLuint name() const { return _name; }
    bool empty() const { return _name == 0; }
    void fill(const void* bytes, size_t size);

private:
    void lost() override { _name = 0; }
    GLuint _name = 0;
};

// A buffer for what is new in every frame: vertices, indices or uniforms. It is filled round and round. Where the card
// is not done yet with what was written a round ago, the driver gives fresh memory: nobody ever waits.
class Stream final : Resident {
public:
    // `room` for one frame; grows by itself.
    explicit Stream(size_t room) : _room(room) {}
    Stream(const Stream&) = delete;
    Stream& operator=(const Stream&) = delete;
    ~Stream();

    // The name stays the same as long as the context lives.
    GLuint name();
    // Room for so many bytes, never null.
    std::byte* begin(size_t size, size_t alignment = 16);
    template <class T>
    T* begin(size_t count) {
        return reinterpret_cast<T*>(begin(count * sizeof(T)));
    }
    // Gives the place of what was written, in bytes. Draw with it before the next `begin`.
    size_t end();

private:
    static constexpr size_t PARTS = 3;

    void lost() override;
    // Moves on to the next part; false when the card still reads what is in it.
    bool next_part();
    void take_fresh_memory(size_t room);

    size_t _room;  // of each part
    GLuint _name = 0;
    GLsync _done[PARTS] = {};  // what was drawn from each part
    size_t _part = 0;
    size_t _used = 0;
    size_t _at = 0;
    bool _mapped = false;
    std::vector<std::byte> _spare;  // written to when the driver has no memory to give
};

struct Attribute {
    GLuint place = 0;
    GLint count = 4;
    GLenum type = GL_FLOAT;
    bool normalized = false;
    uint32_t offset = 0;
    bool integer = false;  // stays whole in the shader
};

// How the bytes of a vertex are read.
class Vertices final : Resident {
public:
    Vertices(std::vector<Attribute> attributes, size_t stride) : _attributes(std::move(attributes)), _stride(stride) {}
    Vertices(const Vertices&) = delete;
    Vertices& operator=(const Vertices&) = delete;
    ~Vertices();

    // The first vertex stands `at` so many bytes. `indices` may be 0.
    void bind(GLuint vertices, GLuint indices, size_t at = 0);

private:
    void lost() override { _name = 0; }

    std::vector<Attribute> _attributes;
    size_t _stride;
    GLuint _name = 0, _buffer = 0, _indices = 0;
    size_t _at = 0;
};

// ---- programs

// One text holds both stages: it is compiled once with VERTEX and once with FRAGMENT defined. `varying` is what goes
// from one to the other. The version and the default precision are put before it.
class Program final : Resident {
public:
    Program(std::string name, std::string source, std::vector<std::string> defines = {});
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
    ~Program();

    // Compiled on first use, or taken from what an earlier run kept. False when it can't be, which is logged once.
    bool use();
    bool ready() const { return _program != 0; }
    GLuint name() const { return _program; }
    // -1 without such a uniform. The program must be ready.
    GLint at(std::string_view uniform);

    void set(std::string_view uniform, int value) { glUniform1i(at(uniform), value); }
    void set(std::string_view uniform, float value) { glUniform1f(at(uniform), value); }
    void set(std::string_view uniform, Vec2 v) { glUniform2f(at(uniform), v.x, v.y); }
    void set(std::string_view uniform, Vec3 v) { glUniform3f(at(uniform), v.x, v.y, v.z); }
    void set(std::string_view uniform, Vec4 v) { glUniform4f(at(uniform), v.x, v.y, v.z, v.w); }

private:
    void lost() override;
    std::string text(const char* stage) const;
    GLuint build() const;
    GLuint compile() const;

    std::string _name, _source, _defines;
    GLuint _program = 0;
    bool _failed = false;
    std::vector<std::pair<std::string, GLint>> _uniforms;
};

void keep_programs_in(const Folder& folder);

// ---- things to draw into

class Target final : Resident {
public:
    struct Options {
        GLenum format = GL_RGBA8;
        bool depth = false;
        int samples = 0;  // above 0 there is no texture, only `resolve`
        bool smooth = true;

        bool operator==(const Options&) const = default;
    };

    Target() = default;
    Target(const Target&) = delete;
    Target& operator=(const Target&) = delete;
    ~Target() { free(); }

    // Cheap when nothing changed. What was in it is gone when something did.
    void prepare(int width, int height, const Options& options);
    // Draws go here from now on, to all of it.
    void bind();
    // Nobody needs what is in it, or only its colours: phones save reading or writing the whole of it.
    void forget_contents() const;
    void forget_depth() const;
    // Copies the finished samples into a target of the same size and format, and forgets them.
    void resolve(Target& to);
    // Whoever reads the texture gets the colours as they stand in it, and not the light that they mean: see
    // `Card::reads_encoded`.
    void read_encoded(bool on);
    void free();

    GLuint texture() const { return _texture; }
    GLuint framebuffer() const { return _framebuffer; }
    int width() const { return _width; }
    int height() const { return _height; }

private:
    void lost() override;
    GLuint renderbuffer(GLenum format, GLenum attachment) const;

    Options _options;
    int _width = 0, _height = 0;
    GLuint _framebuffer = 0, _texture = 0, _color = 0, _depth = 0;
    bool _is_read_encoded = false;
};

// A part of the framebuffer in use. `turn`: its rows begin at the bottom, those of images at the top.
Image read_picture(int x, int y, int width, int height, bool turn = true);

}  // namespace engine::gl
