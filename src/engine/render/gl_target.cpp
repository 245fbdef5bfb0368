#include "engine/render/gl.h"

namespace engine::gl {

void Target::lost() {
    _framebuffer = _texture = _color = _depth = 0;
    _is_read_encoded = false;
}

void Target::free() {
    discard(Thing::FRAMEBUFFER, _framebuffer);
    discard(Thing::TEXTURE, _texture);
    discard(Thing::RENDERBUFFER, _color);
    discard(Thing::RENDERBUFFER, _depth);
    lost();
}

GLuint Target::renderbuffer(GLenum format, GLenum attachment) const {
    GLuint name = 0;
    glGenRenderbuffers(1, &name);
    glBindRenderbuffer(GL_RENDERBUFFER, name);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, _options.samples, format, _width, _height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, name);
    return name;
}

void Target::prepare(int width, int height, const Options& options) {
    Options wanted = options;
    wanted.samples = std::min(options.samples, card().samples);
    width = std::clamp(width, 1, card().texture_size);
    height = std::clamp(height, 1, card().texture_size);
    if (_framebuffer && width == _width && height == _height && wanted == _options) {
        return;
    }
    free();
    _options = wanted;
    _width = width;
    _height = height;
    glGenFramebuffers(1, &_framebuffer);
    use_framebuffer(_framebuffer);
    if (_options.samples > 0) {
        _color = renderbuffer(_options.format, GL_COLOR_ATTACHMENT0);
    } else {
        glGenTextures(1, &_texture);
        edit_texture(_texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, _options.format, _width, _height);
        GLint filter = _options.smooth ? GL_LINEAR : GL_NEAREST;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture, 0);
    }
    if (_options.depth) {
        _depth = renderbuffer(GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    }
    check("making a target");
}

void Target::bind() {
    use_framebuffer(_framebuffer);
    set_viewport(0, 0, _width, _height);
    set_scissor(false);
}

void Target::forget_contents() const {
    use_framebuffer(_framebuffer);
    const GLenum parts[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};
    glInvalidateFramebuffer(GL_FRAMEBUFFER, _options.depth ? 2 : 1, parts);
}

void Target::forget_depth() const {
    use_framebuffer(_framebuffer);
    const GLenum depth = GL_DEPTH_ATTACHMENT;
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);
}

void Target::read_encoded(bool on) {
    constexpr GLenum SRGB_DECODE = 0x8A48;
    constexpr GLint DECODE = 0x8A49, SKIP_DECODE = 0x8A4A;
    if (std::exchange(_is_read_encoded, on) != on) {
        edit_texture(_texture);
        glTexParameteri(GL_TEXTURE_2D, SRGB_DECODE, on ? SKIP_DECODE : DECODE);
    }
}

void Target::resolve(Target& to) {
    set_scissor(false);
    use_framebuffer(to._framebuffer);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
    glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    const GLenum color = GL_COLOR_ATTACHMENT0;
    glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &color);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, to._framebuffer);
}

Image read_picture(int x, int y, int width, int height, bool turn) {
    Image image(width, height);
    glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    check("reading a picture");
    size_t row = size_t(width) * 4;
    for (int top = 0, bottom = height - 1; turn && top < bottom; ++top, --bottom) {
        std::swap_ranges(image.at(0, top), image.at(0, top) + row, image.at(0, bottom));
    }
    return image;
}

}  // namespace engine::gl
