// Pictures on the graphics card. A texture goes with its last user; its source stays known, so that it can be
// made again when the device takes the context away or the card runs out of room.
//
//     TexturePtr sheet = load_texture("ui/icons.webp");             // at once a handle, the pixels follow
//     Picture coin = {sheet, {35, 0, 34, 34}};                      // a region, usable wherever a picture is
//     TexturePtr bark = load_texture("maps/bark.astc", TextureOptions::surface());
#pragma once

#include "engine/base/math.h"
#include "engine/render/image.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

enum class Filter : uint8_t { SMOOTH, MIPMAPS, ANISOTROPIC, NEAREST };
enum class Wrap : uint8_t { CLAMP, REPEAT };

// Who reads it, and therefore what a shader gets to see.
enum class TextureUse : uint8_t {
    PICTURE,  // the UI: as people pick colours, multiplied by their opacity
    SURFACE,  // colours in the 3D world: decoded to linear light
    VALUES,   // masks, normals and effects that do their own sums: as they stand in the file
};

struct TextureOptions {
    Filter filter = Filter::SMOOTH;
    Wrap wrap = Wrap::CLAMP;
    TextureUse use = TextureUse::PICTURE;

    bool operator==(const TextureOptions&) const = default;

    static constexpr TextureOptions surface(Filter filter = Filter::ANISOTROPIC, Wrap wrap = Wrap::REPEAT) {
        return {filter, wrap, TextureUse::SURFACE};
    }
    static constexpr TextureOptions values(Filter filter = Filter::MIPMAPS, Wrap wrap = Wrap::REPEAT) {
        return {filter, wrap, TextureUse::VALUES};
    }
};

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

class Texture {
public:
    virtual ~Texture() = default;

    // Zero until the pixels are known. Always that of the source, also where the card holds fewer pixels.
    virtual Vec2 size() const = 0;
    // Can be drawn. Whoever needs many waits for all of them and builds then.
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

// WebP, PNG, JPEG or ASTC. Shared: the same path and options give the same texture while someone holds it.
// Decoded in the background.
TexturePtr load_texture(std::string_view path, TextureOptions options = {});
// For pictures that lie within other files. `name` takes the place of the path. `read` gives the bytes of a picture
// file; it runs on a worker thread and is called again whenever the pixels are needed anew.
using ReadPicture = std::function<std::optional<std::string>()>;
TexturePtr load_texture(std::string_view name, ReadPicture read, TextureOptions options = {});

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
