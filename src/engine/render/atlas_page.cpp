/*
 * Packs pictures onto a square page in shelves, from the top down, and copies them to the card.
 * `put` and `clear` change only the pixels in memory and widen one rectangle of what is new;
 * `name` sends that rectangle. So `name` has to be called, with a GL context current, after the
 * last `put` and before drawing. A lost texture is built again on the same path.
 */
#include "engine/render/atlas_page.h"

#include <cstring>

namespace engine {

// The lowest shelf that is high enough; a new one rather than wasting a third of its height.
AtlasPage::Shelf* AtlasPage::shelf_for(int width, int height) {
    Shelf* best = nullptr;
    for (Shelf& shelf : _shelves) {
        bool fits = shelf.height >= height && shelf.used + width <= SIDE;
        if (fits && (!best || shelf.height < best->height)) {
            best = &shelf;
        }
    }
    // Shelves start at 1, and so do the pictures on them, which leaves the first row and column of
    // the page clear.
    int top = _shelves.empty() ? 1 : _shelves.back().y + _shelves.back().height;
    bool room_below = top + height <= SIDE;
    // For a height of 20, a shelf of 28 is used, but one of 32 leads to a new shelf, as 64 is more
    // than 60. With no room below, the wasteful shelf has to do.
    if (room_below && (!best || best->height * 2 > height * 3)) {
        // A little higher than needed: the next letters of this size differ by a few pixels.
        int shelf_height = std::min((height + 3) / 4 * 4, SIDE - top);
        _shelves.push_back({top, shelf_height, 1});
        return &_shelves.back();
    }
    return best;
}

std::optional<AtlasPage::Place> AtlasPage::put(const uint8_t* pixels, int width, int height) {
    if (width + 2 > SIDE || height + 2 > SIDE) {
        return {};
    }
    // The extra pixel is the gap to the right and below. It is zero from the start or from
    // `clear`, and no picture writes to it.
    Shelf* shelf = shelf_for(width + 1, height + 1);
    if (!shelf) {
        return {};
    }
    Place place{shelf->used, shelf->y};
    shelf->used += width + 1;
    size_t row = size_t(width) * size_t(_channels);
    for (int y = 0; y < height; ++y) {
        size_t to = (size_t(place.y + y) * SIDE + size_t(place.x)) * size_t(_channels);
        std::memcpy(&_pixels[to], pixels + size_t(y) * row, row);
    }
    touch(place.x, place.y, place.x + width, place.y + height);
    return place;
}

void AtlasPage::clear() {
    std::fill(_pixels.begin(), _pixels.end(), 0);
    _shelves.clear();
    touch(0, 0, SIDE, SIDE);
    ++_clearings;
}

void AtlasPage::touch(int x, int y, int right, int bottom) {
    // One rectangle encloses all changes, so untouched pixels between two of them are sent as
    // well.
    _new_left = std::min(_new_left, x);
    _new_top = std::min(_new_top, y);
    _new_right = std::max(_new_right, right);
    _new_bottom = std::max(_new_bottom, bottom);
}

void AtlasPage::lost() {
    _name = 0;
    touch(0, 0, SIDE, SIDE);
}

GLuint AtlasPage::name() {
    if (!_name) {
        glGenTextures(1, &_name);
        gl::edit_texture(_name);
        // Smaller levels would mix neighbours that stand so close.
        int levels = _mipmaps ? 4 : 1;
        glTexStorage2D(GL_TEXTURE_2D, levels, _channels == 1 ? GL_R8 : GL_RGBA8, SIDE, SIDE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, _mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        if (_channels == 1) {
            // Coverage is white multiplied by its opacity: letters and pictures look alike to the shader.
            for (GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
                glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
            }
        }
        // Fresh storage has no defined content, so the whole page has to go.
        touch(0, 0, SIDE, SIDE);
    }
    if (_new_left < _new_right) {
        gl::edit_texture(_name);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        // The rectangle is cut out of rows that are a whole page wide, so the card's driver must
        // step by the page's width, not by the rectangle's.
        glPixelStorei(GL_UNPACK_ROW_LENGTH, SIDE);
        size_t from = (size_t(_new_top) * SIDE + size_t(_new_left)) * size_t(_channels);
        glTexSubImage2D(GL_TEXTURE_2D, 0, _new_left, _new_top, _new_right - _new_left, _new_bottom - _new_top,
                        _channels == 1 ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, &_pixels[from]);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
        if (_mipmaps) {
            glGenerateMipmap(GL_TEXTURE_2D);
        }
        // Left beyond right means that nothing is new, and it lets the next `touch` set all four
        // sides.
        _new_left = _new_top = SIDE;
        _new_right = _new_bottom = 0;
    }
    return _name;
}

}  // namespace engine
