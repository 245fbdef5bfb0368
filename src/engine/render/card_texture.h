// What the files of this room know about a texture beyond texture.h: how to draw with it.
//
//     if (GLuint name = card_name(*picture.texture)) gl::use_texture(0, name);      // else it isn't there yet
//
// Textures for PICTURE hold colours multiplied by their opacity: blend them with Blend::PREMULTIPLIED.
#pragma once

#include "engine/render/gl.h"
#include "engine/render/texture.h"

namespace engine {

class CardTexture : public Texture {
public:
    // 0 while the card does not have it. Asking keeps it there, or brings it back within the next frames.
    virtual GLuint name() = 0;
    // Grows with every `update`, for those who keep copies of the pixels.
    virtual uint32_t revision() const { return 0; }
};

// One that is drawn here, and neither loaded nor given.
class DrawnTexture : public CardTexture {
public:
    bool failed() const override { return false; }
    const std::string& path() const override { return _path; }
    const TextureOptions& options() const override { return _options; }
    void update(Image) override {}
    const Image* image() const override { return nullptr; }

private:
    std::string _path;
    TextureOptions _options;
};

// Every texture is made by this room.
inline GLuint card_name(Texture& texture) { return static_cast<CardTexture&>(texture).name(); }

// Once a frame: hands over what the workers decoded, at most 2 MB at a time, and lets go of what was not drawn for
// longest when the card holds too much.
void upload_textures();

}  // namespace engine
