// One large texture that many small pictures share. Pixels are kept here too, so that what is new goes to the card
// in one piece a frame, and everything goes again after the context was lost.
#pragma once

#include "engine/render/gl.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

class AtlasPage final : gl::Resident {
public:
    static constexpr int SIDE = 1024;

    struct Place {
        int x = 0, y = 0;
    };

    // Letters have one byte a pixel, coloured pictures four. With mipmaps for what is shown at other sizes than its
    // own.
    explicit AtlasPage(int channels, bool mipmaps = false)
        : _channels(channels), _mipmaps(mipmaps), _pixels(size_t(SIDE) * SIDE * size_t(channels)) {}
    ~AtlasPage() { gl::discard(gl::Thing::TEXTURE, _name); }

    // None when the page is full. A pixel around every picture stays clear.
    std::optional<Place> put(const uint8_t* pixels, int width, int height);
    // Everything on it is gone, and its places are worth nothing.
    void clear();
    int clearings() const { return _clearings; }

    // Hands over what is new.
    GLuint name();

    // For choosing the page to clear.
    uint64_t last_used = 0;

private:
    // Pictures of about one height stand side by side.
    struct Shelf {
        int y = 0, height = 0, used = 0;
    };

    Shelf* shelf_for(int width, int height);
    void touch(int x, int y, int right, int bottom);
    void lost() override;

    int _channels;
    bool _mipmaps;
    int _clearings = 0;
    std::vector<uint8_t> _pixels;
    std::vector<Shelf> _shelves;
    int _new_left = SIDE, _new_top = SIDE, _new_right = 0, _new_bottom = 0;
    GLuint _name = 0;
};

}  // namespace engine
