// Letters and small pictures, side by side on a few pages, so that a whole screen is drawn without changing textures.
//
//     uint64_t style = atlas().letter_style(font, quarters(13.5f), 0);
//     uint32_t number = atlas().letter(style, face, glyph, shift);                     // for good
//     if (const LetterSpot* spot = atlas().spot(number)) { draw with spot->page }      // only for now
//
// When all pages are full, the one that was not used for longest is cleared. What was on it gets a new place when it
// is asked for again; pages that were used since the last `next_turn` are never cleared.
#pragma once

#include "engine/render/atlas_page.h"
#include "engine/render/texture.h"
#include "engine/text/font.h"

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

namespace engine {

// Where something is on a page, in 65536ths of its side.
struct PageArea {
    uint16_t left = 0, top = 0, right = 0, bottom = 0;
};

struct LetterSpot {
    AtlasPage* page = nullptr;
    PageArea area;
    int16_t x = 0, y = 0, width = 0, height = 0;  // in pixels from the pen
    bool colored = false;
};

struct PictureSpot {
    AtlasPage* page = nullptr;
    PageArea area;
};

class Atlas {
public:
    static constexpr size_t MAX_PAGES = 4;  // of each kind
    static constexpr int MAX_PICTURE_SIDE = 128;

    // Sizes and outlines in quarters of a pixel, as the rasterizer wants them.
    uint64_t letter_style(const Font& font, int size, int outline);
    // The number stays the same for as long as the program runs.
    uint32_t letter(uint64_t style, int face, int glyph, int shift);
    // Null when there is nothing to see, or no room.
    const LetterSpot* spot(uint32_t letter);

    // Whether a texture may live here; then it needs no place among the textures that are bound for drawing.
    static bool takes(const Texture& texture);
    const PictureSpot* spot(const TexturePtr& texture);

    void next_turn() { ++_turn; }
    // How often pages were cleared, for those who keep what `spot` gave them.
    uint64_t clearings() const { return _clearings; }

private:
    struct KnownLetter {
        uint64_t key = 0;
        int clearings = -1;  // of the page when the letter was put there
        bool blank = false;
        LetterSpot spot;
    };
    struct KnownPicture {
        std::weak_ptr<Texture> texture;
        uint32_t revision = 0;
        int clearings = -1;
        PictureSpot spot;
    };
    using Pages = std::vector<std::unique_ptr<AtlasPage>>;

    void grow();
    void draw(KnownLetter& letter);
    void draw(KnownPicture& picture, const Image& image);
    AtlasPage* put(Pages& pages, int channels, const uint8_t* pixels, int width, int height, PageArea& area);
    void use(AtlasPage& page) { page.last_used = _turn; }

    uint64_t _turn = 1;
    uint64_t _clearings = 0;
    uint64_t _full_turn = 0;  // nothing more is tried in it
    Pages _letter_pages, _picture_pages;
    std::vector<KnownLetter> _letters{{.blank = true}};  // number 0 is no letter
    std::vector<uint32_t> _places;                       // a hash table of numbers
    std::unordered_map<uint32_t, FontPtr> _fonts;
    std::unordered_map<const Texture*, KnownPicture> _pictures;
    size_t _pictures_to_sweep = 64;
};

Atlas& atlas();

}  // namespace engine
