/*
 * Remembers which programs, textures and switches the card was given and passes on only what
 * differs, so whoever changes these past it must call forget_state(). Destructors merely note the
 * names of their things, and delete_discarded() removes them later. A Stream hands out pieces of
 * one buffer, whose parts are guarded by fences so that nothing is overwritten while the card
 * still reads it. After a lost context, lose_all() makes everything start from nothing, as no old
 * name or setting holds in the new one.
 */
#include "engine/render/gl.h"

#include "engine/base/log.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace engine::gl {
namespace {

// Head of a ring that ends where it begins. It is made on the first call, so a Resident that is a
// global elsewhere can enter before the globals here are set up.
Link& residents() {
    static Link ring;
    return ring;
}

constexpr int TEXTURE_UNITS = 16;
// 0 won't do as the unknown name, because binding 0 is a real request: it unbinds.
constexpr GLuint UNKNOWN = ~0u;

// What the card was told last. Nothing is taken for granted at first.
struct State {
    GLuint program = UNKNOWN;
    GLuint vertices = UNKNOWN;
    GLuint framebuffer = UNKNOWN;
    GLuint textures[TEXTURE_UNITS];
    int blend = -1;
    int culling = -1;
    int mirrored = -1;
    int depth_test = -1;
    int depth_write = -1;
    int color_mask = -1;
    int scissor = -1;
    int active_unit = -1;
    // No depth function of GL has the value 0, so the first one is passed on.
    GLenum depth_function = 0;
    int viewport[4] = {-1, -1, -1, -1};
    int scissor_box[4] = {-1, -1, -1, -1};

    State() { std::fill(std::begin(textures), std::end(textures), UNKNOWN); }
};
State state;

// True means that the value is new and GL must be told. The new value is already noted then, so a
// caller that gets true has to make the GL call.
bool change(auto& old, auto value) {
    if (old == value) {
        return false;
    }
    old = value;
    return true;
}

bool change(int (&old)[4], int a, int b, int c, int d) {
    int next[4] = {a, b, c, d};
    if (std::equal(next, next + 4, old)) {
        return false;
    }
    std::copy(next, next + 4, old);
    return true;
}

void switch_on(GLenum what, bool on) {
    if (on) {
        glEnable(what);
    } else {
        glDisable(what);
    }
}

std::string text_of(GLenum name) {
    // Without a context GL answers null, from which a std::string can't be made.
    auto* text = reinterpret_cast<const char*>(glGetString(name));
    return text ? text : "";
}

int number_of(GLenum name) {
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

bool has_extension(std::string_view wanted) {
    int count = number_of(GL_NUM_EXTENSIONS);
    for (int i = 0; i < count; ++i) {
        auto* name = reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, GLuint(i)));
        // Whole names are compared, since one extension's name may be the beginning of another's.
        if (name && wanted == name) {
            return true;
        }
    }
    return false;
}

Card read_card() {
    Card c;
    c.version = text_of(GL_VERSION);
    // The empty version also tells card() to ask again next time, so asking too early does no
    // lasting harm.
    if (c.version.empty()) {
        return c;  // no context yet
    }
    c.name = text_of(GL_RENDERER);
    // Some desktop drivers only pretend: they unpack it when it is handed over. Even so it takes a quarter of the
    // memory.
    c.astc = has_extension("GL_KHR_texture_compression_astc_ldr");
    // Drawn by the processor, ground that is seen at a slant would take seconds.
    bool by_software = c.name.find("llvmpipe") != std::string::npos;
    if (!by_software && has_extension("GL_EXT_texture_filter_anisotropic")) {
        constexpr GLenum MAX_ANISOTROPY = 0x84FF;
        glGetFloatv(MAX_ANISOTROPY, &c.anisotropy);
    }
    c.reads_encoded = has_extension("GL_EXT_texture_sRGB_decode");
    c.texture_size = number_of(GL_MAX_TEXTURE_SIZE);
    c.samples = number_of(GL_MAX_SAMPLES);
    // A reported 4 becomes 16, while 256 stays 256.
    c.uniform_alignment = std::max(16, number_of(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT));
    return c;
}

Card known_card;

// Never freed: what discards may live as long as the program.
std::vector<std::pair<Thing, GLuint>>& discarded() {
    static auto& all = *new std::vector<std::pair<Thing, GLuint>>;
    return all;
}

// GL gives the name to a new thing, which must not be taken for this one.
void delete_now(Thing kind, GLuint name) {
    // Say texture 7 is bound and deleted, and a new texture is named 7 as well. Were 7 still
    // noted, use_texture() would skip the binding and the unit would stay without a texture.
    auto forget = [name](GLuint& known) { known = known == name ? UNKNOWN : known; };
    switch (kind) {
        case Thing::TEXTURE:
            std::ranges::for_each(state.textures, forget);
            return glDeleteTextures(1, &name);
        case Thing::BUFFER:
            return glDeleteBuffers(1, &name);
        case Thing::VERTICES:
            forget(state.vertices);
            return glDeleteVertexArrays(1, &name);
        case Thing::PROGRAM:
            forget(state.program);
            return glDeleteProgram(name);
        case Thing::FRAMEBUFFER:
            forget(state.framebuffer);
            return glDeleteFramebuffers(1, &name);
        case Thing::RENDERBUFFER:
            return glDeleteRenderbuffers(1, &name);
    }
}

}  // namespace

const Card& card() {
    if (known_card.version.empty()) {
        known_card = read_card();
    }
    return known_card;
}

void check([[maybe_unused]] const char* where) {
#ifndef NDEBUG
    // A lost context answers with errors for ever.
    for (int i = 0; i < 8; ++i) {
        GLenum error = glGetError();
        if (error == GL_NO_ERROR) {
            return;
        }
        char line[120];
        std::snprintf(line, sizeof line, "OpenGL error 0x%04x: %s", error, where);
        log_warn(line);
    }
#endif
}

Resident::Resident() { enter_before(residents()); }

void Resident::lose_all() {
    // The next link is read only after lost() returns, so lost() must not take its own object out
    // of the ring.
    for (Link* link = residents().next; link != &residents(); link = link->next) {
        static_cast<Resident*>(link)->lost();
    }
    forget_state();
    known_card = {};
    // These names belonged to the lost context. Deleting them later could hit new things that were
    // given the same numbers. Clearing comes after the loop, so names discarded by a lost() go
    // too.
    discarded().clear();
}

void forget_state() { state = State(); }

void use_program(GLuint program) {
    if (change(state.program, program)) {
        glUseProgram(program);
    }
}

void use_vertices(GLuint vertex_array) {
    if (change(state.vertices, vertex_array)) {
        glBindVertexArray(vertex_array);
    }
}

void use_texture(int unit, GLuint texture) {
    // What is bound is remembered for each unit, so a texture that is already in place costs no
    // change of the active unit either.
    if (!change(state.textures[unit], texture)) {
        return;
    }
    if (change(state.active_unit, unit)) {
        glActiveTexture(GL_TEXTURE0 + GLenum(unit));
    }
    glBindTexture(GL_TEXTURE_2D, texture);
}

// Makes the texture the one that calls on GL_TEXTURE_2D work on. The last unit serves for this, so
// the bindings of units 0 to 14 stay as they are.
void edit_texture(GLuint texture) {
    constexpr int UNIT = TEXTURE_UNITS - 1;
    use_texture(UNIT, texture);
    // use_texture() returns early if the texture is already bound to this unit, and another unit
    // may be active then.
    if (change(state.active_unit, UNIT)) {
        glActiveTexture(GL_TEXTURE0 + UNIT);
    }
}

void set_blend(Blend blend) {
    if (!change(state.blend, int(blend))) {
        return;
    }
    switch_on(GL_BLEND, blend != Blend::NONE);
    // SUBTRACT takes the new colour from the one that is there: 0.6 with 0.5 laid on at opacity
    // 0.4 leaves 0.4. The equation for opacity stays an addition, with factors that keep the old
    // value.
    glBlendEquationSeparate(blend == Blend::SUBTRACT ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD, GL_FUNC_ADD);
    // Opacity is always laid over what is there, except that light does not cover anything.
    switch (blend) {
        case Blend::NONE:
            break;
        case Blend::MIX:
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            break;
        case Blend::PREMULTIPLIED:
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            break;
        case Blend::ADD:
        case Blend::SUBTRACT:
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
            break;
    }
}

// A mirroring placement turns counter-clockwise triangles clockwise. Changing what counts as the
// front keeps the same sides visible.
void set_culling(bool on, bool mirrored) {
    if (change(state.culling, int(on))) {
        switch_on(GL_CULL_FACE, on);
    }
    // Also decides which side a two-sided surface turns to the light.
    if (change(state.mirrored, int(mirrored))) {
        glFrontFace(mirrored ? GL_CW : GL_CCW);
    }
}

void set_depth(bool test, bool write, GLenum function) {
    // Without the test the card would not write depth either.
    bool on = test || write;
    if (!test) {
        function = GL_ALWAYS;
    }
    if (change(state.depth_test, int(on))) {
        switch_on(GL_DEPTH_TEST, on);
    }
    if (change(state.depth_write, int(write))) {
        glDepthMask(write);
    }
    // While depth is off, the function is neither sent nor noted, so the note still matches what
    // the card has.
    if (on && change(state.depth_function, function)) {
        glDepthFunc(function);
    }
}

void set_color_mask(bool on) {
    if (change(state.color_mask, int(on))) {
        glColorMask(on, on, on, on);
    }
}

void set_viewport(int x, int y, int width, int height) {
    if (change(state.viewport, x, y, width, height)) {
        glViewport(x, y, width, height);
    }
}

void set_scissor(bool on, int x, int y, int width, int height) {
    if (change(state.scissor, int(on))) {
        switch_on(GL_SCISSOR_TEST, on);
    }
    // The box is left alone while cutting is off; it is compared again when it is next switched
    // on.
    if (on && change(state.scissor_box, x, y, width, height)) {
        glScissor(x, y, width, height);
    }
}

void use_framebuffer(GLuint framebuffer) {
    if (change(state.framebuffer, framebuffer)) {
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    }
}

// Makes no GL call, so destructors may run at any time, even without a context. Name 0 stands for
// a thing that was never created.
void discard(Thing kind, GLuint name) {
    if (name) {
        discarded().emplace_back(kind, name);
    }
}

void delete_discarded() {
    // The list is swapped for an empty one first, so each name is deleted once.
    for (auto [kind, name] : std::exchange(discarded(), {})) {
        delete_now(kind, name);
    }
}

// Buffers are filled through this binding, because the one for indices belongs to the vertex array in use.
constexpr GLenum FILLING = GL_COPY_WRITE_BUFFER;

Buffer::~Buffer() { discard(Thing::BUFFER, _name); }

void Buffer::fill(const void* bytes, size_t size) {
    if (!_name) {
        glGenBuffers(1, &_name);
    }
    glBindBuffer(FILLING, _name);
    // Replaces the whole content and size each time; nothing of the old content remains.
    glBufferData(FILLING, GLsizeiptr(size), bytes, GL_STATIC_DRAW);
}

Stream::~Stream() { discard(Thing::BUFFER, _name); }

void Stream::lost() {
    _name = 0;
    // The fences went with their context, so they are dropped without being deleted. The room is
    // kept, and name() asks for as much again.
    std::fill(std::begin(_done), std::end(_done), nullptr);
}

GLuint Stream::name() {
    if (!_name) {
        glGenBuffers(1, &_name);
        glBindBuffer(FILLING, _name);
        take_fresh_memory(_room);
    }
    return _name;
}

// Expects the buffer to be bound to FILLING. GL keeps the old memory alive for drawing calls that
// still read it, so writing can start at once in the new one and the old fences have no more use.
// Deleting a null fence does nothing.
void Stream::take_fresh_memory(size_t room) {
    _room = room;
    glBufferData(FILLING, GLsizeiptr(_room * PARTS), nullptr, GL_STREAM_DRAW);
    for (GLsync& done : _done) {
        glDeleteSync(std::exchange(done, nullptr));
    }
    _part = 0;
    _used = 0;
}

// Leaves the current part and enters the next one in the circle. False means that the card may
// still be reading there, and begin() then takes fresh memory instead of waiting.
bool Stream::next_part() {
    // The fence covers only commands given so far, so whatever reads this part should have been
    // issued by now.
    _done[_part] = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    _part = (_part + 1) % PARTS;
    _used = _part * _room;
    GLsync done = std::exchange(_done[_part], nullptr);
    if (!done) {
        return true;
    }
    // A timeout of 0 merely asks. The flush makes sure that the fence is on its way to the card,
    // or it might never be reached.
    GLenum answer = glClientWaitSync(done, GL_SYNC_FLUSH_COMMANDS_BIT, 0);
    glDeleteSync(done);
    return answer == GL_ALREADY_SIGNALED || answer == GL_CONDITION_SATISFIED;
}

std::byte* Stream::begin(size_t size, size_t alignment) {
    glBindBuffer(FILLING, name());
    // Rounds up to a multiple: 300 at an alignment of 256 becomes 512.
    auto aligned = [&](size_t at) { return (at + alignment - 1) / alignment * alignment; };
    // Counting the alignment in full guarantees that a piece fits into an empty part, even if the
    // part's start has to be rounded up. A quarter is added on growth, so slightly larger requests
    // don't each need new memory: 1000 bytes at 16 make a room of 1280.
    if (size + alignment > _room) {
        take_fresh_memory(aligned(size + size / 4 + alignment));
    } else if (aligned(_used) + size > (_part + 1) * _room && !next_part()) {
        take_fresh_memory(_room);
    }
    _at = aligned(_used);
    _used = _at + size;
    void* room = nullptr;
    if (size > 0) {
        // Unsynchronized means that GL does not wait for the card. That is allowed because the
        // fences and fresh memory keep this range free of pending reads.
        room = glMapBufferRange(FILLING, GLintptr(_at), GLsizeiptr(size),
                                GL_MAP_WRITE_BIT | GL_MAP_UNSYNCHRONIZED_BIT | GL_MAP_INVALIDATE_RANGE_BIT);
    }
    _mapped = room != nullptr;
    if (!room) {
        // The caller can write even if mapping failed or nothing was asked for; the extra 16 bytes
        // keep the pointer from being null at size 0. What lands here does not reach the card.
        _spare.resize(size + 16);
        room = _spare.data();
    }
    return static_cast<std::byte*>(room);
}

size_t Stream::end() {
    if (std::exchange(_mapped, false)) {
        // Something else may have been bound to FILLING since begin(), and unmapping works on
        // whatever is bound.
        glBindBuffer(FILLING, _name);
        glUnmapBuffer(FILLING);
    }
    return _at;
}

Vertices::~Vertices() { discard(Thing::VERTICES, _name); }

// The vertex array itself remembers the index buffer and the layout, so they are set only when it
// is new or when buffers or offset differ. It must be in use first, as both are stored in the one
// that is bound.
void Vertices::bind(GLuint vertices, GLuint indices, size_t at) {
    bool fresh = !_name;
    if (fresh) {
        glGenVertexArrays(1, &_name);
    }
    use_vertices(_name);
    if (fresh || _indices != indices) {
        _indices = indices;
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    }
    if (!fresh && _buffer == vertices && _at == at) {
        return;
    }
    _buffer = vertices;
    _at = at;
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    for (const Attribute& a : _attributes) {
        auto* place = reinterpret_cast<const void*>(at + a.offset);
        if (a.integer) {
            // Integers need their own call; the other one would hand them to the shader as floats.
            glVertexAttribIPointer(a.place, a.count, a.type, GLsizei(_stride), place);
        } else {
            glVertexAttribPointer(a.place, a.count, a.type, a.normalized, GLsizei(_stride), place);
        }
        if (fresh) {
            glEnableVertexAttribArray(a.place);
        }
    }
}

}  // namespace engine::gl
