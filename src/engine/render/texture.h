// Pictures on the graphics card. A texture goes with its last user; its source stays known, so that it can be
// made again when the device takes the context away.
//
//     TexturePtr sheet = load_texture("ui/icons.webp");             // at once a handle, the pixels follow
//     Picture coin = {sheet, {35, 0, 34, 34}};                      // a region, usable wherever a picture is
#pragma once

#include "engine/base/math.h"
#include "engine/render/image.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

enum class Filter : uint8_t { SMOOTH, MIPMAPS, ANISOTROPIC, NEAREST };
enum class Wrap : uint8_t { CLAMP, REPEAT };

struct TextureOptions {
    Filter filter = Filter::SMOOTH;
    Wrap wrap = Wrap::CLAMP;
    // Colours are decoded to linear light when a 3D shader reads them; masks and raw effect textures are not.
    bool color = true;
};

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

class Texture {
public:
    virtual ~Texture() = default;

    // Zero until the pixels are known.
    virtual Vec2 size() const = 0;
    virtual bool ready() const = 0;
    virtual bool failed() const = 0;
    // Where it was loaded from; empty for one made from pixels.
    virtual const std::string& path() const = 0;
    virtual const TextureOptions& options() const = 0;
    // Replaces all pixels; only for textures made from an image.
    virtual void update(Image image) = 0;
    // The pixels of a texture made from an image; others give none.
    virtual const Image* image() const = 0;
};

// Shared: the same path and options give the same texture while someone holds it. Decoded in the background.
TexturePtr load_texture(std::string_view path, TextureOptions options = {});
TexturePtr make_texture(Image image, TextureOptions options = {});

// A texture or a part of one, in its own pixels. An empty region means all of it.
struct Picture {
    TexturePtr texture;
    Rect region;

    explicit operator bool() const { return texture != nullptr; }
    bool operator==(const Picture&) const = default;
    Vec2 size() const { return region.w > 0 ? region.size() : texture ? texture->size() : Vec2{}; }
};

}  // namespace engine
